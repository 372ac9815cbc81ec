#pragma once

#include "game/Prelude.h"

namespace game {

class CharacterCell;
class ExpeditionLesson;
class TutorialPanel;
class UIHold;

struct TitleViewTutorial {
    std::vector<bool> useHalfBlackBGs;  // by panel: the screen behind stays readable

    void Describe(Fields& f);
};

// Plays a tutorial of the title: panels over the real screens, whose controls it works itself as the player taps on. Each panel
// says in content what is done as it comes and goes. The player's input to the screens is held by the title meanwhile.
class TitleViewTutorialManager : public Component {
public:
    // What has no name of its own to point at.
    enum class Thing { FirstMinion, EmptySlot, UpgradableMinion, FirstWeapon, FirstDungeon };

    static constexpr float TUTORIAL_MIN_TIME = 0.5f;  // seconds that a panel is shown before a tap counts

    std::vector<Ref<Object>> phases;  // by TitleViewMenuManager::Tutorial; the children of each are its panels
    std::vector<TitleViewTutorial> tutorials;
    Ref<ExpeditionLesson> expeditionLesson;
    Ref<Object> ItemDemo;  // an item that could break through
    bool triggeredByWeapon = false;

    void StartTutorial(int index);
    void TutorialGoToNext();
    void TutorialEnd(bool forceQuit);         // true: skipped
    void SwitchDelay() { waitDelay = true; }  // the next panel waits for the screen behind it

    // --- What panels do ---
    void PointAt(Thing thing);
    void ShowTutorialMinion();
    void PlaceMinion();
    void OpenWeapon();
    void WearWeapon();
    void OpenEquipmentPage(int page);
    void ShowUpgradableMinion();
    void ChangeToNightmare();
    void TellOfWeapon();
    void ShowEquipPageFirst();
    void ShowItemDemo(bool shown);
    void BackToWorld();

    void Describe(Fields& f) override;

private:
    friend class ExpeditionLesson;

    Ref<TutorialPanel> Panel() const;
    void Advance();
    void ShowPanel();
    Ref<CharacterCell> MakeCard();
    Routine ShowPanelOverEquipPage();
    void RecordEnd(bool wasSkipped);

    int currTutorialPhase = 0;
    int currTutorialSubPhase = 0;  // the panel that is shown
    Ref<Object> currContainer;
    std::shared_ptr<UIHold> blackCover;
    double tutorialTimer = 0;  // game time from which a tap counts
    bool waitDelay = false;
    bool isReplay = false;  // of the first tutorial, which the equipment screen offers
};

}  // namespace game
