#pragma once

#include "game/Prelude.h"

namespace game {

// The panel that covers a tool until an operator's account is signed in. The server checks the right again at every write.
class OperatorSignIn : public Component {
public:
    Ref<TextField> emailInput, passwordInput;
    Ref<Button> LoginButton;
    Ref<Text> refusal;
    bool triesAtOnce = true;  // with the account that is signed in, or that of the settings
    Event<> signedIn;
    Event<> refused;

    static bool HasAccount();
    bool HasCredentials() const;
    void Resume();  // with the account that is signed in
    void SignIn();  // with what the fields hold

    void OnCreate() override;
    void OnStart() override;
    void Describe(Fields& f) override;

private:
    void Refuse(const std::string& reason);

    bool isPlayersGame = false;  // the data folder holds one
};

}  // namespace game
