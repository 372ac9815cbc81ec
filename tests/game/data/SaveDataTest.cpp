/*
 * Checks the player's save as a JSON document, its delayed writing to the preferences, and the
 * rules by which stamina, experience, runs, purchases, expeditions and rewards change it. The
 * fixture stops the clock at a fixed noon and starts with a fresh document, which the tests reach
 * through Save() and change directly or through the manager. Changes to coins stay in memory until
 * some time has passed or the game is paused; NewPlayerPrefs::Close then makes the following read
 * come from disk. Time is moved by World::Run, or by setting the clock where calendar days matter.
 */
#include <gtest/gtest.h>

#include <csignal>

#include <sys/resource.h>

#include "engine/records/Files.h"
#include "engine/text/Texts.h"
#include "game/Managers.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/progression/missions/MissionManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

using namespace game;

namespace {

class SaveTest : public testing::Test {
protected:
    Managers managers;
    SaveTest() {
        DateTime::SetClock(DateTime(2025, 3, 14, 12));
        // Zero counts as synchronised with the server, so its time equals the fixed clock until a
        // test sets NOT_SYNCHRONISED.
        FirebaseUtility::serverAdditionSecond = 0;
        manager = PlayerSaveDataManager::instance;
        // The document is static and would otherwise carry over the changes of the test before.
        manager->ReInit();
    }
    // Called only by tests whose code needs the party's tables or the level settings; the others
    // do without them.
    void MakeWorld() { Object::Create("Party")->AddComponent<PartyManager>(); }
    Ref<PlayerSaveDataManager> manager;
};

TEST_F(SaveTest, ANewDocumentHasItsForm) {
    const std::string json = ToJson(Save());
    // The document starts with these fields, so their order in the output is checked along with
    // their values.
    EXPECT_TRUE(json.starts_with(R"({"level":0,"normal_level":0,)")) << json;
    for (const char* part :
         {R"("notRedeemLevel":-1)", R"("pl_playerName":null)", R"("pl_iconIndex":1)", R"("p_usingMinion":[8192,8192,8192])",
          R"("h_heroLevels":{"1":0})", R"("h_leader":1)", R"("m_redeemRecords":[0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0])",
          R"("s_stamina":20)", R"("ex_todayCount":-1)", R"("ex_locked":3)", R"("readable_id":"")"})
        EXPECT_NE(json.find(part), std::string::npos) << part;
    // The default depends on when the document is made: this timer ends exactly seven days after
    // the fixture's clock.
    EXPECT_EQ(Save().iap_chestTimersMS[1], DateTime(2025, 3, 21, 12).Milliseconds());
}

TEST_F(SaveTest, ADocumentIsReadOverItsDefaults) {
    // One document gathers many kinds of bad input: an unknown field, a text in place of a number,
    // a null item, a negative item key and a leader who is not owned. None of them may cost the
    // good values beside them.
    const auto read = PlayerSaveData::Read(
        R"({"h_heroLevels": {"3": 2}, "unknown": 1, "iap_coin": "broken", "iap_gem": 9007199254740993, "eq_skinSetting": {"1": [1, 2]},
        "eq_equipments": {"7": {"ID": 7, "dataTreeID": 12, "rare": 2, "level": 3, "upgrade": [{"pool": 5, "abilityNumber": 1}]}, "8": null, "-1": {}}, "pl_playerName": "Ada",
        "h_leader": 99})");
    // Hero 1 comes from the defaults and is kept beside the hero that was read, so the map is
    // merged, not replaced.
    EXPECT_EQ(read->h_heroLevels, (OrderedMap<int, int>{{1, 0}, {3, 2}}));
    EXPECT_EQ(read->h_leader, 1);
    EXPECT_EQ(read->iap_coin, 0);
    // This is 2^53 + 1, which a double cannot hold; a detour through floating point would return a
    // number one lower.
    EXPECT_EQ(read->iap_gem, 9007199254740993);
    EXPECT_EQ(read->eq_equipments.size(), 1u);
    EXPECT_EQ(read->eq_equipments.at(7)->upgrade.front().pool, 5);
    EXPECT_EQ(read->iap_chestTimersMS.size(), 4u);
    // The list for hero 1 has two entries, and a position past its end reads as 0.
    EXPECT_EQ(read->SkinAt(1, 9), 0);
    EXPECT_EQ(read->TryGetEquippings(3), PlayerSaveData::Equippings{});
    // Looking up hero 3 above must not have added an empty entry for him.
    EXPECT_FALSE(read->eq_hero_equippings.contains(3));
    EXPECT_EQ(ToJson(*PlayerSaveData::Read(ToJson(*read))), ToJson(*read));
    // A wrong value falls back to its default, but text that is no complete JSON is refused as a
    // whole, so the caller must be ready for the exception.
    EXPECT_THROW(PlayerSaveData::Read("[1"), std::runtime_error);
}

TEST_F(SaveTest, ABurstOfChangesIsWrittenOnce) {
    int writes = 0;
    // Counts the writes by their log message. The listener refers to a local variable, so it has
    // to be removed before the test returns.
    const int listener =
        Log::AddListener([&](const std::string& message, const std::string&, Log::Kind) { writes += message == "SaveData Called"; });
    Time::scale = 0;  // the menu of a paused run saves, too
    for (int i = 0; i < 10; ++i) manager->UpdateCoin(10);
    World::Run(0.1);
    EXPECT_FALSE(NewPlayerPrefs::HasKey("data"));
    // False takes the amount away: ten times 10 less 30 leaves 70. This change falls into the wait
    // begun by the first one and goes out in the same write.
    manager->UpdateCoin(30, false);
    World::Run(0.2);
    EXPECT_EQ(writes, 1);
    NewPlayerPrefs::Close();
    EXPECT_EQ(PlayerSaveData::Read(*NewPlayerPrefs::GetString("data"))->iap_coin, 70);

    manager->UpdateCoin(1);  // closed at once
    // Pausing writes the pending change at once; without it, Close would drop the coin just added.
    World::Pause(true);
    NewPlayerPrefs::Close();
    EXPECT_EQ(PlayerSaveData::Read(*NewPlayerPrefs::GetString("data"))->iap_coin, 71);
    Log::RemoveListener(listener);
}

TEST_F(SaveTest, GoesOnSavingOnceTheDiskHasRoomAgain) {
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{100, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    manager->UpdateCoin(5);
    World::Run(0.5);
    setrlimit(RLIMIT_FSIZE, &before);
    // The failed write must not block the next one. This change starts a new write, which carries
    // both amounts: 5 + 5 = 10.
    manager->UpdateCoin(5);
    World::Run(0.5);
    NewPlayerPrefs::Close();
    EXPECT_EQ(PlayerSaveData::Read(*NewPlayerPrefs::GetString("data"))->iap_coin, 10);
}

TEST_F(SaveTest, ShortTexts) {
    // At most three digits are shown and a trailing zero is dropped, as in 1k. The largest 64-bit
    // value checks that the suffixes reach far enough.
    const std::vector<std::pair<std::int64_t, std::string>> cases{{0, "0"},         {999, "999"},        {1000, "1k"},    {1500, "1.5k"},
                                                                  {12345, "12.3k"}, {123456, "123k"},    {1000000, "1M"}, {2500000, "2.5M"},
                                                                  {-1500, "-1.5k"}, {INT64_MAX, "9.22E"}};
    for (const auto& [number, text] : cases) EXPECT_EQ(PlayerSaveDataManager::LongToShortString(number), text);
    // Larger units appear only when they are needed: 90061 seconds are one day, one hour, one
    // minute and one second.
    for (const auto& [seconds, text] :
         std::vector<std::pair<int, std::string>>{{59, "0:59"}, {61, "1:01"}, {3661, "1:01:01"}, {90061, "1:01:01:01"}})
        EXPECT_EQ(PlayerSaveDataManager::FormatTimeSpan(TimeSpan::FromSeconds(seconds)), text);
}

TEST_F(SaveTest, StaminaRefillsWithTime) {
    // The cap starts at 20, has grown to 21 at level 2 and goes no higher than 60 for the last
    // levels.
    for (const auto& [level, cap] : std::vector<std::pair<int, int>>{{0, 20}, {2, 21}, {119, 60}, {139, 60}}) {
        Save().pl_playerLevel = level;
        EXPECT_EQ(PlayerSaveDataManager::MaxStamina(), cap);
    }
    Save().pl_playerLevel = 0;
    const std::int64_t now = FirebaseUtility::GetDateTime().Milliseconds();
    Save().s_stamina = 20;
    Save().s_staminaTimerMS = -1;
    // Each missing point takes 15 minutes. Spending 5 sets the timer 75 minutes ahead, and 5 more
    // extend it to 150 instead of starting it anew.
    for (const int minutes : {75, 150}) {
        // With startGame the check also notes the cost as owed, and SpendStamina then pays exactly
        // that. The two calls belong together in this order.
        ASSERT_TRUE(TitleViewMenuManager::IsStaminaEnough(5, /*startGame=*/true));
        manager->SpendStamina();
        EXPECT_EQ(Save().s_staminaTimerMS, now + minutes * 60000);
    }
    manager->SpendStamina();  // nothing is owed any more
    EXPECT_EQ(Save().s_stamina, 10);
    // From 10 this makes 14, so 6 points are missing and 6 * 15 = 90 minutes remain.
    manager->GainStamina(4);
    EXPECT_EQ(Save().s_staminaTimerMS, now + 90 * 60000);
    manager->GainStamina(6);
    // Back at the cap of 20, the timer is switched off, which -1 stands for.
    EXPECT_EQ(Save().s_staminaTimerMS, -1);
    // A gain may go beyond the cap, but the sum stops at the largest int where 20 more would
    // overflow.
    manager->GainStamina(INT32_MAX);
    EXPECT_EQ(Save().s_stamina, INT32_MAX);
}

TEST_F(SaveTest, StaminaThatIsSpentOfflineIsNotBackAtOnce) {
    Save().s_stamina = 20;
    Save().s_staminaTimerMS = -1;
    FirebaseUtility::serverAdditionSecond = FirebaseUtility::NOT_SYNCHRONISED;
    ASSERT_TRUE(TitleViewMenuManager::IsStaminaEnough(5, /*startGame=*/true));
    manager->SpendStamina();
    // The time is known again only after the spending. A timer that was set without server time
    // must still lie in the future then, or the stamina would return at once.
    FirebaseUtility::serverAdditionSecond = 0;
    EXPECT_GT(Save().s_staminaTimerMS, FirebaseUtility::GetDateTime().Milliseconds());
}

TEST_F(SaveTest, ExperienceRaisesThePlayer) {
    // The requirement does not rise steadily: it falls from 26 to 15 between levels 4 and 5 and
    // jumps after level 90.
    for (const auto& [level, required] :
         std::vector<std::pair<int, int>>{{0, 10}, {4, 26}, {5, 15}, {90, 24240}, {91, 123915}, {139, 463224}})
        EXPECT_EQ(PlayerSaveDataManager::PlayerRequiredExp(level), required);
    // The manager keeps the requirement of the current level in this field, so a test that sets
    // the level itself must set it to match.
    manager->playerRequiredExp = 10;
    bool levelUp = false;
    manager->GainPlayerExp(9, levelUp);
    EXPECT_FALSE(levelUp);
    // Together with the 9 from before, 1 completes level 0, 11 complete level 1 and 3 are left
    // over at level 2.
    manager->GainPlayerExp(1 + 11 + 3, levelUp);  // the next level needs 11
    EXPECT_TRUE(levelUp);
    EXPECT_EQ(Save().pl_playerLevel, 2);
    EXPECT_EQ(Save().pl_playerExp, 3);
    // The 20 at the start plus 20 and 21 for the two levels gained, added in full even above the
    // cap.
    EXPECT_EQ(Save().s_stamina, 20 + 20 + 21);

    Save().pl_playerLevel = 138;
    manager->playerRequiredExp = PlayerSaveDataManager::PlayerRequiredExp(138);
    // Far more than the last step needs: the level has to stop at 139 instead of running past it.
    manager->GainPlayerExp(2000000000, levelUp);
    EXPECT_EQ(Save().pl_playerLevel, 139);
    EXPECT_TRUE(Save().IsPlayerMaxLevel());
}

TEST_F(SaveTest, OldDocumentsAreConvertedWhenLoaded) {
    MakeWorld();
    Object::Create("Missions")->AddComponent<MissionManager>();
    Save().t_tutorialPhase = 2;
    Save().level = 9;  // in the second of the old acts
    Save().mp_eventRecordID = "E1";
    Save().mp_eventMP = 40;
    // Moves the old level into the new numbering, where the second act starts at its levelBase,
    // and sets the old field to 0. The single event record becomes an entry in the map of records,
    // and its old id is emptied.
    manager->LoadAllData();
    EXPECT_EQ(Save().normal_level, MapLevelSetting::instance->levelInfos.at(1)->levelBase);
    EXPECT_EQ(Save().m_redeemRecords.at(10), Save().normal_level);
    EXPECT_EQ(Save().level, 0);
    EXPECT_EQ(Save().mp_eventMPRecords.at("E1"), 40);
    EXPECT_EQ(Save().mp_eventRecordID, "");
}

TEST_F(SaveTest, ARunIsRecordedByItsMode) {
    MakeWorld();
    const Ref<LevelManager> level = Object::Create("Level")->AddComponent<LevelManager>();
    const Ref<MapLevelSetting> levels = MapLevelSetting::instance;
    level->currLevelData = levels->levelInfos.at(1);
    level->level = 1;
    level->subLevel = 2;
    Save().t_tutorialPhase = 1;
    manager->ClearLevel(false);
    // In the first level of an act the sub level is added directly to the base. The result waits
    // in notRedeemLevel until the reward is handed out.
    EXPECT_EQ(Save().notRedeemLevel, level->currLevelData->levelBase + 2);
    EXPECT_EQ(Save().normal_level, 0);  // rises when the title hands out the reward
    level->subLevel = 1;
    manager->ClearLevel(false);  // a run that was lost on another device before
    // A lower result leaves the higher one standing.
    EXPECT_EQ(Save().notRedeemLevel, level->currLevelData->levelBase + 2);

    manager->currGameMode = GameMode::DailyLevel;
    manager->startGameWeekday = 5;
    levels->selectedLevelIndex = 1;
    manager->ClearLevel(false);
    manager->ClearLevel(true);
    // Weekday 5 and level index 1 share a single bit, number 12. Clearing the same level twice
    // changes neither that bit nor the number of names.
    EXPECT_EQ(Save().clearedDailyMission, 1 << 12);
    EXPECT_EQ(Save().clearedLevelNames.size(), 1u);

    manager->currGameMode = GameMode::DescendedLevel;
    levels->selectedDungeonLevelKey = "Hollow";
    manager->ClearLevel(false);
    // In this mode a run with false leaves no record; only the call with true enters the dungeon.
    EXPECT_TRUE(Save().clearedDescendedDungeons.empty());
    manager->ClearLevel(true);
    EXPECT_EQ(Save().clearedDescendedDungeons.at("Hollow"), 4);

    manager->currGameMode = GameMode::NormalLevel;
    level->level = 2;
    level->subLevel = 3;
    manager->isEventMPBonus = true;
    EXPECT_EQ(manager->GetAndSaveEventMP(true, "Fair", 2), 42);
    EXPECT_EQ(Save().mp_eventMPRecords.at("Fair"), 42);
}

TEST_F(SaveTest, LimitedProductsAreCounted) {
    using Key = IAPManager::ProductKey;
    // A product that the player's level does not yet allow is reported just like one that is sold
    // out.
    EXPECT_TRUE(manager->CheckBundleReachBoughtLimit(Key::LevelBundleA, ""));  // too early for the player
    Save().pl_playerLevel = 20;
    EXPECT_FALSE(manager->CheckBundleReachBoughtLimit(Key::LevelBundleA, ""));
    for (const Key key : {Key::LevelBundleA, Key::WelcomeBundle, Key::DailyBundle}) {
        manager->SetBundleBought(key, "");
        EXPECT_TRUE(manager->CheckBundleReachBoughtLimit(key, ""));
    }
    EXPECT_TRUE(Save().iap_boughtWelcomeBundle);
    // The welcome bundle has a flag of its own and is missing here. The daily one is stored with
    // its day, so on the next day its key is a different one and it can be bought again.
    EXPECT_EQ(Save().iap_boughtLimitSale, (std::vector<std::string>{"level_bundle_a", "daily_bundle@2025-03-14"}));
    DateTime::SetClock(DateTime(2025, 3, 15));
    EXPECT_FALSE(manager->CheckBundleReachBoughtLimit(Key::DailyBundle, ""));
}

TEST_F(SaveTest, TheExpeditionBoardIsTidiedEachDay) {
    for (const int id : {3, 5, 8}) {
        Save().ex_expeditions[id] = std::make_shared<Expedition>();
        Save().ex_expeditionsOrder.push_back(id);
    }
    EXPECT_EQ(PlayerSaveDataManager::MinExpeditionTime(), -1);
    Save().ex_expeditions[5]->Started = true;
    // EndTime counts seconds, while MinExpeditionTime returns milliseconds.
    Save().ex_expeditions[5]->EndTime = DateTime(2025, 3, 14, 13).Milliseconds() / 1000;
    // The result must not depend on the server's time. The loop ends with 0, so the clean-up below
    // runs synchronised.
    for (const double serverTime : {FirebaseUtility::NOT_SYNCHRONISED, 0.}) {
        FirebaseUtility::serverAdditionSecond = serverTime;
        EXPECT_EQ(PlayerSaveDataManager::MinExpeditionTime(), static_cast<double>(DateTime(2025, 3, 14, 13).Milliseconds()));
    }
    Save().ex_todayCount = 4;
    // Removes 3 and 8, which were never started. 5 is under way until an hour from now, so it
    // stays and is entered as assigned today, while the day's count starts again at 0.
    PlayerSaveDataManager::DeleteExpiredExpeditions();
    EXPECT_EQ(Save().ex_expeditions.size(), 1u);
    EXPECT_EQ(Save().ex_expeditionsOrder, std::vector{5});
    EXPECT_EQ(Save().ex_todayAssignedExpeditions, std::vector{5});
    EXPECT_EQ(Save().ex_todayCount, 0);
}

TEST_F(SaveTest, RewardsReachTheSave) {
    using Type = BundleContent::ContentType;
    MakeWorld();
    // Builds the reward from JSON as a table row would, applies it and returns whether it brought
    // something new. The third value is the amount for minions and equipment.
    const auto give = [](Type type, int first, int second = 0, int third = 1) {
        BundleContent reward;
        FromJson(Format(R"({"contentType": {0}, "firstValue": {1}, "secondValue": {2}, "thirdValue": {3}})", static_cast<int>(type), first,
                        second, third),
                 reward);
        reward.Apply(false, true);
        return reward.getNew;
    };
    give(Type::Gem, 500);
    give(Type::Emerald, 7);
    EXPECT_TRUE(give(Type::Hero, 2));
    EXPECT_FALSE(give(Type::Hero, 2));  // its gems come back
    // Hero 2 given a second time turns into 480 gems.
    EXPECT_EQ(Save().iap_gem, 500 + 480);
    EXPECT_EQ(Save().mp_emarald, 7);
    EXPECT_TRUE(give(Type::Hero, 7));
    EXPECT_FALSE(give(Type::Hero, 7));  // only bundles sell him, whose card promises gems all the same
    EXPECT_EQ(Save().iap_gem, 500 + 480 + 1500);
    // Added to the 7 already there this would overflow an int, so the sum stops at the largest
    // one.
    give(Type::Emerald, std::numeric_limits<int>::max());
    EXPECT_EQ(Save().mp_emarald, std::numeric_limits<int>::max());
    EXPECT_TRUE(give(Type::Minion, 3, 0, 10));
    EXPECT_FALSE(give(Type::Minion, 3));
    // The first ten do not show up in the card count; only the one given afterwards does.
    EXPECT_EQ(Save().p_minionCards.at(3), 1);
    EXPECT_TRUE(give(Type::Equipment, 4, 1, 5));
    EXPECT_EQ(Save().eq_equipments.size(), 5u);
    // There is no such item, so nothing is added.
    give(Type::Equipment, 999);
    EXPECT_EQ(Save().eq_equipments.size(), 5u);
    // A negative amount is ignored, so a reward cannot take gems away.
    give(Type::Gem, -500);
    EXPECT_EQ(Save().iap_gem, 500 + 480 + 1500);
    give(Type::Equipment, 4, 1, std::numeric_limits<int>::max());
    // One gift brings at most 100 pieces: 5 + 100 = 105. Without that limit it would try to make
    // more than two billion.
    EXPECT_EQ(Save().eq_equipments.size(), 105u);
    // A first value of 0 names no single hero: five entries receive the pose at once.
    give(Type::Pose, 0, 100);
    EXPECT_EQ(Save().eq_skinPose.size(), 5u);
    EXPECT_TRUE(Save().eq_skinPose.at(4).contains(1000));
}

TEST_F(SaveTest, ASkinNeedsNoScreen) {
    MakeWorld();
    const auto& definitions = PartyManager::instance->equipmentDatabase->data;
    // Taken from the table instead of a fixed number. The search result is used unchecked, so the
    // table must hold at least one item of this kind.
    const int id = (*std::ranges::find_if(definitions, [](const auto& row) { return row->SkinOnly; }))->ID;
    BundleContent skin(BundleContent::ContentType::Equipment, id);
    // The first round adds the skin; the second finds it owned and pays its price in gems, with no
    // shop screen present.
    for (int i = 0; i < 2; ++i) skin.Apply(/*displayNewLater=*/false, /*drawImmediately=*/true);
    EXPECT_EQ(Save().eq_equipments.size(), 1u);
    EXPECT_EQ(Save().iap_gem, IAPManager::SKIN_PRICE);

    // Gives the skin just added a time limit. A skin that will expire does not count as owned, so
    // the next gift adds a lasting one and pays no gems.
    Save().eq_timeLimitEquipments[Save().eq_latestID] = "03-09-2026";
    skin.Apply(/*displayNewLater=*/false, /*drawImmediately=*/true);
    EXPECT_EQ(Save().eq_equipments.size(), 2u) << "a lent one will go";
}

TEST_F(SaveTest, ADrawStaysOwedUntilTheShopCanMakeIt) {
    BundleContent draws(BundleContent::ContentType::SpecificPoolDraw, 3, 5);
    // The draw is asked for at once, but no shop exists in this test, so it is noted as owed
    // instead of being lost.
    draws.Apply(/*displayNewLater=*/false, /*drawImmediately=*/true);
    // Replaces the live document by one read from its own JSON, so the check shows that the debt
    // is part of what is saved.
    PlayerSaveDataManager::data = PlayerSaveData::Read(ToJson(Save()));
    EXPECT_EQ(Save().owedDraws, (std::vector<PlayerSaveData::Draws>{{3, 5}}));
}

}  // namespace
