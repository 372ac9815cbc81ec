#include "game/cloud/LoginViewController.h"

#include "game/cloud/FirebaseLoginManager.h"

namespace game {

static const ComponentType& type = ComponentType::Register<LoginViewController>("LoginViewController");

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
    f("UIBlock", UIBlock);
    f.Call("FacebookLogin", &LoginViewController::FacebookLogin);
    f.Call("AnonymousLogin", &LoginViewController::AnonymousLogin);
}

} // namespace game
