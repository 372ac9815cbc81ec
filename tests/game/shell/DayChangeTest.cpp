#include <gtest/gtest.h>

#include "game/Managers.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/ReferenceAssets.h"

using namespace game;

namespace {

// The counter of stamina refills tells whether the daily resets have run.
constexpr int USED = 1, FRESH = 3;

class DayChange : public testing::Test {
protected:
    Managers managers;
    Ref<GameManager> game = GameManager::instance;
    Ref<PlayerSaveDataManager> saves = PlayerSaveDataManager::instance;

    void SetUp() override {
        PlayerSaveDataManager::data = std::make_shared<PlayerSaveData>();
        FirebaseUtility::serverAdditionSecond = 0;
    }
    // Begins the game at this time, with the last check at another.
    void Begin(const DateTime& now, const DateTime& last) {
        DateTime::SetClock(now);
        Save().lastMissionUpdate = last.Milliseconds();
        Save().s_todayGetStaminaCount = USED;
        game->InitTimer();
    }
};

TEST_F(DayChange, ResetsOnceForEachNewDay) {
    Save().m_redeemRecords.assign(15, 7);
    Save().sl_todayQuestCounts["Forest"] = 2;
    Begin(DateTime(2026, 3, 2, 10), DateTime(2026, 3, 1, 22));
    EXPECT_EQ(Save().s_todayGetStaminaCount, FRESH);
    EXPECT_EQ(Save().tm_todayEventTreasureCount, 1);
    EXPECT_TRUE(Save().sl_todayQuestCounts.empty());
    EXPECT_EQ(Save().m_redeemRecords, (std::vector<int>{0, 0, 0, 0, 7, 7, 7, 7, 7, 0, 7, 7, 0, 0, 7}));
    EXPECT_EQ(Save().lastMissionUpdate, DateTime(2026, 3, 2, 10).Milliseconds());

    Save().s_todayGetStaminaCount = USED;
    game->SetUpChangeDayTimer();
    EXPECT_EQ(Save().s_todayGetStaminaCount, USED);
}

TEST_F(DayChange, ComesAtMidnightWhateverTheTimeScale) {
    Begin(DateTime(2026, 3, 1, 23, 59, 59, 500), DateTime(2026, 3, 1));
    Time::scale = 0;
    World::Run(0.4);
    EXPECT_EQ(Save().s_todayGetStaminaCount, USED);
    World::Run(0.2);
    EXPECT_EQ(Save().s_todayGetStaminaCount, FRESH);
}

TEST_F(DayChange, WaitsForAClockThatIsSet) {
    FirebaseUtility::serverAdditionSecond = FirebaseUtility::NOT_SYNCHRONISED;
    const DateTime last(2026, 3, 1, 12);
    Begin(DateTime(2026, 3, 2, 10), last);
    EXPECT_EQ(Save().s_todayGetStaminaCount, USED);
    EXPECT_EQ(Save().lastMissionUpdate, last.Milliseconds());
    FirebaseUtility::serverAdditionSecond = 0;
    game->SetUpChangeDayTimer();
    EXPECT_EQ(Save().s_todayGetStaminaCount, FRESH);
}

TEST_F(DayChange, EndsLentMinionsAndSaysSo) {
    const auto assets = Instantiate(Content::GetTemplate("ReferenceAssets"))->GetComponent<ReferenceAssets>();
    Object::Create("party")->AddComponent<PartyViewController>();
    const struct {
        int id, level, cards;
        const char* entry;
        int levelAfter, cardsAfter;
    } cases[] = {
        // -1: no entry
        {1, 9, 3, "4|03-01-2026", 4, 3},           // back to the level it had
        {2, 9, 3, "-1|02-28-2026", 0, 2},          // won meanwhile: a card becomes the minion
        {3, 9, 0, "-1|02-28-2026", -1, -1},        // it goes
        {4, 9, 3, "4|03-02-2026", 9, 3},           // tomorrow
        {5, 9, 3, "4|soon", 9, 3},                 // no date: it stays
        {6, 9, 3, "nonsense", 9, 3},               // nor this
        {7, 9, 3, "4|2026-03-01T00:00:00", 4, 3},  // as an older version has stored it
    };
    for (const auto& minion : cases) {
        Save().p_minionLevels[minion.id] = minion.level;
        Save().p_minionCards[minion.id] = minion.cards;
        Save().p_timeLimitMinions[minion.id] = minion.entry;
    }
    DateTime::SetClock(DateTime(2026, 3, 1, 8));
    game->CheckResourceExpire();
    for (const auto& minion : cases) {
        EXPECT_EQ(Save().p_minionLevels.Get(minion.id, -1), minion.levelAfter) << minion.id;
        EXPECT_EQ(Save().p_minionCards.Get(minion.id, -1), minion.cardsAfter) << minion.id;
        EXPECT_EQ(Save().p_timeLimitMinions.contains(minion.id), minion.levelAfter == 9) << minion.id;
    }
    World::Frame();
    EXPECT_EQ(assets->MessageBoxContainer->ChildCount(), 4);
}

TEST_F(DayChange, EndsLentEquipment) {
    Instantiate(Content::GetTemplate("ReferenceAssets"));
    Object::Create("party")->AddComponent<PartyManager>();
    Object::Create("equipment")->AddComponent<EquipmentViewController>();
    for (const int id : {1, 2}) (Save().eq_equipments[id] = std::make_shared<Equipment>())->ID = id;
    Save().eq_timeLimitEquipments = {{1, "03-01-2026"}, {2, "03-02-2026"}, {3, "02-01-2026"}};
    DateTime::SetClock(DateTime(2026, 3, 1, 8));
    game->CheckResourceExpire();
    EXPECT_FALSE(Save().eq_equipments.contains(1));
    EXPECT_TRUE(Save().eq_equipments.contains(2));
    EXPECT_FALSE(Save().eq_timeLimitEquipments.contains(1));
    EXPECT_TRUE(Save().eq_timeLimitEquipments.contains(2));
    EXPECT_TRUE(Save().eq_timeLimitEquipments.contains(3));  // not owned any more: skipped
}

}  // namespace
