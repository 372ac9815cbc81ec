#pragma once

#include "game/Prelude.h"

namespace game {

class CharacterCell;
class ExpeditionLesson;
class UIHold;

struct TitleViewTutorial {
    std::vector<bool> useHalfBlackBGs;  // by panel: the screen behind stays readable

    void Describe(Fields& f);
};

// Plays a tutorial of the title: panels over the real screens, whose controls it works itself as the player taps on.
// The player's input to those is held by the title for as long as it runs.
class TitleViewTutorialManager : public Component {
public:
    static constexpr float TUTORIAL_MIN_TIME = 0.5f;  // seconds that a panel is shown before a tap counts

    std::vector<Ref<Object>> phases;  // by TitleViewMenuManager::Tutorial; the children of each are its panels
    std::vector<TitleViewTutorial> tutorials;
    Ref<ExpeditionLesson> expeditionLesson;
    Ref<Object> ItemDemo;  // an item that could break through
    bool triggeredByWeapon = false;

    void StartTutorial(int index);
    void TutorialGoToNext();
    void TutorialEnd(bool forceQuit);  // true: skipped
    void SwitchDelay() { waitDelay = true; }

    void Describe(Fields& f) override;

private:
    friend class ExpeditionLesson;

    Ref<Object> Panel() const { return currContainer->Child(currTutorialSubPhase); }
    void Advance();
    void ShowPanel();
    void PointAt(const Ref<Object>& target);
    Ref<CharacterCell> MakeCard(const Ref<Object>& panel);

    void Leave(int panel);
    void LeaveAddMinion(int panel);
    void LeaveUpgradeMinion(int panel);
    void Enter(int panel);
    void EnterBreakthrough(int panel);
    Routine ShowEquipPageFirst();
    void RecordEnd(bool wasSkipped);

    int currTutorialPhase = 0;
    int currTutorialSubPhase = 0;  // the panel that is shown
    Ref<Object> currContainer;
    std::shared_ptr<UIHold> blackCover;
    double tutorialTimer = 0;  // game time from which a tap counts
    bool waitDelay = false;    // the next panel waits for the screen behind it
    bool isReplay = false;     // of the first tutorial, which the equipment screen offers
};

}  // namespace game
