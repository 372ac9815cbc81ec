#include "game/title/settings/SettingMenuViewController.h"

#include <cctype>

#include "engine/text/DateTime.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/screens/AccountManagementViewController.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/device/SettingMenuManager.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/PopUpViewBase.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/shell/screens/SubBox.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/settings/WebAddresses.h"
#include "services/Device.h"

namespace game {

REGISTER(SettingMenuViewController);

static bool IsAccountLinked() { return !FirebaseLoginManager::providerIds.empty(); }

void SettingMenuViewController::OnCreate() { instance = this; }

void SettingMenuViewController::Init() {
    PopUpViewBase::Init();
    SetUpView();
}

void SettingMenuViewController::SetUpView() {
    ShowOnly(SettingSoundButtons, SettingMenuManager::isSoundOn);
    ShowOnly(SettingMusicButtons, SettingMenuManager::isMusicOn);
    ShowOnly(SettingHapticButtons, SettingMenuManager::isHapticOn);
    ShowOnly(SettingQualityButtons, SettingMenuManager::isHighQuality);
    ShowOnly(SettingFPSButtons, SettingMenuManager::isHighFPS);
    ShowOnly(SettingNotificationButtons, SettingMenuManager::isNotificationOn);
    if (UserIDText) {
        UserIDText->text = "ID: " + Save().readable_id;
        UpdateLinkAccountButton();
    }
    if (SettingVersionNumText) SettingVersionNumText->text = Format("v.{0}.a", services::Device::version);
    ShowContacts();
}

void SettingMenuViewController::ShowContacts() {
    const WebAddresses& addresses = WebAddresses::Get();
    if (ReportButton) ReportButton->SetActive(!WebAddresses::ForLanguage(addresses.reportForms).address.empty());
    if (MailButton) MailButton->SetActive(!addresses.supportMail.empty());
    if (ChatButton) ChatButton->SetActive(!addresses.chatServer.empty());
}

void SettingMenuViewController::SettingButtonOnPress(int index) { SettingMenuManager::Instance()->ButtonOnPress(index); }

// --- Language ---

void SettingMenuViewController::LanguageButtonOnClick() {
    constexpr glm::vec4 CHOSEN{0.823f, 0.475f, 1, 1}, OTHER{0.549f, 0.549f, 0.549f, 1};
    if (LanguageCellContainer->ChildCount() == 0)
        for (const std::string& language : Translations::Languages()) AddLanguageCell(language);
    for (const Ref<Object>& cell : LanguageCellContainer->Children())
        cell->GetComponent<Image>()->color = cell->name == Translations::Language() ? CHOSEN : OTHER;
    LanguageSelectView->Show();
}

void SettingMenuViewController::AddLanguageCell(const std::string& language) {
    const Ref<Button> cell = Instantiate(languageCell, LanguageCellContainer);
    cell->object->name = language;
    cell->SetText(Translations::Get("Language_Name", language));
    cell->click.Add(this, [this, language] { ChangeLanguage(language); });
}

void SettingMenuViewController::ChangeLanguage(const std::string& lang) {
    SettingMenuManager::Instance()->ChangeLanguage(lang);
    ShowContacts();
    CloseLanguageSelectView();
}

void SettingMenuViewController::CloseLanguageSelectView() { LanguageSelectView->Close(); }

// --- The account ---

void SettingMenuViewController::UpdateLinkAccountButton() {
    ShowOnly(LinkAccountStatusObjs, !IsAccountLinked() ? 0 : FirebaseLoginManager::instance->IsSaveBehind() ? 2 : 1);
    if (LogOutButtonText) LogOutButtonText->SetTerm(IsAccountLinked() ? "LogOut" : "BackToLoginView");
    FirebaseLoginManager::instance->ClearLoginPopUp();
}

// Both pop-ups take the back key themselves.
void SettingMenuViewController::LinkButtonHandle() {
    if (IsAccountLinked()) OpenPopUp<AccountManagementViewController>("AccountManagementPopUp", this);
    else FirebaseLoginManager::instance->ShowLinkAccountUI();
}

// Without a link, the progress is lost.
void SettingMenuViewController::LogOutButtonOnClick() {
    if (IsAccountLinked()) {
        return FirebaseLoginManager::instance->LogOutOnceSaved(
            [assets = ReferenceAssets::instance, hold = ReferenceAssets::instance->HoldUI(this)] {
                if (assets) assets->DisplayFailureMessage("Msg_NoNetwork", /*isSuccess=*/false);
            });
    }
    OpenPopUp<PopUpViewBase>("LogOutWarningMsgPopUp", this, [this](PopUpViewBase& warning) {
        LogOutWarningMsgPopUp = &warning;
        warning.Init();
        warning.object->FindDeep("ConfirmLogOutButton")->GetComponent<Button>()->click.Add(this, [this] { LogOut(); });
    });
}

void SettingMenuViewController::LogOut() {
    CloseLogOutWarningMsgPopUp();
    FirebaseLoginManager::instance->LogOut();
}

void SettingMenuViewController::CloseLogOutWarningMsgPopUp() {
    if (LogOutWarningMsgPopUp) LogOutWarningMsgPopUp->ClosePopUp();
}

// --- Reaching the makers ---

std::string SettingMenuViewController::GetRefKey() {
    return Format("{0}_{1}", FirebaseLoginManager::userID.substr(0, 9), DateTime::UtcNow().Format("MM/dd/yyyy"));
}

std::string SettingMenuViewController::GetDataVer() {
    constexpr std::array SOURCES{"", "L", "S", "LF", "SF"};  // by FirebaseLoginManager::dataFrom
    const int from = FirebaseLoginManager::instance->dataFrom;
    return ToText(Save().versionIndex) + "-" + (from >= 0 && from < std::ssize(SOURCES) ? SOURCES[from] : "");
}

std::string SettingMenuViewController::EscURL(std::string_view text) {
    constexpr std::string_view DIGITS = "0123456789ABCDEF", PLAIN_MARKS = "-._";
    std::string escaped;
    for (const char character : text) {
        const auto byte = static_cast<unsigned char>(character);
        if ((byte < 0x80 && std::isalnum(byte)) || PLAIN_MARKS.find(character) != std::string_view::npos) escaped += character;
        else escaped += {'%', DIGITS[byte / 16], DIGITS[byte % 16]};
    }
    return escaped;
}

void SettingMenuViewController::BugReportLink() {
    const WebAddresses::Form form = WebAddresses::ForLanguage(WebAddresses::Get().reportForms);
    const std::array answers{GetRefKey(), Save().readable_id, services::Device::version, GetDataVer()};
    std::string address = form.address;
    for (std::size_t i = 0; i < answers.size(); ++i) {
        address += address.find('?') == std::string::npos ? '?' : '&';
        address += EscURL(form.fields[i]) + "=" + EscURL(answers[i]);
    }
    const std::string log = Format("ReportButton/{0}/v{1}a/{2}", FirebaseLoginManager::userID,
                                   ReplaceAll(services::Device::version, ".", "_"), FirebaseUtility::GetDateTimeString());
    DebugLogDisplayer::instance->UpdateLog(log, /*hide=*/true, /*completePath=*/true);
    WebAddresses::OpenPage(address);
}

void SettingMenuViewController::EmailUSStatic() {
    constexpr const char* SUBJECT = "Quillmere!: Feedback, Suggestion & Bugs";
    constexpr const char* BODY =
        "Enter your message here\n\n\n\n_________________\n\nPlease Do Not Modify This\n\nBuild    : {0}\n\nModel    : {1}\n\n"
        "OS       : {2}\n\nUserID   : {3}\n\nDataVer  : {4}\n\nRefKey   : {5}\n\n_________________";
    using services::Device;
    const std::string body =
        Format(BODY, Device::version, Device::model, Device::operatingSystem, Save().readable_id, GetDataVer(), GetRefKey());
    WebAddresses::OpenPage("mailto:" + WebAddresses::Get().supportMail + "?subject=" + EscURL(SUBJECT) + "&body=" + EscURL(body));
    DebugLogDisplayer::instance->UpdateLog("SendEmail/", /*hide=*/true, /*completePath=*/false);
}

void SettingMenuViewController::DiscordLink() { TitleViewMenuManager::instance->DiscordLink(); }

void SettingMenuViewController::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(SettingSoundButtons, SettingMusicButtons, SettingHapticButtons, SettingQualityButtons, SettingFPSButtons,
           SettingNotificationButtons, LinkAccountStatusObjs, LanguageSelectView, LanguageCellContainer, languageCell,
           SettingVersionNumText, UserIDText, LogOutButtonText, ReportButton, MailButton, ChatButton);
    CALLS(SettingButtonOnPress, LanguageButtonOnClick, ChangeLanguage, CloseLanguageSelectView, LinkButtonHandle, LogOutButtonOnClick,
          BugReportLink, EmailUS, DiscordLink);
}

}  // namespace game
