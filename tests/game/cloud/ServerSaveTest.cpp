#include "game/Managers.h"
#include "game/cloud/Account.h"
#include "game/progression/expeditions/Expedition.h"

using namespace game;

namespace {

void Take(const char* json) { FirebaseUtility::ServerDataHandle(services::Snapshot("user", Value::Parse(json))); }

TEST(ServerSave, ReadsMapsInEitherForm) {
    Take(
        R"({"iap_gem":9007199254740993,"pl_playerName":"mp_purchaseRecord","h_heroLevels":[null,5,3],"p_minionCards":{"7":2},"p_minionLevels":{"3":1},
        "ex_expeditionsOrder":{"2":11,"0":9,"5":4},"eq_skinPose":{"abc":{"1":1},"1":{"2":3,"x":1}},"eq_skinSetting":[null,[0,-1,5]],
        "mp_eventPurchaseRecords":{"E":{"a":1,"b":"x","c":"2"}},"eq_timeLimitEquipments":{"12":"09-01-2025"},"ex_expeditions":{"4":{"ExpeditionID":4,"Started":true}},
        "clearedLevelNames":["Cave"],"clearedDailyBuiltMissionNames":["Cave","Tower"]})");
    const PlayerSaveData& save = Save();
    EXPECT_EQ(save.iap_gem, 9007199254740993);
    EXPECT_EQ(save.pl_playerName, "mp_purchaseRecord");  // a player may call himself so
    EXPECT_EQ(save.h_heroLevels, (OrderedMap<int, int>{{1, 5}, {2, 3}}));
    EXPECT_EQ(save.p_minionLevels, (OrderedMap<int, int>{{3, 1}, {7, 0}}));
    EXPECT_EQ(save.ex_expeditionsOrder, (std::vector<int>{9, 11, 4}));
    EXPECT_EQ(save.eq_skinPose, (OrderedMap<int, OrderedMap<int, int>>{{1, {{2, 3}}}}));
    EXPECT_EQ(save.eq_skinSetting, (OrderedMap<int, std::vector<int>>{{1, {0, -1, 5}}}));
    EXPECT_EQ(save.mp_eventPurchaseRecords, (OrderedMap<std::string, OrderedMap<std::string, int>>{{"E", {{"a", 1}, {"c", 2}}}}));
    EXPECT_EQ(save.eq_timeLimitEquipments, (OrderedMap<int, std::string>{{12, "09-01-2025"}}));
    EXPECT_TRUE(save.ex_expeditions.at(4)->Started);
    EXPECT_EQ(save.clearedLevelNames, (std::vector<std::string>{"Cave", "Tower"}));
    EXPECT_EQ(PlayerSaveData::Read(NewPlayerPrefs::GetString("data").value())->iap_gem, save.iap_gem);

    Take(R"({"p_minionCards":{"7":2}})");
    EXPECT_TRUE(Save().p_minionLevels.empty());
    EXPECT_TRUE(Save().h_heroLevels.empty());
}

TEST(ServerSave, ChangesNothingWhenItCantBeRead) {
    Take(R"({"iap_gem":5})");
    for (const char* broken : {R"({"iap_drawCounts":{"a":3.5}})", R"({"h_heroLevels":{"x":1}})", R"({"iap_gem":"much"})",
                               R"({"m_redeemedMissionID":["a"]})", R"("text")"})
        EXPECT_ANY_THROW(Take(broken)) << broken;
    EXPECT_EQ(Save().iap_gem, 5);
}

// What the upload queue writes must come back as it was.
TEST(ServerSave, SurvivesTheWayThereAndBack) {
    StartedGame game;
    game.StartNewPlayer();
    PlayerSaveData& save = Save();
    save.p_minionCards = {{0, 5}, {1, 2}, {40, 1}};
    save.eq_skinPose[1] = {{3, 1}};
    save.r_receivedGifts = {"a", "b"};
    save.iap_chestTimersMS = {1, 2, 3, 1757000000000};
    save.pl_playerName = "Ann \"the\" Ω";
    save.sl_todayQuestCounts = {{"Descended_FireDungeon", 2}};
    const std::string before = ToJson(save);
    game.login->SaveAllNow();
    World::Run(0.2);
    FirebaseUtility::ServerDataHandle(Read("User/" + FirebaseLoginManager::userID));
    EXPECT_EQ(ToJson(Save()), before);
}

// The account's other device has its updates earlier, and this one may get them next.
TEST(ServerSave, KeepsInBothCopiesWhatOnlyALaterVersionKnows) {
    StartedGame game;
    game.StartNewPlayer();
    const std::string node = "User/" + FirebaseLoginManager::userID, pets = R"({"cat":[3,null,{"name":"Tom"}]})";
    OperatorWrite(node + "/pe_pets", pets.c_str());
    FirebaseUtility::ServerDataHandle(Read(node));
    PlayerSaveDataManager::data = PlayerSaveData::Read(NewPlayerPrefs::GetString("data").value());
    game.login->SaveAllNow();
    World::Run(0.2);
    EXPECT_EQ(Online("pe_pets"), pets);
}

TEST(SaveMigration, BringsOldDocumentsUpToDate) {
    Managers managers;
    StartedGame game;
    game.StartNewPlayer();
    EXPECT_EQ(Save().dataStructureVersion, 9);
    EXPECT_EQ(Online("dataStructureVersion"), "9");
    EXPECT_EQ(Save().readable_id.size(), 9u);
    EXPECT_EQ(Read("UserID/" + Save().readable_id).Text(), FirebaseLoginManager::userID);

    FirebaseLoginManager::LoadLocalData();
    Save().dataStructureVersion = 6;
    Save().m_redeemRecords = std::vector<int>(15, 1);
    Save().h_heroLevels = {{1, 0}, {3, 4}};
    Save().eq_equipings = {5, 6, 0, 0, 0, 0, 0, 0};
    const int version = Save().versionIndex;
    game.login->DataStructureUpdate();
    World::Run(1);
    EXPECT_EQ(Save().m_redeemRecords.size(), 19u);
    EXPECT_EQ(Save().m_redeemRecords[15], 0);
    EXPECT_EQ(Online("eq_hero_equippings"), R"({"1":[5,6,0,0,0,0,0,0],"3":[5,6,0,0,0,0,0,0]})");
    EXPECT_GT(Save().versionIndex, version);
    EXPECT_EQ(Online("versionIndex"), std::to_string(Save().versionIndex));
}

TEST(ServerSave, HasALevelThatThereIs) {
    FirebaseUtility::ServerDataHandle(services::Snapshot("save", Value::Parse(R"({"pl_playerLevel": 2147483647})")));
    EXPECT_EQ(Save().pl_playerLevel, PlayerSaveDataManager::PLAYER_MAX_LEVEL);
}

}  // namespace
