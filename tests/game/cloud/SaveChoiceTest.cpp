#include "game/Managers.h"
#include "game/cloud/Account.h"

using namespace game;
using services::Conditions;
using services::Device;

namespace {

// A remembered player whose copies differ: 100 gems here, 200 online.
struct Remembered {
    std::string user;

    Remembered(int localVersion, int onlineVersion, const char* device) {
        user = SignInAnonymously();
        PlayerSaveData save;
        save.readable_id = "123456789";
        save.iap_gem = 100;
        save.versionIndex = localVersion;
        NewPlayerPrefs::SetString("data", ToJson(save));
        NewPlayerPrefs::SetBool("didUpdateOct22", true);
        NewPlayerPrefs::SetString("RestartData", "{}");
        save.iap_gem = 200;
        save.versionIndex = onlineVersion;
        if (onlineVersion >= 0) Write("User/" + user, Value::Parse(ToJson(save)));
        if (device) Write("DeviceID/" + user, device);
    }
};

TEST(SaveChoice, KeepsTheNewerCopyOfTheOwnDevice) {
    Device::SetId("here");
    struct Case {
        const char* device;
        int local, online;
        const char* failing;  // request that fails
        int gems, dataFrom;
        bool hasRunInProgress;
        bool isMirrored;
    };
    for (const Case& each : {
             Case{"here", 57, 57, nullptr, 100, 3, true, true},
             Case{"here", 57, 58, nullptr, 200, 4, true, true},
             Case{"elsewhere", 90, 58, nullptr, 200, 4, false, true},
             Case{nullptr, 5, -1, nullptr, 100, 3, true, true},
             Case{"here", 57, 57, "Read DeviceID", 200, 4, false, true},
             Case{"here", 57, 58, "/versionIndex", 200, 4, true, true},
             // The local copy goes on, but must not reach the newer one.
             Case{"here", 57, 58, "Read User/", 100, 2, true, false},
             Case{"elsewhere", 90, 58, "Read User/", 100, 2, true, false},
         }) {
        SCOPED_TRACE(std::string(each.device ? each.device : "no device") + " " + std::to_string(each.local) + " " +
                     (each.failing ? each.failing : ""));
        Remembered player(each.local, each.online, each.device);
        int settled = 0;
        Managers managers;
        const Ref<FirebaseLoginManager> login = FirebaseLoginManager::instance;
        login->Init([&] { ++settled; });
        // The whole node is read after the version.
        if (each.failing && std::string(each.failing) == "Read User/") {
            World::RunUntil([&] { return login->dataFrom == 2; }, 1);
            Conditions::FailNext(services::Answer::Failed(13, "lost"), each.failing);
        } else if (each.failing) {
            Conditions::FailNext(services::Answer::Failed(13, "lost"), each.failing);
        }
        World::Run(1);
        EXPECT_EQ(settled, 1);
        EXPECT_EQ(Save().iap_gem, each.gems);
        EXPECT_EQ(login->dataFrom, each.dataFrom);
        EXPECT_EQ(NewPlayerPrefs::HasKey("RestartData"), each.hasRunInProgress);
        EXPECT_EQ(!FirebaseLoginManager::myUserDB.empty(), each.isMirrored);
        login->SetUpDeviceSync();
        FirebaseLoginManager::SaveData("/iap_coin", 1);
        World::Run(1);
        EXPECT_EQ(Online("iap_gem"), std::to_string(each.isMirrored ? each.gems : 200));
        EXPECT_EQ(Online("iap_coin"), each.isMirrored ? "1" : "0");
        Destroy(login->object);
        World::Frame();
        NewPlayerPrefs::DeleteAll();
    }
}

TEST(SaveChoice, AFreshDeviceTakesTheOnlineCopy) {
    Remembered player(1, 58, "elsewhere");
    NewPlayerPrefs::DeleteAll();
    StartedGame game;
    EXPECT_EQ(game.settled, 1);
    EXPECT_EQ(Save().iap_gem, 200);
    EXPECT_EQ(game.login->dataFrom, 4);
}

TEST(SaveChoice, AMovedAccountLeavesNothingBehind) {
    Remembered player(57, 57, "NewID: somebody");
    StartedGame game;
    EXPECT_EQ(game.settled, 0);
    EXPECT_FALSE(services::Get().accounts->Current());
    EXPECT_FALSE(NewPlayerPrefs::HasKey("data"));
    EXPECT_EQ(Save().iap_gem, 0);  // a new account must not get the moved one's save
}

TEST(SaveChoice, AnotherDeviceLogsThisOneOut) {
    Device::SetId("here");
    StartedGame game;
    game.StartNewPlayer();
    const std::string user = FirebaseLoginManager::userID;
    NewPlayerPrefs::SetString("usingLanguage", "Japanese");
    NewPlayerPrefs::SetInt("isSoundOn", 0);
    NewPlayerPrefs::SetInt("SomethingElse", 1);
    FirebaseLoginManager::SaveData("/iap_gem", Save().iap_gem = 5);
    Write("DeviceID/" + user, "elsewhere");
    World::Run(2);
    EXPECT_FALSE(services::Get().accounts->Current());
    EXPECT_EQ(FirebaseLoginManager::userID, "");
    EXPECT_TRUE(FirebaseLoginManager::noLoadData);
    EXPECT_EQ(NewPlayerPrefs::GetString("usingLanguage"), "Japanese");
    EXPECT_EQ(NewPlayerPrefs::GetInt("isSoundOn", 1), 0);
    EXPECT_FALSE(NewPlayerPrefs::HasKey("SomethingElse"));
    EXPECT_FALSE(NewPlayerPrefs::HasKey("DeviceFPS"));
}

TEST(SaveChoice, AnUnreadableLocalSaveIsKeptAside) {
    ExpectLog("the local save: ");
    NewPlayerPrefs::SetString("data", "{\"iap_gem\":");
    NewPlayerPrefs::SetBool("didUpdateOct22", true);
    StartedGame game;
    EXPECT_TRUE(FirebaseLoginManager::noLoadData);
    EXPECT_EQ(NewPlayerPrefs::GetString("unreadableData"), "{\"iap_gem\":");
}

}  // namespace
