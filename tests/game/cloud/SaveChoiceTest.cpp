#include "engine/core/Trouble.h"
#include "game/Managers.h"
#include "game/Play.h"
#include "game/cloud/Account.h"
#include "game/cloud/account/SaveCopies.h"
#include "game/shell/screens/ReferenceAssets.h"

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
        save.t_tutorialPhase = 1;
        save.iap_gem = 100;
        save.versionIndex = localVersion;
        NewPlayerPrefs::SetString("data", ToJson(save));
        NewPlayerPrefs::SetBool("didUpdateOct22", true);
        NewPlayerPrefs::SetString("RestartData", "{}");
        save.iap_gem = 200;
        save.versionIndex = onlineVersion;
        if (device && device != std::string("here")) save.deviceVersions[device] = onlineVersion;  // it was played on there
        if (onlineVersion >= 0) Write("User/" + user, Value::Parse(ToJson(save)));
        if (device) Write("DeviceID/" + user, device);
    }
};

TEST(SaveChoice, AsksOnlyWhereEachCopyWasPlayedOnWithoutTheOther) {
    using enum GoesOn;
    struct Case {
        const char* what;
        Turns here, online;
        bool isNewest, isDamaged;
        GoesOn expected;
    };
    for (const Case& each : {
             Case{"nobody else has played", {{"phone:1", 57}}, {{"phone:1", 57}}, true, false, Here},
             Case{"nor here, but the other device has seen a new day", {{"phone:1", 57}}, {{"phone:1", 57}}, false, false, Online},
             Case{"played here without network, only glanced at there", {{"phone:1", 60}}, {{"phone:1", 57}}, false, false, Here},
             Case{"in a new start, too", {{"phone:1", 57}, {"phone:2", 60}}, {{"phone:1", 57}}, false, false, Here},
             Case{"killed in a purchase that is online", {{"phone:1", 57}}, {{"phone:1", 58}}, false, false, Online},
             Case{"the tablet has gone on", {{"phone:1", 57}}, {{"phone:1", 57}, {"tablet:1", 61}}, false, false, Online},
             Case{"from the batch whose answer was lost", {{"phone:1", 58}}, {{"phone:1", 58}, {"tablet:1", 61}}, true, false, Online},
             Case{"each has gone on", {{"phone:1", 60}}, {{"phone:1", 57}, {"tablet:1", 59}}, false, false, Ask},
             Case{"with as many steps", {{"phone:1", 59}}, {{"phone:1", 57}, {"tablet:1", 59}}, true, false, Ask},
             Case{"a copy of the phone has", {{"phone:1", 57}, {"phone:2", 64}}, {{"phone:1", 57}, {"phone:3", 60}}, true, false, Ask},
             Case{"a backup from before", {{"phone:1", 57}}, {{"phone:1", 58}, {"phone:2", 70}, {"tablet:1", 80}}, false, false, Online},
             Case{"a device of a similar name has", {{"phone:1", 57}}, {{"phone:1", 57}, {"phone2:1", 60}}, true, false, Online},
             Case{"and what it had here counts as online", {{"phone:1", 57}, {"phone2:1", 60}}, {{"phone:1", 57}}, true, false, Here},
             Case{"a damaged copy", {{"phone:1", 57}}, {{"phone:1", 57}}, true, true, Online},
             Case{"a damaged one that was played on", {{"phone:1", 58}}, {{"phone:1", 57}}, true, true, Ask},
             Case{"by an older game", {{"phone", 60}}, {{"phone", 57}, {"tablet", 59}}, false, false, Ask},
             Case{"which was updated since", {{"phone", 57}, {"phone:1", 60}}, {{"phone", 57}}, true, false, Here},
             Case{"on one of the two", {{"phone:1", 60}}, {{"phone:1", 60}, {"tablet", 61}}, false, false, Online},
             Case{"the oldest games noted nothing", {}, {}, true, false, Here},
             Case{"and the tablet had the account", {}, {}, false, false, Online},
         }) {
        EXPECT_EQ(WhichGoesOn({each.here, each.online, "phone", each.isNewest, each.isDamaged}), each.expected) << each.what;
    }
}

TEST(SaveChoice, AnOlderGameFindsWhatItsDeviceHasPlayed) {
    Turns turns;
    for (int version = 1; version <= 20; ++version) NoteTurn(turns, "phone", std::to_string(version), version);
    EXPECT_EQ(turns.Get("phone"), 20);
}

TEST(SaveChoice, KeepsTheNewerCopyOfTheOwnDevice) {
    struct Case {
        const char* device;
        int local, online;
        int gems, dataFrom;
        bool hasRunInProgress;
    };
    for (const Case& each : {
             Case{"here", 57, 57, 100, 3, true},
             Case{"here", 57, 58, 200, 4, true},
             Case{"elsewhere", 90, 58, 200, 4, false},
             Case{nullptr, 5, -1, 100, 3, true},
             Case{"here", INT32_MAX, INT32_MAX, 100, 3, true},
         }) {
        SCOPED_TRACE(std::string(each.device ? each.device : "no device") + " " + std::to_string(each.local));
        Device::SetId("here");
        Remembered player(each.local, each.online, each.device);
        StartedGame game;
        EXPECT_EQ(game.settled, 1);
        EXPECT_EQ(Save().iap_gem, each.gems);
        EXPECT_EQ(game.login->dataFrom, each.dataFrom);
        EXPECT_EQ(NewPlayerPrefs::HasKey("RestartData"), each.hasRunInProgress);
        game.login->SetUpDeviceSync();
        FirebaseLoginManager::SaveData("/iap_coin", 1);
        World::Run(1);
        EXPECT_EQ(Online("iap_gem"), std::to_string(each.gems));
        EXPECT_EQ(Online("iap_coin"), "1");
        EXPECT_GE(Save().versionIndex, each.online);
        NewPlayerPrefs::DeleteAll();
        World::Shutdown();
    }
}

TEST(SaveChoice, AFailedRequestDecidesNothing) {
    struct Case {
        const char* failing;
        const char* device;
        int local, gems;  // the version here (-1: there is no copy); what the second try goes on with
    };
    for (const Case& each : {
             Case{"Read DeviceID/", "here", 59, 100},
             Case{"/versionIndex", "here", 59, 100},
             Case{"Write DeviceID/", "here", 59, 100},
             Case{"Read User/", "elsewhere", 90, 200},
             Case{"Write DeviceID/", "elsewhere", 90, 200},
             Case{"Read User/", "here", -1, 200},
         }) {
        SCOPED_TRACE(std::string(each.failing) + " " + each.device + " " + std::to_string(each.local));
        Device::SetId("here");
        Remembered player(each.local, 58, each.device);
        NewPlayerPrefs::DeleteKey("RestartData");
        if (each.local < 0) NewPlayerPrefs::DeleteKey("data");
        Conditions::FailNext(services::Answer::Failed(13, "lost"), each.failing);
        Play("until NoNetworkPopUp 30; run 30");
        EXPECT_EQ(Online("iap_gem"), "200");
        EXPECT_EQ(Read("DeviceID/" + player.user).Text(), each.device);
        Play("press RetryButton; until TitleViewMenuManager 30");
        EXPECT_EQ(Save().iap_gem, each.gems);
        EXPECT_EQ(Online("iap_gem"), std::to_string(each.gems));
        NewPlayerPrefs::DeleteAll();
        World::Shutdown();
        script::CurrentSession() = {};
    }
}

void SetInLocalSave(const std::string& field, Value value) {
    Value save = Value::Parse(NewPlayerPrefs::GetString("data").value_or(""));
    save.Set(field, std::move(value));
    NewPlayerPrefs::SetString("data", save.ToJson());
}

void PlayOffline() { SetInLocalSave("deviceVersions", Value::Members{{"here", 59}}); }

void WaitForTheDungeonOfAStoredRun() {
    NewPlayerPrefs::SetInt("CurrGameMode", static_cast<int>(GameMode::DescendedLevel));
    Play("until LoadingObj 30");
    ASSERT_TRUE(World::RunUntil([] { return PlayerSaveDataManager::instance && PlayerSaveDataManager::instance->inited; }, 30));
}

void GoOnElsewhere(const std::string& user) {
    OperatorWrite("DeviceID/" + user, R"("elsewhere")");
    services::Server::Get().sql.Do("UPDATE binding SET session = 'of the tablet'");
    OperatorWrite("User/" + user + "/iap_gem", "250");
    OperatorWrite("User/" + user + "/versionIndex", "59");
    OperatorWrite("User/" + user + "/deviceVersions/elsewhere", "59");
}

// This one has changed something that never got online, so that its version is as high as the other's next one.
TEST(SaveChoice, AnotherDeviceThatGoesOnMeanwhileLosesNothing) {
    for (int moment = 0, requests = 0; moment <= requests; ++moment) {  // before which request of the start
        SCOPED_TRACE(moment);
        Device::SetId("here");
        Remembered player(59, 58, "here");
        requests = 0;
        Trouble::decide = [&](Trouble::Place place, std::string_view) {
            if (place == Trouble::Place::Request && requests++ == moment) GoOnElsewhere(player.user);
            return Trouble::Kind::None;
        };
        StartedGame game;
        Trouble::decide = {};
        EXPECT_EQ(OperatorRead("User/" + player.user + "/iap_gem").Json(), moment < requests ? "250" : "100");
        NewPlayerPrefs::DeleteAll();
        World::Shutdown();
    }
}

TEST(SaveChoice, NorIsWhatThisOneHasDroppedUnasked) {
    Device::SetId("here");
    Remembered player(59, 58, "here");
    PlayOffline();
    Trouble::decide = [&, hasGoneOn = false](Trouble::Place, std::string_view what) mutable {
        if (what.starts_with("Write DeviceID/") && !std::exchange(hasGoneOn, true)) GoOnElsewhere(player.user);
        return Trouble::Kind::None;
    };
    Play("until HereButton 30");
}

TEST(SaveChoice, TheChosenCopyGoesOnThoughTheOtherDeviceStillWrites) {
    Device::SetId("here");
    Remembered player(59, 58, "elsewhere");
    NewPlayerPrefs::DeleteKey("RestartData");
    PlayOffline();
    Play("until HereButton 30");
    OperatorWrite("User/" + player.user + "/iap_gem", "250");
    OperatorWrite("User/" + player.user + "/versionIndex", "59");
    Play("press HereButton");
    ASSERT_TRUE(World::RunUntil([] { return FirebaseLoginManager::instance->dataFrom == 3; }, 10));
    EXPECT_EQ(Online("versionIndex"), "60");  // tells it apart from the other copy
    Play("until TitleViewMenuManager 30; save iap_gem 100");
    EXPECT_EQ(Online("iap_gem"), "100");
    EXPECT_EQ(Value::Parse(*NewPlayerPrefs::GetString(Session::OTHER_SAVE_KEY))["iap_gem"].Whole(), 250);
}

// The game is killed before that copy is online, and the other device goes on.
TEST(SaveChoice, TheChosenCopyIsNotDroppedUnasked) {
    services::SetServerFolder(Files::DataFolder() + "/server");
    Device::SetId("here");
    Remembered player(59, 60, "elsewhere");
    OperatorWrite("User/" + player.user + "/deviceVersions/here", "57");
    NewPlayerPrefs::DeleteKey("RestartData");
    PlayOffline();
    Play("until HereButton 30");
    Trouble::decide = [](Trouble::Place, std::string_view what) {
        return what.starts_with("Write User/") ? Trouble::Kind::Late : Trouble::Kind::None;
    };
    Play("press HereButton; run 3");
    Device::hasNetwork = false;
    World::Shutdown();
    Trouble::decide = {};
    script::CurrentSession() = {};
    Device::SetId("here");
    OperatorWrite("DeviceID/" + player.user, R"("elsewhere")");
    OperatorWrite("User/" + player.user + "/versionIndex", "62");
    OperatorWrite("User/" + player.user + "/deviceVersions/elsewhere", "62");
    Play("press HereButton 30; until TitleViewMenuManager 30; save iap_gem 100");
}

TEST(SaveChoice, ADeviceThatWasKilledBeforeItsFirstUploadIsAskedFor) {
    Device::SetId("here");
    Remembered player(59, 60, "elsewhere");
    NewPlayerPrefs::DeleteKey("RestartData");
    PlayOffline();
    Play("press HereButton 30; until TitleViewMenuManager 30; save iap_gem 100");
}

// An older version wrote one of its fields in another way. All else there is newer than the online copy.
TEST(SaveChoice, AFieldThatCantBeReadDropsTheRestOfAGameNotUnasked) {
    Device::SetId("here");
    Remembered player(59, 57, "here");
    NewPlayerPrefs::DeleteKey("RestartData");
    PlayOffline();
    SetInLocalSave("pl_tagInt", "?");
    Play("press HereButton 30; until TitleViewMenuManager 30; save iap_gem 100");
}

TEST(SaveChoice, AStartThatIsTriedAnewDecidesNothingInTheTitle) {
    Device::SetId("here");
    Remembered player(57, 57, "here");
    NewPlayerPrefs::DeleteKey("RestartData");
    Play("set delay 3; press ClearDataButton 30; press ClearDataYesButton; until TitleViewMenuManager 60");
    for (int gems = 101; gems <= 130; ++gems) {
        PlayerSaveDataManager::instance->UpdateGem(1);
        World::Run(1);
        ASSERT_EQ(Save().iap_gem, gems);
    }
}

TEST(SaveChoice, ANewTryAsksAtOnceForTheDungeonOfAStoredRun) {
    Device::SetId("here");
    Remembered player(57, 57, "here");
    WaitForTheDungeonOfAStoredRun();
    Play("set offline true; run 100; set offline false; press KeepWaitingButton; until TitleViewMenuManager 10");
}

// The server tells nobody of it whose session has ended.
TEST(SaveChoice, ASessionThatEndsWhileAStoredRunWaitsForItsDungeonAsksForTheAccount) {
    Device::SetId("here");
    Remembered player(57, 57, "here");
    WaitForTheDungeonOfAStoredRun();
    services::Server::Get().sql.Do("DELETE FROM session");
    Play("until WhyLeftPopUp 30; save iap_gem 100");
}

TEST(SaveChoice, ASessionThatEndsWhileTheStartStandsAsksForTheAccount) {
    Device::SetId("here");
    Remembered player(57, 57, "here");
    Device::hasNetwork = false;
    Play("until NoNetworkPopUp 10");
    services::Server::Get().sql.Do("DELETE FROM session");
    Device::hasNetwork = true;
    Play("press RetryButton; until StartButton 30; save iap_gem 100");
}

TEST(SaveChoice, SoDoesOneThatEndsBeforeTheClockIsSet) {
    Device::SetId("here");
    Remembered player(57, 57, "here");
    Conditions::FailNext(services::Answer::Failed(services::INTERNAL, "lost"), "CheckServerStatus");
    Play("until NoInternetRetryButton 10");
    services::Server::Get().sql.Do("DELETE FROM session");
    Play("press NoInternetRetryButton; until StartButton 30; save iap_gem 100");
}

TEST(SaveChoice, APlayerWithoutAnIdGetsOneAtTheNextStart) {
    StartedGame game;
    Conditions::FailNext(services::Answer::Failed(13, "lost"), "GetLatestID");
    game.StartNewPlayer();
    ASSERT_EQ(Save().readable_id, "");
    game.login->Init([] {});
    World::Run(1);
    EXPECT_EQ(Save().readable_id.size(), 9u);
}

TEST(SaveChoice, AnIdAloneIsNoOnlineCopy) {
    Play("run 1; set fail \"Write DeviceID\"; press StartButton; press RetryButton 10; run 8; save h_heroLevels/1 0");
    EXPECT_EQ(Read("User/" + FirebaseLoginManager::userID + "/h_heroLevels/1").Text(), "0");
    EXPECT_EQ(Read("UserID/" + Save().readable_id).Text(), FirebaseLoginManager::userID);
}

TEST(SaveChoice, ThePurchaseBlockIsLiftedAlsoWhenNothingIsUploaded) {
    Managers managers;
    const Ref<ReferenceAssets> assets = Instantiate(Content::GetTemplate("ReferenceAssets"))->GetComponent<ReferenceAssets>();
    FirebaseLoginManager::instance->ShowIAPBlock();
    EXPECT_TRUE(assets->IAPUIBlock->ActiveSelf());
    FirebaseLoginManager::SaveData("/iap_gem", 500, /*jsonRawUpdate=*/false, /*hideIAPBlock=*/true);
    EXPECT_FALSE(assets->IAPUIBlock->ActiveSelf());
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
    EXPECT_EQ(FirebaseLoginManager::TakeWhyLeft(), "Setting_ChangedAccount");
}

TEST(SaveChoice, WhatWasPlayedHereIsKeptWhenTheAccountMovesElsewhere) {
    StartedGame game;
    game.StartNewPlayer();
    Device::hasNetwork = false;
    FirebaseLoginManager::SaveData("/iap_gem", Save().iap_gem = 5);
    OperatorWrite("DeviceID/" + FirebaseLoginManager::userID, R"("NewID: somebody")");
    Device::hasNetwork = true;
    Trouble::decide = [](Trouble::Place place, std::string_view what) {  // a kill may follow each write
        const bool isKept = NewPlayerPrefs::HasKey("data") || NewPlayerPrefs::HasKey(Session::MOVED_SAVE_KEY);
        EXPECT_TRUE(isKept || place != Trouble::Place::File || what.find("PlayerPrefs") == std::string_view::npos);
        return Trouble::Kind::None;
    };
    World::Run(2);
    Trouble::decide = {};
    EXPECT_FALSE(services::Get().accounts->Current());
    EXPECT_TRUE(NewPlayerPrefs::GetString(Session::MOVED_SAVE_KEY).value_or("").starts_with("NewID: somebody{"));
}

TEST(SaveChoice, ALogInToAMovedAccountThatWasCutShortLeavesTheGameHere) {
    Remembered player(57, 57, "elsewhere");
    NewPlayerPrefs::SetString("dataUserID", "another account");
    OperatorWrite("User/" + player.user, R"("NewID: somebody")");
    StartedGame game;
    EXPECT_FALSE(services::Get().accounts->Current());
    EXPECT_EQ(Save().iap_gem, 100);
    EXPECT_TRUE(NewPlayerPrefs::HasKey("data"));
}

TEST(SaveChoice, AnotherDeviceLogsThisOneOut) {
    Device::SetId("here");
    StartedGame game;
    game.StartNewPlayer();
    const std::string user = FirebaseLoginManager::userID;
    game.login->LinkAccountWithEmail("ann@example.org", "secret1", [](const std::string&) {});
    NewPlayerPrefs::SetString("usingLanguage", "Japanese");
    NewPlayerPrefs::SetInt("isSoundOn", 0);
    NewPlayerPrefs::SetInt("SomethingElse", 1);
    FirebaseLoginManager::SaveData("/iap_gem", Save().iap_gem = 5);
    World::Run(1);  // until it is online: else the game stays here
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
