// What the shell does with the device: its settings, notifications and the log.
#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/Screen.h"
#include "engine/sound/Haptics.h"
#include "engine/sound/Mixer.h"
#include "engine/text/Translations.h"
#include "engine/views/input/Input.h"
#include "engine/views/widgets/Button.h"
#include "game/Managers.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/device/NotificationManager.h"
#include "game/shell/device/SettingMenuManager.h"
#include "services/Ask.h"

using namespace game;

namespace {

TEST(DeviceSettings, AreAppliedAndKept) {
    Managers managers;
    Instantiate(Content::GetTemplate("AudioManager"));
    NewPlayerPrefs::SetInt("isSoundOn", 2);  // only 1 is on
    SettingMenuManager::Init(false);
    EXPECT_FALSE(SettingMenuManager::isSoundOn);
    EXPECT_TRUE(SettingMenuManager::isMusicOn);
    EXPECT_FALSE(Haptics::enabled);
    EXPECT_EQ(Mixer::Get("volSFX"), -80);
    EXPECT_EQ(Mixer::Get("volMusic"), 1);
    EXPECT_EQ(Quality::level, Quality::HIGH);
    EXPECT_EQ(Screen::frameRate, 60);

    const Ref<SettingMenuManager> settings = SettingMenuManager::Instance();
    for (int index = 0; index <= 7; ++index) settings->ButtonOnPress(index);
    EXPECT_EQ(Mixer::Get("volSFX"), -6);
    EXPECT_EQ(Mixer::Get("volMusic"), -80);
    EXPECT_TRUE(Haptics::enabled);
    EXPECT_EQ(Quality::level, Quality::LOW);
    EXPECT_EQ(Screen::frameRate, 30);

    Mixer::Set("volSFX", 0);
    SettingMenuManager::Init(false);  // applied already
    EXPECT_EQ(Mixer::Get("volSFX"), 0);
    SettingMenuManager::Init(true);
    EXPECT_EQ(Mixer::Get("volSFX"), -6);
    EXPECT_FALSE(SettingMenuManager::isHighQuality);
}

TEST(DeviceSettings, ChangeToLanguagesThatThereAre) {
    Managers managers;
    const Ref<SettingMenuManager> settings = SettingMenuManager::Instance();
    settings->ChangeLanguage("Chinese");
    EXPECT_EQ(Translations::Get("Button_OK"), "确定");
    settings->ChangeLanguage("Klingon");
    EXPECT_EQ(Translations::Language(), "Chinese (Simplified)");
    EXPECT_EQ(NewPlayerPrefs::GetString("usingLanguage", ""), "Chinese");
}

// --- Notifications ---

class Notified : public testing::Test {
protected:
    Managers managers;
    using Kind = NotificationManager::NotificationType;
    using Status = services::Notifications::Status;
    Ref<NotificationManager> manager = NotificationManager::instance;

    void SetUp() override {
        DateTime::SetClock(DateTime(2026, 3, 1));
        PlayerSaveDataManager::data = std::make_shared<PlayerSaveData>();
        Free(DateTime(2026, 3, 1, 1));
        SettingMenuManager::isNotificationOn = true;
    }
    void Free(const DateTime& when) { PlayerSaveDataManager::data->iap_chestTimersMS = {0, when.Milliseconds(), 0, 0}; }
    int Id() { return NewPlayerPrefs::GetInt("FreeDrawMinionNotiID", -1); }
    static Status StatusOf(int id) { return services::Get().notifications->StatusOf(id); }
};

TEST_F(Notified, OneNotificationOfAKindMovesWithItsTime) {
    manager->SetNotification(Kind::FreeDrawMinion);
    const int id = Id();
    EXPECT_EQ(StatusOf(id), Status::Scheduled);
    Free(DateTime(2026, 3, 1, 2));
    manager->SetNotification(Kind::FreeDrawMinion);
    EXPECT_EQ(Id(), id);

    DateTime::SetClock(DateTime(2026, 3, 1, 3));
    Free(DateTime(2026, 3, 2));
    manager->SetNotification(Kind::FreeDrawMinion);  // the old one was shown meanwhile
    EXPECT_NE(Id(), id);
    Free(DateTime(2026, 3, 1));
    manager->SetNotification(Kind::FreeDrawMinion);  // nothing is due
    EXPECT_FALSE(NewPlayerPrefs::HasKey("FreeDrawMinionNotiID"));
}

TEST_F(Notified, FollowTheirSwitch) {
    const Ref<SettingMenuManager> settings = SettingMenuManager::Instance();
    const auto isPlanned = [](const char* key) { return NewPlayerPrefs::HasKey(key); };
    SettingMenuManager::Init(/*force=*/true);
    EXPECT_TRUE(isPlanned("AskForLoginNotiID") && isPlanned("FreeDrawMinionNotiID"));
    settings->ButtonOnPress(4);
    manager->SetNotification(Kind::FreeDrawMinion);
    EXPECT_FALSE(isPlanned("AskForLoginNotiID") || isPlanned("FreeDrawMinionNotiID"));
    settings->ButtonOnPress(4);
    EXPECT_TRUE(isPlanned("AskForLoginNotiID") && isPlanned("FreeDrawMinionNotiID"));
}

TEST_F(Notified, FollowANewGameAndItsLanguage) {
    SettingMenuManager::Init(/*force=*/true);
    manager->ClearAllNotification();  // as a log-out does
    SettingMenuManager::Instance()->InitView();
    SettingMenuManager::Instance()->ChangeLanguage("Chinese");
    World::Frame();
    const std::string planned = Files::Read(Files::DataFolder() + "/notifications.json");
    EXPECT_NE(planned.find("免费随从抽取已就绪"), planned.npos) << planned;
    EXPECT_EQ(planned.find("A free draw"), planned.npos) << planned;
}

TEST_F(Notified, StayAsTheyAreBeforeASaveTellsTheirTimes) {
    SettingMenuManager::Init(/*force=*/true);
    PlayerSaveDataManager::data = nullptr;
    SettingMenuManager::Init(/*force=*/true);
    EXPECT_TRUE(NewPlayerPrefs::HasKey("FreeDrawMinionNotiID"));
}

// --- The log ---

class RemoteLog : public testing::Test {
protected:
    Managers managers;
    Ref<DebugLogDisplayer> log = DebugLogDisplayer::instance;

    static std::string Stored(const std::string& path) {
        World::Run(0.5);
        return OperatorRead(path).Json();
    }
    static void Tap(const glm::vec2& place) {
        Input::TellPointerDown(0, place);
        World::Frame();
        Input::TellPointerUp(0, place);
        World::Frame();
    }
};

TEST_F(RemoteLog, KeepsWhatMatters) {
    Log::Warning("no valid NavMesh here");
    Log::Error("a fault");
    EXPECT_EQ(log->myLog, "::: [Error-0] : a fault");
    for (int i = 0; i < 100; ++i) Log::Info(std::string(10000, 'x'));
    EXPECT_LE(log->myLog.size(), 2 * DebugLogDisplayer::MAX_LENGTH + 10000);
}

TEST_F(RemoteLog, UploadsAtFiveTapsInTheCorner) {
    Log::Error("a fault");
    const float top = Screen::Height();
    for (int i = 0; i < 4; ++i) Tap({50, top - 50});
    Tap({101, top - 50});  // beside it
    World::Run(5.5);
    Tap({50, top - 50});  // too late: counts as the first
    EXPECT_EQ(Stored("DebugLog/NoLogin"), "null");
    for (int i = 0; i < 4; ++i) Tap({50, top - 50});
    EXPECT_NE(Stored("DebugLog/NoLogin").find("a fault"), std::string::npos);
}

TEST_F(RemoteLog, StaysWhenTheTapsMeanAButton) {
    Log::Error("a fault");
    const Ref<Button> button = log->object->AddComponent<Button>();
    for (int i = 0; i < 6; ++i) {
        Tap({50, Screen::Height() - 50});
        Button::anyClick.Invoke(button);
    }
    EXPECT_EQ(Stored("DebugLog/NoLogin"), "null");
}

}  // namespace
