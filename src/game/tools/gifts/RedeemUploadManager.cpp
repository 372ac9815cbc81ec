#include "game/tools/gifts/RedeemUploadManager.h"

#include "engine/records/Preferences.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/tools/gifts/RedeemCodeUploadManager.h"
#include "game/tools/operator/Form.h"
#include "game/tools/operator/OperatorSettings.h"
#include "game/tools/operator/OperatorSignIn.h"
#include "services/Services.h"

namespace game {

REGISTER(RedeemUploadManager);

namespace {
constexpr const char* LAST_SENDER_KEY = "CurrUser";
constexpr glm::vec4 FLASH_RED{1, 0, 0, 1}, FLASH_YELLOW{1, 0.92156863f, 0.015686275f, 1}, FLASH_GREEN{0, 1, 0.07f, 1};
}  // namespace

// --- Signing in ---

void RedeemUploadManager::OnStart() {
    instance = this;
    SendButton->interactable = false;
    StatusText->text = "Initializing";
    NoteText->text = "input 9-digit user id";
    MainContent->SetActive(false);
    LoginName->text = Preferences::GetText(LAST_SENDER_KEY);
    if (OperatorSignIn::HasAccount()) LoginPopUp->Resume();
    else if (!LoginName->text.empty() && LoginPopUp->HasCredentials()) Login();
}

void RedeemUploadManager::Login() {
    const std::vector<std::string>& userNames = OperatorSettings::current.userNames;
    if (!Form::IsKey(LoginName->text) || (!userNames.empty() && std::ranges::count(userNames, LoginName->text) == 0)) {
        LoginPopUp->refusal->text = "That is no sender's name";
        return LoginFailed();
    }
    currUser = LoginName->text;
    Preferences::SetText(LAST_SENDER_KEY, currUser);
    LoginName->interactable = false;
    LoginPopUp->SignIn();
}

void RedeemUploadManager::LoginFailed() {
    LoginName->text.clear();
    LoginName->interactable = true;
    Flash(LoginPopUpOutBox, FLASH_RED);
}

void RedeemUploadManager::Ready() {
    MainContent->SetActive(true);
    StatusText->text = "Ready to upload";
    EnableControls(true);
}

void RedeemUploadManager::OnUpdate() {
    if (!Input::KeyDown("Return")) return;
    if (LoginPopUp->IsActive() && LoginPopUp->LoginButton->interactable) Login();
    else if (SendButton->IsActive() && SendButton->interactable && !SendAllConfirmView->ActiveSelf()) SendButtonOnClick();
}

// --- Sending ---

void RedeemUploadManager::EnableControls(bool enable) {
    for (const Ref<TextField>& input : {UserIdInput, GemInput, StaminaInput, RubyInput, AmethystInput, StoneInput})
        input->interactable = enable;
    OnUserIDInputChange();
}

void RedeemUploadManager::OnUserIDInputChange() {
    SendButton->interactable = UserIdInput->interactable && GiftTarget::LooksWhole(UserIdInput->text);
}

void RedeemUploadManager::SendButtonOnClick() {
    const bool wasAsked = SendAllConfirmView->ActiveSelf();
    CancelSending();
    const std::string mistake = Form::MistakeOf([&] { wasAsked ? Send() : Ask(); });
    if (!mistake.empty()) FailToUpload(mistake);
}

void RedeemUploadManager::Ask() {
    const auto amount = [](const Ref<TextField>& input, const char* what) {
        return input->text.empty() ? 0 : Form::Whole(input->text, what, 0);
    };
    GiftForm& form = RedeemCodeUploadManager::instance->form;
    target = GiftTarget::Read(UserIdInput->text);
    form.RedeemCodeGem = amount(GemInput, "Gems");
    form.RedeemCodeStamina = amount(StaminaInput, "Stamina");
    form.RedeemCodeRuby = amount(RubyInput, "Rubies");
    form.RedeemCodeAmethyst = amount(AmethystInput, "Amethysts");
    form.RedeemCodeStone = amount(StoneInput, "Stones");
    const auto parcel = RedeemCodeUploadManager::instance->SetUpRedeemCodeContent(target);
    const RedeemCodeData& gift = parcel->gift;
    TitlePreview->text = "Title: " + Translations::Get(NameOf(form.RedeemReason));
    MsgPreview->text = "Msg: " + RedeemCodeData{.MsgKey = form.MsgKey()}.Message();
    if (!gift.MsgMail.empty()) MsgPreview->text += "\nLetter: " + gift.MsgMail;
    ContentsText->text = "Contents: " + GiftForm::Contents(gift);
    ConfirmText->text = Question(parcel->receivers.size());
    SendAllConfirmView->SetActive(true);
}

void RedeemUploadManager::CancelSending() { SendAllConfirmView->SetActive(false); }

std::string RedeemUploadManager::Question(std::size_t receivers) const {
    switch (target.kind) {
        case GiftTarget::Kind::All: return "YOU ARE GOING TO SEND TO ALL PLAYERS";
        case GiftTarget::Kind::ToAllTester: return Format("Send to all {0} Testers?", receivers);
        case GiftTarget::Kind::ToSomePlayers: return Format("Send to list of {0} Players?", receivers);
        case GiftTarget::Kind::ToAllTesterAccounts: return Format("Send to all {0} Tester accounts?", receivers);
        case GiftTarget::Kind::ToAllTesterRewardAccounts: return Format("Send to all {0} Testers' own accounts?", receivers);
        case GiftTarget::Kind::ToRankPlayers: return Format("Send to all {0} Players?", receivers);
        default: return "Send to " + target.playerID + "?";
    }
}

void RedeemUploadManager::Send() {
    StatusText->text = "Uploading to user";
    EnableControls(false);
    RedeemCodeUploadManager::instance->Upload();
}

void RedeemUploadManager::UploadFinishCallback() {
    if (!currUser.empty()) WriteLog();
    if (target.kind == GiftTarget::Kind::ToAllTester) StatusText->text = "Uploaded to all testers";
    else if (target.kind == GiftTarget::Kind::All) StatusText->text = "Uploaded to all players";
    else StatusText->text = Format("Uploaded: {0}", target.playerID);
    UserIdInput->text.clear();
    EnableControls(true);
    Flash(StatusText, FLASH_YELLOW);
}

void RedeemUploadManager::WriteLog() {
    const auto report = [this](const services::Answer& answer) {
        if (!answer) ShowFailure("The gift was sent, but not logged: " + Form::Reason(answer));
    };
    services::Get().database->Write(Format("UploadRedeemCodeRecord/{0}/{1}", currUser, target.playerID),
                                    Value::Members{{"stamina", StaminaInput->text},
                                                   {"gem", GemInput->text},
                                                   {"ruby", RubyInput->text},
                                                   {"amethyst", AmethystInput->text},
                                                   {"stone", StoneInput->text},
                                                   {"date", DateTime::UtcNow().Format("yyyy-MM-dd")}},
                                    {this, report});
}

void RedeemUploadManager::FailToUpload(const std::string& reason) {
    ShowFailure(reason);
    EnableControls(true);
}

void RedeemUploadManager::ShowFailure(const std::string& reason) {
    StatusText->text = reason;
    Flash(StatusText, FLASH_RED);
}

void RedeemUploadManager::Flash(const Ref<Widget>& element, const glm::vec4& colour) {
    StopRoutine(flashing);
    flashing = StartRoutine(Flashing(element, colour));
}

Routine RedeemUploadManager::Flashing(Ref<Widget> element, glm::vec4 colour) {
    for (int step = 0; step < 6; ++step) {
        element->color = step % 2 == 0 ? colour : FLASH_GREEN;
        co_await Seconds(0.2f);
    }
}

void RedeemUploadManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(LoginPopUp, MainContent, LoginPopUpOutBox, LoginName, StatusText, SendButton, UserIdInput, GemInput, StaminaInput, RubyInput,
           AmethystInput, StoneInput, NoteText, SendAllConfirmView, TitlePreview, MsgPreview, ContentsText, ConfirmText);
    CALLS(Login, LoginFailed, Ready, SendButtonOnClick, CancelSending, OnUserIDInputChange);
}

}  // namespace game
