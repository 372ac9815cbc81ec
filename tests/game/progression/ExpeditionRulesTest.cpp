#include <gtest/gtest.h>

#include "../Managers.h"
#include "engine/text/Translations.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/data/tables/Tables.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/progression/expeditions/ExpeditionCell.h"
#include "game/progression/expeditions/ExpeditionDatabase.h"
#include "game/progression/expeditions/ExpeditionScriptableObject.h"

using namespace game;

namespace {

using Tag = MinionScriptData::Tag;
constexpr int PIP = 1, BURR = 2, WICK = 3, DOT = 13, BARLEY = 14, MIDGE = 15, CLOD = 16, PUDDLE = 17;

struct ExpeditionRules : testing::Test {
    ExpeditionRules() {
        Managers::Make<PartyManager>()->expeditionDatabase = table;
        Save().ex_tutored = true;
        Save().ex_todayCount = 0;
    }

    // Rows of these priorities, with IDs from 0.
    void Author(const std::vector<int>& priorities) {
        for (const int priority : priorities) {
            const auto row = std::make_shared<ExpeditionScriptableObject>();
            row->ID = table->m_data.Size();
            row->Priority = priority;
            row->UnlockedAtLevel = {0};
            table->m_data.Set(row->ID, row);
        }
        table->FillPool();
    }

    Managers managers;
    std::shared_ptr<ExpeditionDatabase> table = std::make_shared<ExpeditionDatabase>();
};

TEST_F(ExpeditionRules, ADayGivesEachOpenRowOnceByPriorityAndQuota) {
    Author({0, 0, 0, 1, 1, 2, 2, 2, 3, 4});
    table->m_data[7]->UnlockedAtLevel = {5};
    table->m_data[5]->Probability = 0;
    std::vector<int> priorities;
    for (int id; (id = table->AssignNewExpedition(false)) >= 0;) priorities.push_back(table->m_data[id]->Priority);
    EXPECT_EQ(priorities, (std::vector{0, 1, 1, 2, 2, 3, 4}));
    EXPECT_EQ(Save().ex_expeditionsOrder[3], 6) << "the unlikely one comes when nothing else is left";
    EXPECT_EQ(Save().ex_expeditionsOrder[4], 5);
    EXPECT_EQ(Save().ex_todayCount, 7);
}

TEST_F(ExpeditionRules, ABrokenBoardIsMended) {
    Author({0, 1, 1, 1, 1, 2, 3, 4});
    for (const int id : {1, 2, 3, 77}) (Save().ex_expeditions[id] = std::make_shared<Expedition>())->ExpeditionID = id;
    FirebaseUtility::serverAdditionSecond = 0;  // sets the game's clock
    Save().ex_expeditions[2]->StartExpedition();
    Save().ex_expeditions[3]->Started = true;
    Save().ex_expeditionsOrder = {1, 1, 9, 77};
    Save().ex_locked = 7;
    table->PrepareBoard();
    const std::vector<int>& order = Save().ex_expeditionsOrder;
    ASSERT_EQ(order.size(), 6u);
    EXPECT_EQ(std::vector(order.begin(), order.begin() + 3), (std::vector{3, 2, 1})) << "completed, running, waiting";
    EXPECT_FALSE(Save().ex_expeditions.contains(77));
    EXPECT_EQ(Save().ex_locked, 3);

    Save().ex_tutored = false;
    table->PrepareBoard();
    EXPECT_TRUE(Save().ex_expeditions.empty());
    EXPECT_EQ(Save().ex_todayCount, -1);
}

TEST_F(ExpeditionRules, TheDayEndsWithItsLastAssignment) {
    Author({0, 1, 1, 1, 1, 2, 3, 4});
    Save().ex_todayCount = 97;
    table->PrepareBoard();
    EXPECT_EQ(Save().ex_expeditions.size(), 2u);
}

TEST(ExpeditionTime, PriceAndText) {
    for (const auto& [seconds, gems] : {std::pair{0, 1}, {1, 1}, {90, 2}, {1741, 30}, {1800, 30}, {1860, 31}, {8 * 3600, 480}})
        EXPECT_EQ(Expedition::FastDonePrice(seconds), gems) << seconds;
    EXPECT_EQ(ExpeditionCell::TimeSpanText(4 * 3600 + 59), "04:00:59");
    EXPECT_EQ(ExpeditionCell::TimeSpanText(28 * 3600), "1.04:00:00");
}

TEST_F(ExpeditionRules, CurrenciesRoundToEvenAndGrowWithTheAct) {
    Author({0});
    ExpeditionScriptableObject& row = *table->m_data[0];
    row.GemMultiplier = 2.5f;
    row.RubyMultiplier = 3.5f;
    const Expedition::Rewards rewards = Expedition::GetCurrencyReward(row, 0);
    ASSERT_EQ(rewards.size(), 2u);
    EXPECT_EQ(rewards[0]->firstValue, 2);
    EXPECT_EQ(rewards[1]->firstValue, 4);

    row.UnlockedAtLevel = {1, 2, 6};
    for (const auto& [level, paid] : {std::pair{0, 1}, {16, 2}, {55, 2}, {119, 6}}) {
        Save().normal_level = level;
        EXPECT_EQ(row.Level(), paid) << level;
    }
}

TEST_F(ExpeditionRules, BonusTagsRaiseCurrenciesAndDrops) {
    Author({0});
    ExpeditionScriptableObject& row = *table->m_data[0];
    row.CoinMultiplier = 2;
    row.BonusTag = {{Tag::Mage, 2}, {Tag::Healer, 1}};
    row.MinionReward = Tables::Find<LevelDropRateScriptableObject>("Loot_Expedition_Friends");
    row.MinionDropBonus = 0.5f;
    struct Case {
        std::array<int, 4> team;
        double coins, cards;  // on average
    };
    for (const Case& c :
         {Case{{PIP, BURR, DOT, WICK}, 975, 0.5}, {{PIP, BURR, MIDGE, WICK}, 1121, 0.7}, {{PIP, BARLEY, MIDGE, WICK}, 1267, 0.9}}) {
        constexpr int CLAIMS = 4000;
        Expedition expedition;
        expedition.AssignedMinions = c.team;
        double coins = 0, cards = 0;
        for (int i = 0; i < CLAIMS; ++i) {
            const Expedition::Rewards rewards = expedition.GetReward(0);
            coins += rewards.at(0)->firstValue;
            cards += static_cast<double>(rewards.size() - 1);
        }
        EXPECT_NEAR(coins / CLAIMS, c.coins, 10);
        EXPECT_NEAR(cards / CLAIMS, c.cards, 0.03);
    }
}

TEST_F(ExpeditionRules, TheAutomaticChoiceTakesTheWeakestWhoFit) {
    Author({0});
    ExpeditionScriptableObject& row = *table->m_data[0];
    Save().p_minionLevels = {{PUDDLE, 0}, {WICK, 1}, {PIP, 0}, {BURR, 5}, {DOT, 0}, {BARLEY, 0}, {MIDGE, 2}, {CLOD, 0}};
    Save().p_usingMinion[0] = PIP;
    (Save().ex_expeditions[9] = std::make_shared<Expedition>())->AssignedMinions[2] = BARLEY;
    struct Case {
        ExpeditionScriptableObject::Requirements required, bonus;
        std::vector<int> team;
    };
    for (const Case& c : {Case{{}, {}, {DOT, CLOD, MIDGE, BURR}},
                          {{{Tag::Mage, 2}}, {{Tag::Female, 1}}, {MIDGE, PUDDLE, DOT, CLOD}},
                          {{{Tag::Mage, 1}}, {{Tag::Male, 1}, {Tag::Ranger, 1}}, {PUDDLE, BURR, DOT, CLOD}},
                          {{{Tag::Healer, 1}}, {{Tag::Ranger, 1}}, {BURR, DOT, CLOD, MIDGE}}}) {
        row.RequireTag = c.required;
        row.BonusTag = c.bonus;
        EXPECT_EQ(row.AutoFillMinion(), c.team);
    }
}

TEST_F(ExpeditionRules, EveryAuthoredRowHasANameAndATeamThatCanMeetAllItsWishes) {
    for (const auto& minion : PartyManager::instance->minionDatabase->datas) Save().p_minionLevels[minion->ID] = 0;
    for (const auto& row : Tables::Get<ExpeditionDatabase>()->m_data) {
        EXPECT_TRUE(Translations::Has("Exped_" + std::to_string(row->ID))) << row->key;
        const std::vector<int> team = row->AutoFillMinion();
        EXPECT_EQ(row->CheckFulFill(team, /*checkRequire=*/true), std::ssize(row->RequireTag)) << row->key;
        EXPECT_EQ(row->CheckFulFill(team, /*checkRequire=*/false), std::ssize(row->BonusTag)) << row->key;
    }
}

}  // namespace
