#include "game/cloud/screens/AccountManagementViewController.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/screens/LinkAccountController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/SubBox.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "services/Accounts.h"

namespace game {

using services::Credential;

REGISTER(AccountManagementViewController);

namespace {
void Toast(const char* term) {
    if (ReferenceAssets::instance) ReferenceAssets::instance->DisplayFailureMessage(term, /*isSuccess=*/true);
}
void Empty(const std::vector<Ref<TextField>>& fields) {
    for (const Ref<TextField>& field : fields) field->text.clear();
}
}  // namespace

void AccountManagementViewController::Init() {
    viewBack.Push(this, [this] { CloseView(); });
    const std::vector<std::string>& providers = FirebaseLoginManager::providerIds;
    isFacebookLogined = std::find(providers.begin(), providers.end(), Credential::SOCIAL_NETWORK) != providers.end();
    const std::string email = FirebaseLoginManager::GetUserEmail();
    EmailText->text = email.empty() ? Translations::Get("SocialNetwork") : email;
    ShowProvider();
}

void AccountManagementViewController::ShowProvider() {
    ProviderTypeIcons.at(0)->SetActive(!isFacebookLogined);
    ProviderTypeIcons.at(1)->SetActive(isFacebookLogined);
    UpdateEmailButton->interactable = UpdatePasswordButton->interactable = !isFacebookLogined;
    FBToEmailButton->interactable = isFacebookLogined;
    PasswordInputObj->SetActive(!isFacebookLogined);
}

void AccountManagementViewController::CloseView() {
    viewBack.Pop();
    if (!Content::ReleaseInstance(object)) Destroy(object);
}

void AccountManagementViewController::ShowBox(const Ref<Object>& box, BackEntry& back, const std::vector<Ref<TextField>>& fields,
                                              void (AccountManagementViewController::*hide)()) {
    box->SetActive(true);
    Empty(fields);
    back.Push(this, [this, hide] { (this->*hide)(); });
}

// --- Errors ---

void AccountManagementViewController::ErrorMsgHandle(const std::string& text) {
    UIBlock->SetActive(false);
    ErrorViewObj->SetActive(true);
    ErrorMsgText->text = Translations::OfMessage(text);
    errorBack.Pop();
    errorBack.Push(this, [this] { CloseErrorMessagePopUp(); });
}

void AccountManagementViewController::CloseErrorMessagePopUp() {
    ErrorViewObj->SetActive(false);
    errorBack.Pop();
}

void AccountManagementViewController::Fail(const std::string& error, const std::vector<Ref<TextField>>& emptied) {
    ErrorMsgHandle(error);
    Empty(emptied);
}

bool AccountManagementViewController::Check(const std::string& error, const std::vector<Ref<TextField>>& emptied) {
    if (!error.empty()) Fail(error, emptied);
    return error.empty();
}

std::function<void(const std::string&)> AccountManagementViewController::After(std::vector<Ref<TextField>> emptied,
                                                                               std::function<void()> success) {
    return [self = Ref(this), emptied = std::move(emptied), success = std::move(success)](const std::string& error) {
        if (self && self->Check(error, emptied)) success();
    };
}

void AccountManagementViewController::Prove(const Ref<TextField>& password, std::function<void()> success) {
    UIBlock->SetActive(true);
    FirebaseLoginManager::instance->GetAuth(After({password}, std::move(success)), isFacebookLogined ? "" : password->text);
}

// --- Unlink ---

void AccountManagementViewController::UnlinkAccount() {
    UnlinkPopUp->Close();
    if (!isFacebookLogined && FirebaseLoginManager::providerIds.empty()) return;
    UIBlock->SetActive(true);
    const std::string provider = isFacebookLogined ? Credential::SOCIAL_NETWORK : FirebaseLoginManager::providerIds.front();
    const auto unlinked = After({}, [this] {
        if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->UpdateLinkAccountButton();
        CloseView();
    });
    FirebaseLoginManager::instance->UnlinkAccount(provider, unlinked);
}

// --- Password ---

void AccountManagementViewController::ShowUpdatePasswordPopUp() {
    ShowBox(UpdatePasswordPopUp, passwordBack, {CurrPWInputField, NewPWInputField, ConfirmNewPWInputField},
            &AccountManagementViewController::HideUpdatePasswordPopUp);
}

void AccountManagementViewController::HideUpdatePasswordPopUp() {
    UpdatePasswordPopUp->SetActive(false);
    passwordBack.Pop();
}

void AccountManagementViewController::UpdatePasswordConfirm() {
    const std::string fresh = NewPWInputField->text;
    if (ConfirmNewPWInputField->text != fresh) return Fail("ErrMsg_ConfirmPasswordNotSame", {ConfirmNewPWInputField, NewPWInputField});
    if (!Check(LinkAccountController::CheckPassword(CurrPWInputField->text), {CurrPWInputField})) return;
    if (!Check(LinkAccountController::CheckPassword(fresh), {NewPWInputField, ConfirmNewPWInputField})) return;
    const auto changed = After({}, [this] {
        UIBlock->SetActive(false);
        HideUpdatePasswordPopUp();
        Toast("Msg_ChangePasswordSuccess");
    });
    Prove(CurrPWInputField, [fresh, changed] { FirebaseLoginManager::instance->UpdatePassword(fresh, changed); });
}

// --- E-mail ---

void AccountManagementViewController::ShowUpdateEmailPopUp() {
    ShowBox(UpdateEmailPopUp, emailBack, {NewEmailInputField, ConfirmEmailInputField, UpdateEmailPasswordInputField},
            &AccountManagementViewController::HideUpdateEmailPopUp);
}

void AccountManagementViewController::HideUpdateEmailPopUp() {
    UpdateEmailPopUp->SetActive(false);
    emailBack.Pop();
}

void AccountManagementViewController::UpdateEmailConfirm() {
    const std::string fresh = NewEmailInputField->text;
    if (ConfirmEmailInputField->text != fresh) return Fail("ErrMsg_ConfirmEmailNotSame", {ConfirmEmailInputField});
    if (!Check(LinkAccountController::CheckEmail(fresh), {ConfirmEmailInputField})) return;
    if (!Check(LinkAccountController::CheckPassword(UpdateEmailPasswordInputField->text), {UpdateEmailPasswordInputField})) return;
    const auto sent = After({}, [this, fresh] {
        UIBlock->SetActive(false);
        HideUpdateEmailPopUp();
        EmailText->text = fresh;
        Toast("Msg_UpdateEmailConfirmationSent");
    });
    Prove(UpdateEmailPasswordInputField, [fresh, sent] { FirebaseLoginManager::instance->UpdateEmail(fresh, sent); });
}

// --- Deletion ---

void AccountManagementViewController::ShowDeleteAccountPopUp() {
    ShowBox(DeleteAccountPopUp, deleteBack, {}, &AccountManagementViewController::HideDeleteAccountPopUp);
}

void AccountManagementViewController::HideDeleteAccountPopUp() {
    DeleteAccountPopUp->SetActive(false);
    deleteBack.Pop();
}

void AccountManagementViewController::DeleteAccountConfirm() {
    if (!isFacebookLogined && !Check(LinkAccountController::CheckPassword(PassowrdInputField->text), {PassowrdInputField})) return;
    const auto deleted = After({}, [this] { CloseView(); });
    Prove(PassowrdInputField, [deleted] { FirebaseLoginManager::instance->DeleteAccount(deleted); });
}

// --- From the social network to an e-mail account ---

void AccountManagementViewController::ShowFBToEmailPopUp() {
    ShowBox(FBToEmailPopUp, moveBack, {FBToEmailInput, FBToEmailPasswordInput}, &AccountManagementViewController::HideFBToEmailPopUp);
}

void AccountManagementViewController::HideFBToEmailPopUp() {
    FBToEmailPopUp->SetActive(false);
    moveBack.Pop();
}

void AccountManagementViewController::FBToEmailConfirm() {
    const std::string email = FBToEmailInput->text, password = FBToEmailPasswordInput->text;
    if (!Check(LinkAccountController::CheckPassword(password), {FBToEmailPasswordInput})) return;
    if (!Check(LinkAccountController::CheckEmail(email), {FBToEmailInput})) return;
    const auto moved = After({FBToEmailInput, FBToEmailPasswordInput}, [this, email] {
        UIBlock->SetActive(false);
        HideFBToEmailPopUp();
        Toast("Msg_ChangeSuccess");
        isFacebookLogined = false;
        ShowProvider();
        EmailText->text = email;
    });
    Prove(FBToEmailPasswordInput, [=] { FirebaseLoginManager::instance->FacebookLinkToEmailv2(email, password, moved); });
}

void AccountManagementViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(EmailText, ProviderTypeIcons, UpdateEmailButton, UpdatePasswordButton, FBToEmailButton, UpdateEmailPopUp, NewEmailInputField,
           ConfirmEmailInputField, UpdateEmailPasswordInputField, UpdatePasswordPopUp, CurrPWInputField, NewPWInputField,
           ConfirmNewPWInputField, DeleteAccountPopUp, PasswordInputObj, PassowrdInputField, FBToEmailPopUp, FBToEmailInput,
           FBToEmailPasswordInput, ErrorViewObj, ErrorMsgText, UnlinkPopUp, UIBlock);
    CALLS(CloseView);
    f.Call("ClosePopUp", &AccountManagementViewController::CloseView);  // as the frame of all pop-ups names it
    CALLS(UnlinkAccount, ShowUpdatePasswordPopUp, HideUpdatePasswordPopUp, UpdatePasswordConfirm, ShowUpdateEmailPopUp,
          HideUpdateEmailPopUp, UpdateEmailConfirm, ShowDeleteAccountPopUp, HideDeleteAccountPopUp, DeleteAccountConfirm,
          ShowFBToEmailPopUp, HideFBToEmailPopUp, FBToEmailConfirm, CloseErrorMessagePopUp);
}

}  // namespace game
