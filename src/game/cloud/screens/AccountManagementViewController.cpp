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
void Empty(std::initializer_list<Ref<TextField>> fields) {
    for (const Ref<TextField>& field : fields) field->text.clear();
}
}  // namespace

void AccountManagementViewController::Init() {
    viewBack.Push(this, [this] { CloseView(); });
    const std::vector<std::string>& providers = FirebaseLoginManager::providerIds;
    isFacebookLogined = std::find(providers.begin(), providers.end(), Credential::SOCIAL_NETWORK) != providers.end();
    EmailText->text = FirebaseLoginManager::GetUserEmail();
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

void AccountManagementViewController::ShowBox(const Ref<Object>& box, BackEntry& back, std::initializer_list<Ref<TextField>> fields,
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

void AccountManagementViewController::Fail(const std::string& error, std::initializer_list<Ref<TextField>> emptied) {
    ErrorMsgHandle(error);
    Empty(emptied);
}

bool AccountManagementViewController::Check(const std::string& error, std::initializer_list<Ref<TextField>> emptied) {
    if (!error.empty()) Fail(error, emptied);
    return error.empty();
}

// --- Unlink ---

void AccountManagementViewController::UnlinkAccount() {
    UnlinkPopUp->Close();
    if (!isFacebookLogined && FirebaseLoginManager::providerIds.empty()) return;
    UIBlock->SetActive(true);
    const std::string provider = isFacebookLogined ? Credential::SOCIAL_NETWORK : FirebaseLoginManager::providerIds.front();
    FirebaseLoginManager::instance->UnlinkAccount(provider, [self = Ref<AccountManagementViewController>(this)](const std::string& error) {
        if (!self) return;
        if (!error.empty()) return self->ErrorMsgHandle(error);
        if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->UpdateLinkAccountButton();
        self->CloseView();
    });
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
    UIBlock->SetActive(true);
    const Ref<AccountManagementViewController> self = this;
    FirebaseLoginManager::instance->GetAuth(
        [self, fresh](const std::string& error) {
            if (!self) return;
            if (!error.empty()) return self->Fail(error, {self->CurrPWInputField});
            FirebaseLoginManager::instance->UpdatePassword(fresh, [self](const std::string& error) {
                if (!self) return;
                if (!error.empty()) return self->ErrorMsgHandle(error);
                self->UIBlock->SetActive(false);
                self->HideUpdatePasswordPopUp();
                Toast("Msg_ChangePasswordSuccess");
            });
        },
        CurrPWInputField->text);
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
    UIBlock->SetActive(true);
    const Ref<AccountManagementViewController> self = this;
    FirebaseLoginManager::instance->GetAuth(
        [self, fresh](const std::string& error) {
            if (!self) return;
            if (!error.empty()) return self->Fail(error, {self->UpdateEmailPasswordInputField});
            FirebaseLoginManager::instance->UpdateEmail(fresh, [self, fresh](const std::string& error) {
                if (!self) return;
                if (!error.empty()) return self->ErrorMsgHandle(error);
                self->UIBlock->SetActive(false);
                self->HideUpdateEmailPopUp();
                self->EmailText->text = fresh;
                Toast("Msg_UpdateEmailConfirmationSent");
            });
        },
        UpdateEmailPasswordInputField->text);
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
    const std::string password = isFacebookLogined ? "" : PassowrdInputField->text;
    if (!isFacebookLogined && !Check(LinkAccountController::CheckPassword(password), {PassowrdInputField})) return;
    UIBlock->SetActive(true);
    const Ref<AccountManagementViewController> self = this;
    FirebaseLoginManager::instance->GetAuth(
        [self](const std::string& error) {
            if (!self) return;
            if (!error.empty()) return self->Fail(error, {self->PassowrdInputField});
            FirebaseLoginManager::instance->DeleteAccount([self](const std::string& error) {
                if (!self) return;
                if (error.empty()) self->CloseView();
                else self->ErrorMsgHandle(error);
            });
        },
        password);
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
    const std::string email = FBToEmailInput->text;
    if (!Check(LinkAccountController::CheckPassword(FBToEmailPasswordInput->text), {FBToEmailPasswordInput})) return;
    if (!Check(LinkAccountController::CheckEmail(email), {FBToEmailInput})) return;
    UIBlock->SetActive(true);
    FirebaseLoginManager::instance->FacebookLinkToEmailv2(
        email, FBToEmailPasswordInput->text, [self = Ref<AccountManagementViewController>(this), email](const std::string& error) {
            if (!self) return;
            if (!error.empty()) return self->Fail(error, {self->FBToEmailInput, self->FBToEmailPasswordInput});
            self->UIBlock->SetActive(false);
            self->HideFBToEmailPopUp();
            Toast("Msg_ChangeSuccess");
            self->isFacebookLogined = false;
            self->ShowProvider();
            self->EmailText->text = email;
        });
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
