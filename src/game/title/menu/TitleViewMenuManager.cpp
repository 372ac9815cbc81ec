#include "game/title/menu/TitleViewMenuManager.h"

#include "engine/views/layout/Canvas.h"
#include "game/NotBuilt.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/start/StartLoadingViewController.h"
#include "game/title/map/LandmarkViewController.h"

namespace game {

REGISTER(TitleViewMenuManager);

void TitleViewMenuManager::OnCreate() { instance = this; }

// The menu itself is still to come: this only takes over from the start screen or the loading overlay.
void TitleViewMenuManager::OnStart() {
    if (AudioManager::instance) AudioManager::instance->PlayMusic("Music");
    if (StartLoadingViewController::instance) StartLoadingViewController::instance->SetLoading(98.8f);
    if (SceneController::instance) {
        SceneController::instance->tryLoadTitleView = false;
        SceneController::instance->HideLoadingScreen();
    }
    if (!GameManager::instance) return;
    GameManager::instance->SetUpAfterTimeChanged();
    if (!NewPlayerPrefs::GetBool("CheckResourceExpire", false)) return;
    GameManager::instance->CheckResourceExpire();
    NewPlayerPrefs::DeleteKey("CheckResourceExpire");
}

void TitleViewMenuManager::AddPopUpEvent(std::function<void()> action) {
    if (isShowingPopUp) {
        popUpEvents.push_back(std::move(action));
        return;
    }
    isShowingPopUp = true;
    action();
}

void TitleViewMenuManager::ClosePopUpEvent() {
    if (!isShowingPopUp) return;
    if (popUpEvents.empty()) {
        isShowingPopUp = false;
        return;
    }
    const std::function<void()> next = std::move(popUpEvents.front());
    popUpEvents.pop_front();
    next();
}

bool TitleViewMenuManager::IsStaminaEnough(int require, bool startGame) {
    NotBuilt("TitleViewMenuManager.IsStaminaEnough");
    if (startGame) requiredStamina = require;
    return false;
}

void TitleViewMenuManager::SetUpStaminaBar() { NotBuilt("TitleViewMenuManager.SetUpStaminaBar"); }
void TitleViewMenuManager::StaminaRefill(bool) { NotBuilt("TitleViewMenuManager.StaminaRefill"); }
void TitleViewMenuManager::ShowGetNewHero(int) { NotBuilt("TitleViewMenuManager.ShowGetNewHero"); }
void TitleViewMenuManager::GiveUpRestartData() { NotBuilt("TitleViewMenuManager.GiveUpRestartData"); }
void TitleViewMenuManager::UpdateSpecialDungeonButtonIcon() { NotBuilt("TitleViewMenuManager.UpdateSpecialDungeonButtonIcon"); }
void TitleViewMenuManager::UpdateUILanguage() { NotBuilt("TitleViewMenuManager.UpdateUILanguage"); }
void TitleViewMenuManager::UpdateLinkAccountButton() { NotBuilt("TitleViewMenuManager.UpdateLinkAccountButton"); }
void TitleViewMenuManager::DisplayFacebookConflictPopUp() { NotBuilt("TitleViewMenuManager.DisplayFacebookConflictPopUp"); }
void TitleViewMenuManager::CheckVersionUpdated() { NotBuilt("TitleViewMenuManager.CheckVersionUpdated"); }
void TitleViewMenuManager::AskQuitGame() { NotBuilt("TitleViewMenuManager.AskQuitGame"); }

void TitleViewMenuManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(HeroViewCanvas, landmarkViewController);
}

}  // namespace game
