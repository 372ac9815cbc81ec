#include "game/cloud/screens/LoginViewController.h"

#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/screens/LinkAccountController.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game {

REGISTER(LoginViewController);

void LoginViewController::OnCreate() { instance = this; }

// Which account the network leads to is known only afterwards.
void LoginViewController::FacebookLogin() {
    const auto logIn = [this] {
        UIBlock->SetActive(true);
        LinkAccountController::instance->logInLock.Set(this);  // the key is the network's as long as that asks
        FirebaseLoginManager::instance->FacebookLogin();
    };
    if (Save().t_tutorialPhase > 0) LinkAccountController::instance->AskToLeaveGame(logIn);
    else logIn();
}

void LoginViewController::AnonymousLogin() {
    UIBlock->SetActive(true);
    FirebaseLoginManager::instance->AnonymousLoginToFirebase();
}

void LoginViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(UIBlock);
    CALLS(FacebookLogin, AnonymousLogin);
}

}  // namespace game
