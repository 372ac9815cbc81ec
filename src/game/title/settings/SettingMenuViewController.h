#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class SubBox;

// The settings, while they are open. Every widget is optional: a run's pause menu has only some of the switches.
class SettingMenuViewController : public PopUpViewBase {
public:
    static inline Ref<SettingMenuViewController> instance;

    // Of each pair the first is shown for off, the second for on.
    std::vector<Ref<Object>> SettingSoundButtons;
    std::vector<Ref<Object>> SettingMusicButtons;
    std::vector<Ref<Object>> SettingHapticButtons;
    std::vector<Ref<Object>> SettingQualityButtons;
    std::vector<Ref<Object>> SettingFPSButtons;
    std::vector<Ref<Object>> SettingNotificationButtons;
    std::vector<Ref<Object>> LinkAccountStatusObjs;  // not linked, linked, linked but not up to date

    Ref<SubBox> LanguageSelectView;
    Ref<Object> LanguageCellContainer;
    Ref<Button> languageCell;  // template
    Ref<Text> SettingVersionNumText;
    Ref<Text> UserIDText;
    Ref<Text> LogOutButtonText;
    Ref<Object> ReportButton;  // this and the next two are hidden without their address
    Ref<Object> MailButton;
    Ref<Object> ChatButton;

    static std::string GetRefKey();   // by which a report is matched with its log
    static std::string GetDataVer();  // the save's version, and where it came from
    static std::string EscURL(std::string_view text);
    static void EmailUSStatic();

    void Init() override;
    void SetUpView();
    void UpdateLinkAccountButton();

    // --- Controls ---
    void SettingButtonOnPress(int index);  // as SettingMenuManager::ButtonOnPress
    void LanguageButtonOnClick();
    void ChangeLanguage(const std::string& lang);
    void CloseLanguageSelectView();
    void LinkButtonHandle();
    void LogOutButtonOnClick();
    void LogOut();
    void CloseLogOutWarningMsgPopUp();
    void BugReportLink();
    void EmailUS() { EmailUSStatic(); }
    void DiscordLink();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    void ShowContacts();
    void AddLanguageCell(const std::string& language);

    Ref<PopUpViewBase> LogOutWarningMsgPopUp;  // while it is open
};

}  // namespace game
