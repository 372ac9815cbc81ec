#include "game/LoggedErrors.h"
#include "game/cloud/Account.h"

using namespace game;
using services::Conditions;

namespace {

TEST(Upload, GathersWhatBelongsTogether) {
    StartedGame game;
    FirebaseLoginManager::SaveData("/iap_gem", 1);
    EXPECT_FALSE(game.login->IsUploading());  // nobody is signed in
    game.StartNewPlayer();
    const int before = Save().versionIndex;
    for (int gems = 1; gems <= 10; ++gems) FirebaseLoginManager::SaveData("/iap_gem", Save().iap_gem = gems);
    EXPECT_TRUE(game.login->IsUploading());
    World::Run(0.5);
    EXPECT_FALSE(game.login->IsUploading());
    EXPECT_EQ(Online("iap_gem"), "10");
    EXPECT_EQ(Save().versionIndex, before + 1);
    EXPECT_EQ(Online("versionIndex"), std::to_string(before + 1));
}

// By the version a device that was killed knows that it has more than it sent.
TEST(Upload, WhatABatchOnItsWayLacksHasAVersionOfItsOwn) {
    StartedGame game;
    game.StartNewPlayer();
    Conditions::delay = 1;
    SaveChanged(++Save().iap_gem);
    World::Run(0.5);
    const int sent = Save().versionIndex;
    SaveChanged(++Save().iap_gem);
    EXPECT_EQ(Save().versionIndex, sent + 1);
    World::Run(3);
    EXPECT_EQ(Online("versionIndex"), std::to_string(sent + 1));
}

TEST(Upload, SendsRecordsAsTheyStandAndRemovesThem) {
    StartedGame game;
    game.StartNewPlayer();
    Save().p_minionCards[7] = 1;
    FirebaseLoginManager::SaveData("/p_minionCards", Save().p_minionCards, true);
    Save().p_minionCards[300] = 2;  // after the call, before the batch
    FirebaseLoginManager::SaveData("/eq_timeLimitEquipments/12", "09-01-2025");
    FirebaseLoginManager::SaveData("isUserRated", true);
    World::Run(0.5);
    EXPECT_EQ(Online("p_minionCards"), R"({"7":1,"300":2})");
    EXPECT_EQ(Online("eq_timeLimitEquipments/12"), R"("09-01-2025")");
    EXPECT_EQ(Online("isUserRated"), "true");
    FirebaseLoginManager::SaveData("/eq_timeLimitEquipments/12", nullptr);
    FirebaseLoginManager::SaveData("/iap_gem", 1);
    FirebaseLoginManager::SaveData("/iap_gem", 2, true);  // plain first, then raw over it
    World::Run(0.5);
    EXPECT_EQ(Online("eq_timeLimitEquipments"), "null");
    EXPECT_EQ(Online("iap_gem"), "2");
}

TEST(Upload, FailuresEndTheirBatchOnly) {
    StartedGame game;
    game.StartNewPlayer();
    const LoggedErrors errors;
    Conditions::FailNext(services::Answer::Failed(13, "lost"), "Update User/");
    FirebaseLoginManager::SaveData("/iap_gem", 5);
    FirebaseLoginManager::SaveData("/p_minionCards", OrderedMap<int, int>{{1, 2}}, true);
    World::Run(0.5);
    EXPECT_EQ(errors.lines, std::vector<std::string>{
                                R"(FirebaseLoginManager.UpdateDateIEnumerator Error Caught: lost, LastKey: {"/p_minionCards":{"1":2}})"});
    EXPECT_FALSE(game.login->IsUploading());

    EXPECT_EQ(Online("iap_gem") + Online("p_minionCards"), "0null");  // nothing of it is stored

    FirebaseLoginManager::SaveData("/iap_gem", Save().iap_gem = 6);
    World::Run(0.5);
    EXPECT_EQ(Online("iap_gem"), "6");
}

TEST(Upload, WhatFailedComesWithTheNextChangeOrByItself) {
    StartedGame game;
    game.StartNewPlayer();
    const auto gainOffline = [](int gems, double seconds) {
        services::Device::hasNetwork = false;
        SaveChanged(Save().iap_gem = gems);
        World::Run(seconds);
        services::Device::hasNetwork = true;
    };
    gainOffline(5, 1);
    SaveChanged(++Save().iap_coin);
    World::Run(1);
    EXPECT_EQ(Online("iap_gem"), "5");

    gainOffline(6, 45);
    World::Run(31);
    EXPECT_EQ(Online("iap_gem"), "6");
}

TEST(Upload, ALogOutSendsWhatFailedBefore) {
    StartedGame game;
    game.StartNewPlayer();
    const std::string user = FirebaseLoginManager::userID;
    Conditions::FailNext(services::Answer::Failed(13, "lost"), "Update User/");
    FirebaseLoginManager::SaveData("/iap_gem", Save().iap_gem = 5);
    World::Run(0.5);
    EXPECT_EQ(Online("iap_gem"), "0");
    game.login->LogOut();
    World::Run(0.5);
    EXPECT_EQ(OperatorRead("User/" + user + "/iap_gem").Json(), "5");
}

TEST(Upload, NeverWritesIntoAnotherAccount) {
    StartedGame game;
    game.StartNewPlayer();
    const std::string first = FirebaseLoginManager::userID;
    FirebaseLoginManager::SaveData("/iap_gem", Save().iap_gem = 77);
    game.login->LogOut();  // before the batch has gone
    game.login->AnonymousLoginToFirebase();
    World::Run(2);
    ASSERT_NE(FirebaseLoginManager::userID, first);
    EXPECT_EQ(Online("iap_gem"), "0");
    EXPECT_EQ(FirebaseLoginManager::userID, services::Get().accounts->Current()->id);
}

TEST(Upload, AnotherAccountsSaveIsSafeWhileItLoads) {
    StartedGame game;
    game.StartNewPlayer();
    game.login->LinkAccountWithEmail("ann@example.org", "secret1", [](const std::string&) {});
    World::Run(0.5);
    FirebaseLoginManager::SaveData("/iap_gem", Save().iap_gem = 42);
    game.login->LogOut();
    World::Run(2);
    game.login->AnonymousLoginToFirebase();
    World::Run(0.5);
    game.Continue();
    Save().iap_gem = 7;
    Conditions::delay = 0.3;
    game.login->EmailLogin("ann@example.org", "secret1");
    for (int i = 0; i < 40; ++i) {  // the title goes on meanwhile
        FirebaseLoginManager::SaveData("/iap_gem", Save().iap_gem);
        World::Run(0.1);
    }
    EXPECT_EQ(Save().iap_gem, 42);
    EXPECT_EQ(Online("iap_gem"), "42");
}

TEST(Upload, AChangedFieldFindsItsOwnWayToBothCopies) {
    StartedGame game;
    game.StartNewPlayer();
    Save().iap_gem = 7;
    Save().pl_playerName = "Ada";
    Save().clearedLevelNames = {"Mire"};
    Save().eq_timeLimitEquipments = {{12, "09-01-2025"}, {40, "09-02-2025"}};
    SaveChanged(Save().iap_gem, Save().pl_playerName, Save().clearedLevelNames, Save().eq_timeLimitEquipments);
    World::Run(0.5);
    Save().eq_timeLimitEquipments = {{40, "not told"}, {50, "09-03-2025"}};
    for (const int id : {12, 50}) SaveEntryChanged(Save().eq_timeLimitEquipments, id);
    World::Run(0.5);
    EXPECT_EQ(Online("iap_gem") + Online("pl_playerName") + Online("clearedDailyBuiltMissionNames"), R"(7"Ada"["Mire"])");
    EXPECT_EQ(Online("eq_timeLimitEquipments"), R"({"40":"09-02-2025","50":"09-03-2025"})");
    EXPECT_EQ(NewPlayerPrefs::GetString("data"), ToJson(Save()));
    const std::int64_t copy = Save().iap_gem;
    EXPECT_THROW(SaveChanged(copy), std::logic_error);
}

}  // namespace
