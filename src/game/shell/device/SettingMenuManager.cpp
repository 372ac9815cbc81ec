#include "game/shell/device/SettingMenuManager.h"

#include "engine/drawing/Quality.h"
#include "engine/drawing/Screen.h"
#include "engine/sound/Haptics.h"
#include "engine/text/Translations.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/device/NotificationManager.h"
#include "game/title/backdrop/LandmarkViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/settings/SettingMenuViewController.h"

namespace game {

REGISTER(SettingMenuManager);

Ref<SettingMenuManager> SettingMenuManager::Instance() {
    if (!_instance) _instance = FindAny<SettingMenuManager>(/*inactiveToo=*/true);
    if (!_instance) _instance = Object::Create("SettingMenuManager")->AddComponent<SettingMenuManager>();
    return _instance;
}

void SettingMenuManager::OnCreate() {
    if (_instance) {
        Destroy(object);
        return;
    }
    _instance = this;
    KeepAcrossScenes(object);
}

// Of each pair in the settings panel, the first object is shown for off and the second for on.
static void ShowSwitch(std::vector<Ref<Object>> SettingMenuViewController::* pair, bool isOn) {
    if (!SettingMenuViewController::instance) return;
    const std::vector<Ref<Object>>& objects = (*SettingMenuViewController::instance).*pair;
    for (std::size_t i = 0; i < objects.size(); ++i)
        if (objects[i]) objects[i]->SetActive((i == 1) == isOn);
}

static void SetMixer(bool isOn, void (AudioManager::*on)(), void (AudioManager::*off)()) {
    if (AudioManager::instance) ((*AudioManager::instance).*(isOn ? on : off))();
}

static void SetUpNotifications() { NotificationManager::instance->NotificationInit(&SettingMenuManager::SetNotificationSwitch); }

void SettingMenuManager::Init(bool force) {
    if (isInited && !force) return;
    const std::string language = NewPlayerPrefs::GetString("usingLanguage", "");
    if (!language.empty()) Translations::SetLanguage(language);
    isSoundOn = NewPlayerPrefs::GetInt("isSoundOn", 1) == 1;
    isMusicOn = NewPlayerPrefs::GetInt("isMusicOn", 1) == 1;
    if (!NewPlayerPrefs::HasKey("isHapticOn")) NewPlayerPrefs::SetInt("isHapticOn", 0);
    isHapticOn = NewPlayerPrefs::GetInt("isHapticOn", 0) == 1;
    isNotificationOn = NewPlayerPrefs::GetBool("isNotificationOn", true);
    Haptics::enabled = isHapticOn;
    SetQuality(NewPlayerPrefs::GetInt("DeviceQuality", 1) == 1);
    SetFPS(NewPlayerPrefs::GetInt("DeviceFPS", 1) == 1);
    SetMixer(isSoundOn, &AudioManager::SetSFXOn, &AudioManager::SetSFXOff);
    SetMixer(isMusicOn, &AudioManager::SetMusicOn, &AudioManager::SetMusicOff);
    if (isNotificationOn) SetUpNotifications();
    isInited = true;
}

// Another game may have begun since, and the week after which the player is missed counts from now.
void SettingMenuManager::InitView() {
    Init(/*force=*/false);
    NotificationManager::instance->ResetAllNotifications();
}

void SettingMenuManager::ButtonOnPress(int index) {
    switch (index) {
        case 0: ChangeMusicSwitch(); break;
        case 1: ChangeSoundSwitch(); break;
        case 2: ChangeHapticSwitch(); break;
        case 3: ChangeQualitySwitch(); break;
        case 4: ChangeNotificationSwitch(); break;
        case 5: ChangeFPSSwitch(); break;
        default: break;
    }
    NewPlayerPrefs::Flush();
}

void SettingMenuManager::ChangeSoundSwitch() {
    isSoundOn = !isSoundOn;
    NewPlayerPrefs::SetInt("isSoundOn", isSoundOn);
    ShowSwitch(&SettingMenuViewController::SettingSoundButtons, isSoundOn);
    SetMixer(isSoundOn, &AudioManager::SetSFXOn, &AudioManager::SetSFXOff);
}

void SettingMenuManager::ChangeMusicSwitch() {
    isMusicOn = !isMusicOn;
    NewPlayerPrefs::SetInt("isMusicOn", isMusicOn);
    ShowSwitch(&SettingMenuViewController::SettingMusicButtons, isMusicOn);
    SetMixer(isMusicOn, &AudioManager::SetMusicOn, &AudioManager::SetMusicOff);
    if (isMusicOn && AudioManager::instance) AudioManager::instance->ContinueMusic();  // an advert may have paused it
}

void SettingMenuManager::ChangeHapticSwitch() {
    isHapticOn = !isHapticOn;
    Haptics::enabled = isHapticOn;
    NewPlayerPrefs::SetInt("isHapticOn", isHapticOn);
    ShowSwitch(&SettingMenuViewController::SettingHapticButtons, isHapticOn);
}

void SettingMenuManager::SetQuality(bool isHigh) {
    isHighQuality = isHigh;
    NewPlayerPrefs::SetInt("DeviceQuality", isHigh);
    Quality::level = isHigh ? Quality::HIGH : Quality::LOW;
    ShowSwitch(&SettingMenuViewController::SettingQualityButtons, isHigh);
    if (TitleViewMenuManager::instance && TitleViewMenuManager::instance->landmarkViewController)
        TitleViewMenuManager::instance->landmarkViewController->Init();
}

void SettingMenuManager::SetFPS(bool isHigh) {
    isHighFPS = isHigh;
    NewPlayerPrefs::SetInt("DeviceFPS", isHigh);
    ShowSwitch(&SettingMenuViewController::SettingFPSButtons, isHigh);
    Screen::frameRate = isHigh ? 60 : 30;
}

void SettingMenuManager::ChangeNotificationSwitch() {
    if (isNotificationOn) SetNotificationSwitch(false);
    else SetUpNotifications();
}

void SettingMenuManager::SetNotificationSwitch(bool enable) {
    isNotificationOn = enable;
    NewPlayerPrefs::SetBool("isNotificationOn", enable);
    if (!enable) NotificationManager::instance->ClearAllNotification();
    if (TitleViewMenuManager::instance) ShowSwitch(&SettingMenuViewController::SettingNotificationButtons, enable);
}

void SettingMenuManager::ChangeLanguage(const std::string& LanguageName) {
    if (!Translations::SetLanguage(LanguageName)) return;
    NewPlayerPrefs::SetString("usingLanguage", LanguageName);
    NotificationManager::instance->ResetAllNotifications();
    if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->UpdateUILanguage();
    NewPlayerPrefs::Flush();
}

void SettingMenuManager::Describe(Fields& f) {
    Component::Describe(f);
    CALLS(ButtonOnPress, ChangeLanguage);
}

}  // namespace game
