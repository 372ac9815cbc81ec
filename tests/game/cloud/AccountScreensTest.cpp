// The account's screens as the player finds them: the views of the content, their controls and what they say.
#include "engine/content/Content.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/Managers.h"
#include "game/cloud/Account.h"
#include "game/cloud/screens/AccountManagementViewController.h"
#include "game/cloud/screens/LinkAccountController.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/SubBox.h"

using namespace game;

namespace {

class AccountScreens : public testing::Test {
protected:
    void SetUp() override {
        game = std::make_unique<StartedGame>();
        game->StartNewPlayer();
    }
    void LinkEmail() {
        game->login->LinkAccountWithEmail("ann@example.org", "secret1", [](const std::string& error) { EXPECT_EQ(error, ""); });
        World::Run(1);
    }
    template <class T> Ref<T> Open(const char* view) {
        const Ref<Object> canvas = Object::Create("Canvas");
        canvas->AddComponent<Canvas>();
        const Ref<T> screen = Instantiate(Content::GetTemplate(view), canvas)->template GetComponent<T>();
        World::Frame();
        return screen;
    }
    static std::size_t BackActions() { return SceneController::instance->backActions.size(); }

    std::unique_ptr<StartedGame> game;
};

TEST_F(AccountScreens, GiveAnAccountItsAddress) {
    const Ref<LinkAccountController> screen = Open<LinkAccountController>("LinkAccountUI");
    EXPECT_TRUE(screen->LoginPopUpView->IsShown());
    EXPECT_FALSE(screen->FirstStartUI->Active());
    screen->emailInput->text = "ann@example";
    screen->passwordInput->text = "short";
    screen->LoginWithEmail();
    EXPECT_EQ(screen->ErrorMsgText->text, Translations::Get("ErrMsg_PasswordTooShort"));
    EXPECT_TRUE(screen->UIBlock->Active());
    SceneController::instance->RunNewestBackAction();  // the back key closes the error first
    EXPECT_FALSE(screen->UIBlock->Active());
    screen->passwordInput->text = "secret1";
    screen->LoginWithEmail();
    World::Run(1);
    EXPECT_EQ(FirebaseLoginManager::GetUserEmail(), "ann@example");
    EXPECT_TRUE(screen->LoginPopUpView->IsShown());

    screen->LoginPopUpSubButtonOnClick();  // over to logging in, and to a forgotten password
    screen->LoginPopUpSubButtonOnClick();
    screen->ForgetPasswordInput->text = "ANN@example";
    screen->ForgetPassword();
    World::Run(1);
    EXPECT_TRUE(screen->ForgetPasswordSuccessTextObj->Active());
    while (BackActions() > 0) SceneController::instance->RunNewestBackAction();
    EXPECT_FALSE(screen->LoginPopUpView->IsShown());
}

TEST_F(AccountScreens, ChangeAPassword) {
    LinkEmail();
    const Ref<AccountManagementViewController> screen = Open<AccountManagementViewController>("AccountManagementPopUp");
    screen->Init();
    EXPECT_EQ(screen->EmailText->text, "ann@example.org");
    EXPECT_TRUE(screen->UpdatePasswordButton->interactable);
    EXPECT_FALSE(screen->FBToEmailButton->interactable);

    screen->ShowUpdatePasswordPopUp();
    struct Case {
        const char *current, *fresh, *again, *error;
    };
    for (const Case& each :
         {Case{"secret1", "secret2", "secret3", "ErrMsg_ConfirmPasswordNotSame"},
          Case{"s", "secret2", "secret2", "ErrMsg_PasswordTooShort"}, Case{"secret9", "secret2", "secret2", "ErrMsg_WrongPassword"}}) {
        screen->CurrPWInputField->text = each.current;
        screen->NewPWInputField->text = each.fresh;
        screen->ConfirmNewPWInputField->text = each.again;
        screen->UpdatePasswordConfirm();
        World::Run(1);
        EXPECT_TRUE(screen->ErrorViewObj->Active());
        EXPECT_EQ(screen->ErrorMsgText->text, Translations::Get(each.error));
        EXPECT_FALSE(screen->UIBlock->Active());
        screen->CloseErrorMessagePopUp();
    }
    screen->CurrPWInputField->text = "secret1";
    screen->UpdatePasswordConfirm();
    World::Run(1);
    EXPECT_FALSE(screen->UpdatePasswordPopUp->Active());
    EXPECT_EQ(BackActions(), 1u);

    screen->ShowDeleteAccountPopUp();
    screen->PassowrdInputField->text = "secret2";
    screen->DeleteAccountConfirm();
    World::Run(1);
    EXPECT_FALSE(screen);
    EXPECT_FALSE(services::Get().accounts->Current());
}

TEST_F(AccountScreens, MoveASocialAccountForItsMemberAlone) {
    services::Get().accounts->Link(services::Credential::Social("ann"), {});
    World::Run(1);
    FirebaseLoginManager::instance->EnterAccount(*services::Get().accounts->Current());
    const Ref<AccountManagementViewController> screen = Open<AccountManagementViewController>("AccountManagementPopUp");
    screen->Init();
    for (const char* member : {"bob", "ann"}) {  // he has a copy of her folder
        Files::Write(Files::DataFolder() + "/social", member);
        screen->ShowFBToEmailPopUp();
        screen->FBToEmailInput->text = "new@example.org";
        screen->FBToEmailPasswordInput->text = "secret1";
        screen->FBToEmailConfirm();
        World::Run(1);
        EXPECT_EQ(FirebaseLoginManager::GetUserEmail(), member == std::string("ann") ? "new@example.org" : "");
        EXPECT_FALSE(screen->UIBlock->Active());
        while (BackActions() > 1) SceneController::instance->RunNewestBackAction();
    }
}

}  // namespace
