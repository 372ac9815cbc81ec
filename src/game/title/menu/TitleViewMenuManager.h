#pragma once

#include <deque>
#include <functional>
#include <string>

#include "game/Prelude.h"

namespace engine {
class Canvas;
}

namespace game {

class LandmarkViewController;

// The title scene's menu. It exists only while that scene is loaded, which tells the others that the title is shown.
class TitleViewMenuManager : public Component {
public:
    static inline Ref<TitleViewMenuManager> instance;
    static inline int requiredStamina = 0;  // of the run that is being started
    static inline int StaminaAddCount = 0;  // raises of the stamina cap still to be shown

    Ref<Canvas> HeroViewCanvas;
    Ref<LandmarkViewController> landmarkViewController;
    int currMaxLevel = 0;  // highest act the title shows

    // --- Pop-ups of the start, one after another ---
    void AddPopUpEvent(std::function<void()> action);
    void ClosePopUpEvent();

    // --- Stamina ---
    bool IsStaminaEnough(int require, bool startGame);
    void SetUpStaminaBar();
    void StaminaRefill(bool levelupRefill);

    void ShowGetNewHero(int ID);
    void GiveUpRestartData();
    void UpdateSpecialDungeonButtonIcon();
    void UpdateUILanguage();
    void UpdateLinkAccountButton();
    void DisplayFacebookConflictPopUp();
    void CheckVersionUpdated();
    void AskQuitGame();

    void OnCreate() override;
    void OnStart() override;
    void Describe(Fields& f) override;

private:
    bool isShowingPopUp = false;
    std::deque<std::function<void()>> popUpEvents;
};

}  // namespace game
