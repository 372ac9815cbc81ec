#include "game/cloud/screens/LinkAccountController.h"

#include "engine/content/Content.h"
#include "engine/motion/Animator.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "engine/views/letters/CharacterKind.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/screens/SaveQuestionView.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/screens/SubBox.h"
#include "game/shell/start/StartLoadingViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(LinkAccountController);

namespace {
bool IsBlank(const std::string& text) { return text.find_first_not_of(" \t") == std::string::npos; }
}  // namespace

std::string LinkAccountController::CheckEmail(const std::string& text) {
    if (IsBlank(text)) return Translations::Get("ErrMsg_EmailEmpty");
    return text.find('@') != std::string::npos && ToCharacters(text).size() > 7 ? "" : Translations::Get("ErrMsg_InvaildEmail");
}

std::string LinkAccountController::CheckPassword(const std::string& text) {
    if (IsBlank(text)) return Translations::Get("ErrMsg_PasswordEmpty");
    return ToCharacters(text).size() > 5 ? "" : Translations::Get("ErrMsg_PasswordTooShort");
}

void LinkAccountController::OnCreate() { instance = this; }

void LinkAccountController::OnStart() {
    const bool isAtStart = static_cast<bool>(StartLoadingViewController::instance);
    Init(isAtStart);
    FirstStartUI->SetActive(isAtStart);
    if (!isAtStart) return ShowSignInPopUp();
    quitBack.Push(this, [this] { AskQuitGame(); });
    ShowWhyLeft();
}

void LinkAccountController::ShowWhyLeft() {
    const std::string why = FirebaseLoginManager::TakeWhyLeft();
    if (why.empty()) return;
    UIBlock->SetActive(false);
    WhyLeftText->SetTerm(why);
    WhyLeftPopUp->Show();
}

void LinkAccountController::LogInAgain() {
    WhyLeftPopUp->Close();
    emailInput->text = FirebaseLoginManager::LastAddress();
    ShowSignInPopUp();
}

void LinkAccountController::Init(bool isLogin) {
    if (OrTextObj) OrTextObj->SetActive(false);
    if (FacebookButtonObj) FacebookButtonObj->SetActive(false);
    LoginPopUpRect->GetComponent<Rect>()->SetHeight(750);
    ChangePopUpState(isLogin);
}

void LinkAccountController::ChangePopUpState(bool isLogin) {
    isLoginPopUp = isLogin;
    if (LoginPopUpAnim) LoginPopUpAnim->Play("Open");
    const char* term = isLogin ? "LogIn" : "CreateAccount";
    LoginPopUpTitle->SetTerm(term);
    SubmitButtonText->SetTerm(term);
    // The control below opens the reset box, or goes over to logging in: it is needed in both.
    if (ForgetPasswordObj) ForgetPasswordObj->GetComponentInChildren<Text>()->SetTerm(isLogin ? "ForgotPassword" : "LogInInstead");
}

// --- Start without an account ---

void LinkAccountController::StartButtonOnClick() { StartAnonymous(); }

void LinkAccountController::StartAnonymous() {
    UIBlock->SetActive(true);
    FirebaseLoginManager::instance->AnonymousLoginToFirebase();
}

// --- E-mail ---

void LinkAccountController::ShowSignInPopUp() { LoginPopUpView->Show(); }

void LinkAccountController::CloseSignInPopUp() {
    modeBack.Pop();
    LoginPopUpView->Close();
    if (TitleViewMenuManager::instance) Content::ReleaseInstance(object);
}

void LinkAccountController::LoginWithEmail() {
    if (const std::string error = CheckEmail(emailInput->text); !error.empty()) return ErrorMessage(error);
    if (const std::string error = CheckPassword(passwordInput->text); !error.empty()) return ErrorMessage(error);
    if (!isLoginPopUp || !FirebaseLoginManager::IsGameLostBy(emailInput->text)) return SendAddress();
    AskToLeaveGame([this] { SendAddress(); });
}

void LinkAccountController::AskToLeaveGame(std::function<void()> logIn) {
    if (Session::OwnerOfLocalSave() == Session::HOME) return logIn();
    const std::string owner = Session::AddressOfLocalSave();
    LoseText->text =
        Format(Translations::Get(owner.empty() ? "LogIn_LosesGame" : "LogIn_LeavesGame"), SaveQuestionView::Summary(Save()), owner);
    leaveGame = std::move(logIn);
    LosePopUp->Show();
}

void LinkAccountController::LogInAnyway() {
    LosePopUp->Close();
    std::exchange(leaveGame, {})();
}

void LinkAccountController::SendAddress() {
    UIBlock->SetActive(true);
    if (!isLoginPopUp) return FirebaseLoginManager::instance->LinkAccountWithEmail(emailInput->text, passwordInput->text);
    // It can't be taken back: who left the pop-up would play on, and lose that.
    if (TitleViewMenuManager::instance) logInLock.Set(this);
    FirebaseLoginManager::instance->EmailLogin(emailInput->text, passwordInput->text);
}

void LinkAccountController::LoginPopUpSubButtonOnClick() {
    if (!isLoginPopUp) {
        ChangePopUpState(/*isLogin=*/true);
        modeBack.Push(this, [this] {
            modeBack.Pop();
            ChangePopUpState(/*isLogin=*/false);
        });
        return;
    }
    ForgetPasswordPopUp->Show();
    ForgetPasswordSuccessTextObj->SetActive(false);
    ForgetPasswordInputObj->SetActive(true);
    ForgetPasswordButton->interactable = true;
}

// --- A new password ---

void LinkAccountController::ForgetPassword() {
    if (const std::string error = CheckEmail(ForgetPasswordInput->text); !error.empty()) return ErrorMessage(error);
    ForgetPasswordButton->interactable = false;
    FirebaseLoginManager::instance->ForgotPassword(ForgetPasswordInput->text);
}

void LinkAccountController::ForgetPasswordCallback() {
    ForgetPasswordButton->interactable = true;
    ForgetPasswordSuccessTextObj->SetActive(true);
    ForgetPasswordInputObj->SetActive(false);
}

void LinkAccountController::CloseForgetPasswordPopUp() { ForgetPasswordPopUp->Close(); }

// --- Errors ---

void LinkAccountController::ErrorMessage(const std::string& text) {
    logInLock.Release();
    UIBlock->SetActive(true);
    ErrorPopUp->Show();
    ErrorMsgText->text = text;
}

void LinkAccountController::CloseErrorMessagePopUp() {
    UIBlock->SetActive(false);
    ErrorPopUp->Close();
    ForgetPasswordButton->interactable = true;  // the address can be put right
}

void LinkAccountController::AskQuitGame() {
    constexpr double SECOND_PRESS = 3;  // seconds
    if (Time::now <= killAppTimer) return World::Quit();
    killAppTimer = Time::now + SECOND_PRESS;
    if (StartLoadingViewController::instance) Content::Instantiate("KillAppConfirmBox", StartLoadingViewController::instance->CanvasTrans);
}

void LinkAccountController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(FirstStartUI, emailInput, passwordInput, ErrorPopUp, ErrorMsgText, ForgetPasswordPopUp, ForgetPasswordInput,
           ForgetPasswordButton, ForgetPasswordInputObj, ForgetPasswordSuccessTextObj, LoginPopUpView, LoginPopUpAnim, LoginPopUpTitle,
           SubmitButtonText, LoginPopUpRect, FacebookButtonObj, OrTextObj, ForgetPasswordObj, WhyLeftPopUp, WhyLeftText, LosePopUp,
           LoseText, UIBlock);
    CALLS(StartButtonOnClick, ShowSignInPopUp, CloseSignInPopUp, LoginWithEmail, LogInAnyway, LogInAgain, LoginPopUpSubButtonOnClick,
          ForgetPassword, CloseForgetPasswordPopUp, CloseErrorMessagePopUp);
}

}  // namespace game
