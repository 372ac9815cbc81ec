#include <gtest/gtest.h>

#include "engine/text/Texts.h"
#include "game/Play.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/records/LimitEvent.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "services/Ask.h"
#include "services/Conditions.h"

using namespace game;

namespace {

// The season has these events in place of the seed's. Tests begin on 2025-09-10 at noon.
void Publish(const std::string& events) { services::Server::Get().tree.Write(FirebaseUtility::GetEventKey(), Value::Parse(events)); }

constexpr const char* FAIR = R"("Fair": {"EventKey": "Event_Fair", "StartDate": "2025-09-01T00:00:00", "EndDate": "2025-09-10T12:02:00",
    "RedeemEndDate": "2025-09-10T12:04:00", "EventMPProducts": [{"Type": 2, "ID": 5}], "SpecialTreasureEnemy": true, "OpenAllDailyDungeon": true,
    "UnlockDungeonKey": "Event_Lunar2022", "UnlockDungeonDifficulties": [2]})";
constexpr const char* WITH_TOKENS = R"(prepare saves/AfterActOne.json
    prepare {"mp_eventMPRecords": {"Event_Fair": 70}})";

TEST(Schedule, EventsEndEachAtItsOwnTime) {
    Publish(std::string("{") + FAIR + R"(,
        "Bonus": {"EventKey": "Event_Bonus", "StartDate": "2025-09-02T00:00:00", "EndDate": "2025-09-10T12:01:00", "GameModeBitField": 1,
            "UnlockDungeonKey": "Event_Lunar2022", "UnlockDungeonDifficulties": [2]},
        "Broken": {"EventKey": "Event_Broken", "StartDate": 5},
        "Sly": {"EventKey": "../Other", "StartDate": "2025-09-02T00:00:00", "EndDate": "2026-01-01T00:00:00"}})");
    Play(std::string(WITH_TOKENS) + "; call parts/ToTitle.txt");
    IAPManager& shop = *IAPManager::instance;
    const auto running = [&] {
        const std::vector<int> unlocked = MapLevelSetting::instance->LockedDungeonRecord.Get("Event_Lunar2022");
        return ToJson(std::vector{shop.periodBonusEvents.size(), shop.specialTreasureEnemyAvailableKeys.size(),
                                  std::size_t{shop.openAllDailyDungeonEvent != nullptr}, shop.currDropEvents.size(),
                                  std::size_t{std::ranges::count(unlocked, 2) > 0}});
    };
    shop.SetUpLimitSale();  // as at each visit of the title
    EXPECT_TRUE(shop.IsInitialized());
    EXPECT_EQ(std::ranges::count(shop.eventBases, "../Other", &LimitEventBase::EventKey), 0);
    EXPECT_EQ(running(), "[1,1,1,1,1]");
    Play("set clock 2025-09-10T12:01:00; run 3");
    EXPECT_EQ(running(), "[0,1,1,1,1]");
    Play("set clock 2025-09-10T12:02:00; run 3; save mp_eventMPRecords/Event_Fair 70");
    EXPECT_EQ(running(), "[0,0,0,1,1]");
    Play("set clock 2025-09-10T12:04:00; run 3");
    EXPECT_EQ(running(), "[0,0,0,0,0]");
}

TEST(Schedule, TheEndOfARepeatedEventsFirstRecordTakesNothing) {
    Publish(std::string("{") + FAIR + R"(, "FairAgain": {"EventKey": "Event_Fair", "StartDate": "2025-09-10T00:00:00",
        "EndDate": "2025-09-20T00:00:00", "RedeemEndDate": "2025-09-27T00:00:00", "EventMPProducts": [{"Type": 2, "ID": 5}]},
        "Bonus": {"EventKey": "Event_Fair", "StartDate": "2025-09-01T00:00:00", "EndDate": "2026-01-01T00:00:00", "GameModeBitField": 1}})");
    OperatorWrite(ReplaceAll(FirebaseUtility::GetEventKey(), "/Event", "/LoginEvent/Slip"),
                  R"({"EventKey": "Event_Fair", "StartDate": "2025-09-01T00:00:00", "EndDate": "2025-09-20T00:00:00"})");
    Play(std::string(WITH_TOKENS) + "; call parts/ToTitle.txt; home; set clock 2025-09-10T14:00:00; app blur; run 1; app focus; run 3");
    EXPECT_EQ(IAPManager::instance->currDropEvents.size(), 1u);
    EXPECT_EQ(Save().mp_eventMPRecords.Get("Event_Fair"), 70);
}

TEST(Schedule, TokensGoWithTheirEventAndNotWithAFailedRead) {
    for (const bool fails : {true, false}) {
        Publish(R"({"Other": {"EventKey": "Event_Other", "StartDate": "2025-09-02T00:00:00", "EndDate": "2026-01-01T00:00:00"}})");
        for (int i = 0; fails && i < 5; ++i) Play("set fail Read " + FirebaseUtility::GetEventKey());  // for 30 s
        Play(std::string(WITH_TOKENS) + "; call parts/ToTitle.txt");
        EXPECT_EQ(Save().mp_eventMPRecords.Get("Event_Fair"), fails ? 70 : 0);
        World::Run(fails ? 60 : 0);
        EXPECT_EQ(Save().mp_eventMPRecords.Get("Event_Fair"), 0);  // it is known now
        EXPECT_TRUE(IAPManager::instance->IsInitialized());
        World::Shutdown();
    }
}

TEST(Schedule, AClockThatWasWrongForAWhileTakesNoTokens) {
    Play(R"(prepare saves/AfterActOne.json; prepare {"mp_eventMPRecords": {"Event_Harvest": 70}}; call parts/ToTitle.txt; home)");
    Play("set clock 2025-08-20T12:00:00; app blur; app focus; run 5; save mp_eventMPRecords/Event_Harvest_0 0");  // the season before
    Play("set clock 2025-09-20T12:00:00; app blur; app focus; run 5; save mp_eventMPRecords/Event_Harvest 70");
}

TEST(Schedule, APassAddsToTokensThatWereEarnedBeforeItWasRead) {
    Publish(std::string("{") + ReplaceAll(FAIR, R"("Type": 2)", R"("mpType": 2)") + "}");
    const std::string pass =
        R"("outbox": [{"kind": "PassEnd", "key": "MonthlyPassA", "what": ")" + ToText(DateTime(2025, 9, 20).Milliseconds()) + "\"}]";
    Play("prepare saves/AfterActOne.json; prepare {\"mp_eventMPRecords\": {\"NotKnownYet\": 20}, " + pass + "}");
    Play(R"(call parts/ToTitle.txt; save mp_eventMPRecords {"Event_Fair":30})");
}

// The network is back before the player has answered the box that asks to connect again.
TEST(Schedule, NothingEndsWhileTheClockIsNotSet) {
    Publish(std::string("{") + FAIR + "}");
    Play(std::string(WITH_TOKENS) + "; call parts/ToTitle.txt; home; set offline true; app blur; run 1; app focus; run 3");
    ASSERT_FALSE(FirebaseUtility::IsClockSet());
    const IAPManager& shop = *IAPManager::instance;
    TitleViewMenuManager::instance->ReadServerAgain();  // as after a run
    Play("run 3; set offline false; run 10");
    EXPECT_EQ(shop.currDropEvents.size(), 1u);
    GameManager::instance->CheckIfInternetBack();
    Play("run 10");
    EXPECT_TRUE(FirebaseUtility::IsClockSet());
    EXPECT_EQ(shop.currDropEvents.size(), 1u);
    EXPECT_EQ(Save().mp_eventMPRecords.Get("Event_Fair"), 70);
}

TEST(Schedule, AChangedEventIsShownAnewWithinTheHour) {
    constexpr const char* SALE =
        R"({"Sale": {"EventKey": "Event_Sale", "StartDate": "2025-09-01T00:00:00", "EndDate": "2025-09-{0}T00:00:00",
        "ShopUIs": [{"keyString": "EventMPStoreButton", "targetParent": 0}]}})";
    Publish(ReplaceAll(SALE, "{0}", "20"));
    Play("prepare saves/AfterActOne.json; call parts/ToTitle.txt; home; until EventMPStoreButton(Clone) 0");
    Publish(ReplaceAll(SALE, "{0}", "12"));
    Play("app blur; set clock 2025-09-10T14:00:00; app focus; run 5; until EventMPStoreButton(Clone) 0");
    EXPECT_EQ(IAPManager::instance->eventBases.back()->EndDate, DateTime(2025, 9, 12));
}

TEST(Schedule, TheSeasonsEventsBeginOneAfterTheOther) {
    Play("prepare saves/MidGame.json; press StartButton 20; until TitleViewMenuManager 30; run 3; home");
    const auto buttons = [] {
        std::string shown;
        for (const char* event : {"EventMPStoreButton_Market", "SpiderMiniGameEventButton", "EventMPStoreButton_Harvest",
                                  "RaidBossEventButton", "BossLoopEventButton"})
            shown += Object::FindAnywhere(std::string(event) + "(Clone)") ? "+" : "-";
        return shown;
    };
    const std::pair<int, const char*> days[] = {{1, "+----"}, {2, "++---"}, {4, "+++--"}, {7, "++++-"}, {11, "+++++"}};
    for (const auto& [day, shown] : days) {
        Play("app blur; set clock " + DateTime(2025, 9, 9).AddDays(day).AddHours(12).ToText() + "; app focus; run 5; follow");
        EXPECT_EQ(buttons(), shown) << "on day " << day;
    }
}

TEST(Schedule, DrawsCountOnUntilTheirPickUpIsKnownToBeOver) {
    const std::string pools = ReplaceAll(FirebaseUtility::GetEventKey(), "/Event", "/PickUpPool");
    constexpr const char *UNREADABLE = R"({"StartDate": 5})", *LAST_MONTH = "1754000000000", *NEXT_YEAR = "1770000000000";
    struct Case {
        const char *operators, *lastSeen;
        std::size_t kept;
    };
    for (const Case& each : {Case{UNREADABLE, LAST_MONTH, 1}, Case{"null", NEXT_YEAR, 1}, Case{"null", LAST_MONTH, 0}}) {
        OperatorWrite(pools + "/Slip", each.operators);
        Play(R"(prepare saves/AfterActOne.json; prepare {"iap_drawCounts": {"Minion-7-2025-09-01": 49}, "lastMissionUpdate": )" +
             std::string(each.lastSeen) + "}; call parts/ToTitle.txt");
        EXPECT_EQ(Save().iap_drawCounts.size(), each.kept) << each.operators << each.lastSeen;
        World::Shutdown();
    }
}

TEST(Schedule, ANewWeekOpensTheTokenStoreAnewAndBringsItsPickUps) {
    Play("prepare saves/AfterActOne.json; call parts/ToTitle.txt; save mp_recordID 09-11-2025");
    Save().mp_purchaseRecord["Minion_4_1_0"] = 1;
    const auto& pools = IAPManager::instance->pickUpDrawDatas.at(LuckyDrawPool::Type::Minion);
    const auto nextWeeks = pools.at(1);
    EXPECT_TRUE(nextWeeks->isNotAvailable);
    Play("app blur; set clock 2025-09-15T08:00:00; app focus; run 0.1; save mp_recordID 09-18-2025; save mp_purchaseRecord {}");
    EXPECT_EQ(pools, std::vector{nextWeeks});
    EXPECT_FALSE(nextWeeks->isNotAvailable);
    Play("set clock 2025-10-01T00:00:00; run 8; save mp_recordID 10-02-2025");
    for (const auto& [type, offered] : IAPManager::instance->pickUpDrawDatas) EXPECT_EQ(offered.size(), 2u);
}

}  // namespace
