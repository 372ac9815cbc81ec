/*
 * Gets an operator's account signed in and then checks that it has an operator's right. OnCreate
 * fills the fields from the settings and the environment; OnStart goes straight to Resume if there
 * is an account, or to SignIn if both fields are filled. SignIn ends in Resume, which hides the
 * panel and raises signedIn. Failures on either way go through Refuse, which shows the reason and
 * raises refused.
 */
#include "game/tools/operator/OperatorSignIn.h"

#include "engine/views/Views.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/tools/operator/Form.h"
#include "game/tools/operator/OperatorSettings.h"
#include "services/Services.h"

namespace game {

using services::Answer;

REGISTER(OperatorSignIn);

void OperatorSignIn::OnCreate() {
    isPlayersGame = NewPlayerPrefs::HasKey("data");  // also after its session has ended
    emailInput->text = OperatorSettings::current.email;
    passwordInput->text = OperatorSettings::Password();
}

void OperatorSignIn::OnStart() {
    if (!triesAtOnce) return;
    if (HasAccount()) Resume();
    else if (HasCredentials()) SignIn();
}

bool OperatorSignIn::HasAccount() { return services::Get().accounts->Current().has_value(); }
bool OperatorSignIn::HasCredentials() const { return !emailInput->text.empty() && !passwordInput->text.empty(); }

void OperatorSignIn::SignIn() {
    // Comes before the button is disabled and the password is taken, so the refusal leaves the
    // typed password in its field.
    if (isPlayersGame) return Refuse("This folder holds a player's game, which would go on as yours: start without --data");
    LoginButton->interactable = false;
    const auto goOn = [this](const Answer& answer, const services::Account&) {
        if (!answer) return Refuse(answer.NoConnection() ? Form::Reason(answer) : "Wrong address or password");
        services::Get().accounts->Reload({});
        Resume();
    };
    // The exchange empties the password field as the request is made, so after a refusal the
    // password has to be typed again.
    services::Get().accounts->SignIn(services::Credential::Email(emailInput->text, std::exchange(passwordInput->text, {})), {this, goOn});
}

// Tests the right by reading a node: the content is ignored, and only whether the read succeeds
// counts. An account that is signed in but may not read it ends in Refuse.
void OperatorSignIn::Resume() {
    constexpr const char* OPERATORS_ONLY = "Operators";  // as every node for which no right is given
    LoginButton->interactable = false;
    const auto goOn = [this](const Answer& answer, const services::Snapshot&) {
        if (!answer) return Refuse(Form::Reason(answer));
        // Resume doesn't look at this flag, so it can succeed while the flag is set. Left set, it
        // would make a later SignIn on this panel refuse.
        isPlayersGame = false;
        object->SetActive(false);
        signedIn.Invoke();
    };
    services::Get().database->Read(OPERATORS_ONLY, {this, goOn});
}

void OperatorSignIn::Refuse(const std::string& reason) {
    Log::Error("Fail to login!");
    refusal->text = reason;
    LoginButton->interactable = true;
    refused.Invoke();
}

void OperatorSignIn::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(emailInput, passwordInput, LoginButton, refusal, triesAtOnce, signedIn, refused);
    CALLS(SignIn);
}

}  // namespace game
