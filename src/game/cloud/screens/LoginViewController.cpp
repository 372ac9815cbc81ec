#include "game/cloud/screens/LoginViewController.h"

#include "game/cloud/account/FirebaseLoginManager.h"

namespace game {

REGISTER(LoginViewController);

void LoginViewController::OnCreate() { instance = this; }

void LoginViewController::FacebookLogin() {
    UIBlock->SetActive(true);
    FirebaseLoginManager::instance->FacebookLogin();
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
