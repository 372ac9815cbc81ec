#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/Prelude.h"
#include "game/shell/screens/BackEntry.h"

namespace game {

class SubBox;

// Where a player with a linked account changes or removes it.
class AccountManagementViewController : public Component {
public:
    Ref<Text> EmailText;
    std::vector<Ref<Object>> ProviderTypeIcons;  // e-mail, social network
    Ref<Button> UpdateEmailButton;
    Ref<Button> UpdatePasswordButton;
    Ref<Button> FBToEmailButton;
    Ref<Object> UpdateEmailPopUp;
    Ref<TextField> NewEmailInputField;
    Ref<TextField> ConfirmEmailInputField;
    Ref<TextField> UpdateEmailPasswordInputField;
    Ref<Object> UpdatePasswordPopUp;
    Ref<TextField> CurrPWInputField;
    Ref<TextField> NewPWInputField;
    Ref<TextField> ConfirmNewPWInputField;
    Ref<Object> DeleteAccountPopUp;
    Ref<Object> PasswordInputObj;
    Ref<TextField> PassowrdInputField;
    Ref<Object> FBToEmailPopUp;
    Ref<TextField> FBToEmailInput;
    Ref<TextField> FBToEmailPasswordInput;
    Ref<Object> ErrorViewObj;
    Ref<Text> ErrorMsgText;
    Ref<SubBox> UnlinkPopUp;
    Ref<Object> UIBlock;  // while a request runs

    void Init();  // once it is loaded

    // --- Controls ---
    void CloseView();
    void UnlinkAccount();
    void ShowUpdatePasswordPopUp();
    void HideUpdatePasswordPopUp();
    void UpdatePasswordConfirm();
    void ShowUpdateEmailPopUp();
    void HideUpdateEmailPopUp();
    void UpdateEmailConfirm();
    void ShowDeleteAccountPopUp();
    void HideDeleteAccountPopUp();
    void DeleteAccountConfirm();
    void ShowFBToEmailPopUp();
    void HideFBToEmailPopUp();
    void FBToEmailConfirm();
    void CloseErrorMessagePopUp();

    void Describe(Fields& f) override;

private:
    void ShowBox(const Ref<Object>& box, BackEntry& back, const std::vector<Ref<TextField>>& fields,
                 void (AccountManagementViewController::*hide)());
    void ErrorMsgHandle(const std::string& text);
    void Fail(const std::string& term, const std::vector<Ref<TextField>>& emptied);
    bool Check(const std::string& error, const std::vector<Ref<TextField>>& emptied);
    // What a request reports its error to, or success (empty). Once this view has gone, neither counts.
    std::function<void(const std::string& error)> After(std::vector<Ref<TextField>> emptied, std::function<void()> success);
    void Prove(const Ref<TextField>& password, std::function<void()> success);  // that it is the account's owner who asks
    void ShowProvider();

    BackEntry viewBack, passwordBack, emailBack, deleteBack, moveBack, errorBack;
    bool isFacebookLogined = false;
};

}  // namespace game
