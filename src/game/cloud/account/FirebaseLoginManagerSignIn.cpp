// Signing in and linking by e-mail and by the social network.
#include <algorithm>

#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/cloud/screens/LinkAccountController.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/start/StartLoadingViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "services/Services.h"

namespace game {

using services::Account;
using services::Answer;
using services::Credential;
using services::Snapshot;

namespace {
std::string LowerCase(std::string text) {
    std::transform(text.begin(), text.end(), text.begin(), [](unsigned char letter) { return static_cast<char>(std::tolower(letter)); });
    return text;
}
}  // namespace

// The save of the account that has just signed in goes on, or the one in use when it has none.
void FirebaseLoginManager::LoadAccountSave(float percent) {
    const bool isLocalSaveItsOwn = !noLoadData && Session::OwnerOfLocalSave() == userID;
    if (isLocalSaveItsOwn && StartLoadingViewController::instance) {  // whose session had ended: it may be the newer copy
        ClearLoginPopUp();
        return CheckUploadCurrDataToServer(/*cachedLogin=*/true);
    }
    LoadOnlineCopy(/*isChangedDevice=*/true, [this, percent](Loading end) {
        const bool isAtStart = static_cast<bool>(StartLoadingViewController::instance);
        if (end == Loading::Moved) return RefuseMovedAccount();
        if (end == Loading::Unreadable) return ShowUnreadable();
        if (end == Loading::Nothing && isAtStart) return CheckUploadCurrDataToServer(/*cachedLogin=*/false);
        ClearLoginPopUp();
        // The callback of the start belongs to a screen that is gone when the title's settings asked.
        if (isAtStart) Settled(percent);
        else RestartWithSave();
    });
}

// Nothing may be written over the mark that tells where it went.
void FirebaseLoginManager::RefuseMovedAccount() {
    LeaveAccount();
    services::Get().accounts->SignOut();
    ShowMessage("Setting_ChangedAccount");
}

// --- E-mail ---

bool FirebaseLoginManager::IsGameLostBy(const std::string& email) {
    return Save().t_tutorialPhase > 0 && Credential::CleanAddress(email) != Credential::CleanAddress(Session::AddressOfLocalSave());
}

void FirebaseLoginManager::EmailLogin(const std::string& email, const std::string& password) {
    Report(16.87f);
    const auto signedIn = [this](const Answer& answer, const Account& account) {
        // When only the answer was lost, the service has changed the account all the same, and would take nothing for the old one. An
        // earlier start without an address may have lost its answer, too.
        const std::optional<Account> current = services::Get().accounts->Current();
        const bool isIn = answer || (answer.NoConnection() && current && current->id != userID && !current->email.empty());
        if (!isIn) return EmailErrorMsgHandle(answer);
        EnterAccount(answer ? account : *current);
        LoadAccountSave(16.88f);
    };
    services::Get().accounts->SignIn(Credential::Email(email, password), {this, signedIn});
}

void FirebaseLoginManager::LinkAccountWithEmail(const std::string& email, const std::string& password, TextCallback callback) {
    if (!callback && TitleViewMenuManager::instance) {
        loginCallback = [] {
            NewPlayerPrefs::SetString("data", ToJson(*PlayerSaveDataManager::data));
            if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->UpdateLinkAccountButton();
        };
    }
    auto ended = [this, callback = std::move(callback)](const Answer& answer) {
        if (answer) Linked(callback);
        else LinkRefused(answer, callback);
    };
    services::Get().accounts->Link(
        Credential::Email(email, password),
        {this, [=, this](const Answer& answer, const Account&) { LinkChanged(Credential::EMAIL, /*isLinked=*/true, answer, ended); }});
}

void FirebaseLoginManager::Linked(const TextCallback& callback) {
    session.ReadProviders();
    NewPlayerPrefs::Flush();  // after a kill the start screen still has to know whose game this is
    if (callback) callback("");
    else if (const std::function<void()> done = loginCallback) done();
}

void FirebaseLoginManager::LinkRefused(const Answer& answer, const TextCallback& callback) {
    DisplayErrorMessage(answer);
    if (callback) callback(answer.end == Answer::End::Cancelled ? "OperationCancelled" : answer.message);
    else EmailErrorMsgHandle(answer);
}

void FirebaseLoginManager::LinkChanged(const std::string& provider, bool isLinked, const Answer& answer,
                                       std::function<void(const Answer&)> ended) {
    if (!answer.NoConnection()) return ended(answer);
    const auto reload = [](services::Reply<Account> reply) { services::Get().accounts->Reload(std::move(reply)); };
    const auto read = [=, this](const Answer& isKnown, const Account& account) {
        const bool isNow = std::ranges::count(account.providers, provider) > 0;
        ended(isKnown && isNow == isLinked ? isKnown : answer);
        // What has failed as far as anybody knows may have worked: a game that has an address must not be said to have none.
        const auto learn = [](const Answer& later, const Account&) {
            if (later) session.ReadProviders();
        };
        if (!isKnown) UntilKnown<Account>(reload, {this, learn});
    };
    reload({this, read});
}

std::string FirebaseLoginManager::ReasonOf(const Answer& answer) {
    switch (answer.code) {
        case services::EMAIL_ALREADY_IN_USE: return "ErrMsg_EmailAlreadyInUse";
        case services::INVALID_EMAIL: return "ErrMsg_InvaildEmail";
        case services::WRONG_PASSWORD: return "ErrMsg_WrongPassword";
        case services::NO_SUCH_ACCOUNT: return "ErrMsg_NoAccountHere";
        case services::PROVIDER_ALREADY_LINKED: return "ErrMsg_ProviderAlreadyLinked";
        case services::UNVERIFIED_EMAIL: return "ErrMsg_UnverifiedEmail";
        case services::TOO_MANY_ATTEMPTS: return "ErrMsg_TooManyAttempts";
        case services::RECENT_SIGN_IN_NEEDED: return "ErrMsg_LogInAgain";
        default: return answer.end == Answer::End::Cancelled ? "OperationCancelled" : answer.message;
    }
}

void FirebaseLoginManager::EmailErrorMsgHandle(const Answer& answer) { ShowMessage(ReasonOf(answer)); }

void FirebaseLoginManager::ForgotPassword(const std::string& email) {
    const auto sent = [this](const Answer& answer) {
        if (!answer) return EmailErrorMsgHandle(answer);
        if (LinkAccountController::instance) LinkAccountController::instance->ForgetPasswordCallback();
    };
    services::Get().accounts->SendPasswordReset(Credential::CleanAddress(email), {this, sent});
}

// --- Social network ---

void FirebaseLoginManager::FacebookLogin() {
    if (services::Get().social->IsInitialised()) return SocialLogIn(/*isLink=*/false);
    services::Get().social->Init({this, [this](const Answer&) { SocialLogIn(/*isLink=*/false); }});
}

// `isLink`: to the account in use, instead of signing in.
void FirebaseLoginManager::SocialLogIn(bool isLink) {
    if (const auto token = services::Get().social->CurrentToken()) {
        const bool mayRead = std::any_of(token->permissions.begin(), token->permissions.end(), [](const std::string& permission) {
            return LowerCase(permission).find("read") != std::string::npos;
        });
        if (mayRead) return UseSocialToken(token->text, isLink);
    }
    const auto loggedIn = [this, isLink](const Answer& answer, const std::optional<services::SocialNetwork::Token>& token) {
        if (answer && token) return UseSocialToken(token->text, isLink);
        if (answer) {
            FirebaseUtility::ErrorMessageHandle("FB.LogInWithReadPermissions Error Caught: null response");
            return ShowMessage("Caught NULL response");
        }
        if (answer.end == Answer::End::Cancelled) {
            FirebaseUtility::ErrorMessageHandle("FB.LogInWithReadPermissions cancelled by player");
            return ShowMessage("OperationCancelled");
        }
        FirebaseUtility::ErrorMessageHandle("FB.LogInWithReadPermissions Error Caught: " + answer.message);
        ShowMessage(answer.message);
    };
    services::Get().social->LogIn({"email"}, {this, loggedIn});
}

void FirebaseLoginManager::UseSocialToken(const std::string& token, bool isLink) {
    facebookToken = token;
    auto done = [this](const Answer& answer, const Account& account) {
        if (answer) LoginTaskDone(account);
        else LoginTaskFailed(answer);
    };
    if (isLink) services::Get().accounts->Link(Credential::Social(token), {this, done});
    else services::Get().accounts->SignIn(Credential::Social(token), {this, done});
}

void FirebaseLoginManager::LoginTaskFailed(const Answer& answer) {
    const bool isSignedIn = services::Get().accounts->Current().has_value();
    if (answer.end == Answer::End::Cancelled) {
        FirebaseUtility::ErrorMessageHandle("LoginTaskCallback was canceled");
        return ShowMessage("OperationCancelled");
    }
    if (answer.code == services::CREDENTIAL_ALREADY_IN_USE) {
        if (isSignedIn && TitleViewMenuManager::instance) return TitleViewMenuManager::instance->DisplayFacebookConflictPopUp();
        FirebaseUtility::ErrorMessageHandle("SignInWithCredentialAsync - LoginTaskCallback facebook already linked");
        return ShowMessage("Facebook Login Failed: Facebook already linked");
    }
    FirebaseUtility::ErrorMessageHandle(
        (isSignedIn ? "LinkWithCredentialAsync encountered an error: " : "SignInWithCredentialAsync encountered an error: ") +
        answer.message);
    ShowMessage(answer.message);
}

void FirebaseLoginManager::LoginTaskDone(const Account& account) {
    const bool isSameAccount = account.id == userID;
    EnterAccount(account);
    // What is open in the title is newer, as long as it is the same account's.
    if (!isSameAccount || StartLoadingViewController::instance) return LoadAccountSave(16.78f);
    ClearLoginPopUp();
    Settled(16.78f);
}

void FirebaseLoginManager::ConfirmMergeFacebookAccount() {
    const auto read = [this](const Answer& answer, const Value& profile) {
        if (!answer) return FirebaseUtility::ErrorMessageHandle("Fail to get facebookEmail: " + answer.message);
        facebookEmail = profile["email"].ToText();
        CompareTwoFacebookAccount(facebookEmail);
    };
    services::Get().social->Query("/me?fields=email", {this, read});
}

void FirebaseLoginManager::CompareTwoFacebookAccount(const std::string& email) {
    const auto compared = [this](const Answer& answer, const Value& isSame) {
        if (!answer) return FirebaseUtility::ErrorMessageHandle("CompareTwoFacebookAccount Error Caught: " + answer.message);
        const bool isKnown = isSame.IsBool() && isSame.Bool();
        const auto linked = [this, isKnown](const Answer& answer, const Account&) {
            if (!answer) return DisplayErrorMessage(answer);
            session.ReadProviders();
            if (!isKnown)
                loginCallback = [] {
                    SceneController::instance->ChangeMainScene(SceneController::eScene::TitleView, /*showLoading=*/true);
                };
            SocialLogIn(/*isLink=*/true);
        };
        services::Get().accounts->Link(Credential::Social(facebookToken), {this, linked});
    };
    services::Get().functions->Call("CompareFacebookAccount", email, {this, compared});
}

}  // namespace game
