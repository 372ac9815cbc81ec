#pragma once

#include <vector>

#include "game/Prelude.h"
#include "game/run/rooms/InGameTutorial.h"
#include "game/shell/screens/Holds.h"

namespace game {

class Character;

// Teaches the player in the first run, and exists only there: it stands on that run's map, whose rooms start its steps.
class TutorialManager : public Component {
public:
    static inline Ref<TutorialManager> instance;
    static constexpr float TUTORIAL_MIN_TIME = 0.5f;  // real seconds in which the prompt for the skill ignores taps
    static constexpr int DEVICE_QUALITY = 50;         // pictures a second above which a device gets the high quality

    Ref<Object> TutorialUIPrefab;  // template: a child for each step, with a child for each message
    float clickTimeUseSkill = 0;   // a note of its author; the run doesn't read it

    Ref<Object> tutorialContainer;  // the view
    InGameTutorial currTutorial;
    Ref<Object> currTutorialContainer;
    double tutorialTimer = 0;  // real time from which a tap counts
    Ref<Character> hero;
    bool isMoveTracked = false;

    void ShowTutorialPhase(const InGameTutorial& tutorial);  // in place of the one before
    void TutorialUseSkillFirstClick();
    void TutorialFreeze(bool isFreeze);
    void HideView();
    static bool IsSpeaking() { return instance && instance->messages; }  // or is about to

    void OnCreate() override { instance = this; }
    void OnStart() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    Routine Begin();
    Routine ShowMessages(float delay);
    Routine AskForSkill();
    void TutorialUseSkill();
    Routine GiveUnlimitedSP();
    void EndUnlimitedSP();
    Routine CheckDeviceQuality();

    Routine messages, unlimitedSP;
    TimeHold time;
    std::vector<Ref<BehaviourTree>> pausedTrees;  // of the enemies, until the hero walks on
};

// Names the animator of a model that a lesson shows.
class TutorialModelAnimation : public Component {
public:
    Ref<Animator> animator;

    void Describe(Fields& f) override;
};

}  // namespace game
