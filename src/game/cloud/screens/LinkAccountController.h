#pragma once

#include <string>

#include "game/Prelude.h"
#include "game/shell/screens/BackEntry.h"
#include "game/shell/screens/Holds.h"

namespace game {

class SubBox;

// The sign-in pop-up: on the start screen it starts the game or logs in by e-mail, in the settings it gives the
// account in use an e-mail address.
class LinkAccountController : public Component {
public:
    static inline Ref<LinkAccountController> instance;

    Ref<Object> FirstStartUI;
    Ref<TextField> emailInput;
    Ref<TextField> passwordInput;
    Ref<SubBox> ErrorPopUp;
    Ref<Text> ErrorMsgText;
    Ref<SubBox> ForgetPasswordPopUp;
    Ref<TextField> ForgetPasswordInput;
    Ref<Button> ForgetPasswordButton;
    Ref<Object> ForgetPasswordInputObj;
    Ref<Object> ForgetPasswordSuccessTextObj;
    Ref<SubBox> LoginPopUpView;
    Ref<Animator> LoginPopUpAnim;
    Ref<Text> LoginPopUpTitle;
    Ref<Text> SubmitButtonText;
    Ref<Object> LoginPopUpRect;
    Ref<Object> FacebookButtonObj;
    Ref<Object> OrTextObj;
    Ref<Object> ForgetPasswordObj;
    Ref<SubBox> WhyLeftPopUp;  // the player didn't log out, and may log in again
    Ref<Text> WhyLeftText;
    Ref<SubBox> LosePopUp;  // the game on this device would be lost
    Ref<Text> LoseText;
    Ref<Object> UIBlock;    // while a request runs or the error box is shown
    BackKeyLock logInLock;  // goes with an error

    // Empty: fine; otherwise what is wrong, translated.
    static std::string CheckEmail(const std::string& text);
    static std::string CheckPassword(const std::string& text);

    void Init(bool isLogin);
    void ErrorMessage(const std::string& text);
    void ForgetPasswordCallback();  // the mail was sent
    void ShowWhyLeft();
    void AskToLeaveGame(std::function<void()> logIn);  // the one on this device would be lost

    // --- Controls ---
    void StartButtonOnClick();
    void StartAnonymous();
    void ShowSignInPopUp();
    void CloseSignInPopUp();
    void ChangePopUpState(bool isLogin);
    void LoginWithEmail();
    void LogInAnyway();
    void LogInAgain();
    void LoginPopUpSubButtonOnClick();
    void ForgetPassword();
    void CloseForgetPasswordPopUp();
    void CloseErrorMessagePopUp();
    void AskQuitGame();

    void OnCreate() override;
    void OnStart() override;
    void Describe(Fields& f) override;

private:
    void SendAddress();

    BackEntry modeBack;  // from logging in back to creating an account
    BackEntry quitBack;
    std::function<void()> leaveGame;
    bool isLoginPopUp = false;  // else it creates an account
    double killAppTimer = 0;    // game time until which a second back press quits
};

}  // namespace game
