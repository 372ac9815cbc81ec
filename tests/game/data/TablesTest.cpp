#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "engine/content/Content.h"
#include "engine/records/Files.h"
#include "engine/text/Translations.h"
#include "game/LoggedErrors.h"
#include "game/Managers.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/abilities/RandomSkillDatabase.h"
#include "game/data/equipment/EquipmentAbilityDatabase.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/EquipmentSet.h"
#include "game/data/party/PartyManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/MapLevelSetting.h"

using namespace game;

namespace {

class TablesTest : public testing::Test {
protected:
    Managers managers;
    LoggedErrors errors;
    Ref<PartyManager> party = Object::Create("Party")->AddComponent<PartyManager>();
};

TEST_F(TablesTest, AreWhole) {
    Tables::Get<EnemyDatabase>();
    const auto abilities = Tables::Get<RandomSkillDatabase>();
    EXPECT_EQ(errors.lines, std::vector<std::string>());
    for (const auto& [rarity, minions] : party->minionRarityDict) EXPECT_FALSE(minions.empty()) << static_cast<int>(rarity);
    EXPECT_EQ(abilities->Find(4, 2)->name, "Piercing Arrows");
    EXPECT_EQ(abilities->Find(4, 99), nullptr);

    for (const auto& item : party->equipmentDatabase->data)
        for (const VisualEquip& visual : item->visualEquips)
            for (const auto& hero : party->heroDatabase->datas)
                EXPECT_TRUE(Content::Exists(visual.KeyFor(hero->ID))) << visual.KeyFor(hero->ID);

    const auto expectText = [](const std::string& term) { EXPECT_TRUE(Translations::Has(term)) << term; };
    for (const auto& hero : party->heroDatabase->datas) expectText("C_" + hero->Name);
    for (const auto& minion : party->minionDatabase->datas) expectText("C_" + minion->Name);
    for (const auto& item : party->equipmentDatabase->data) expectText("EQ_" + item->Name);
    for (const HeroAbilitiesData& list : abilities->abilitiesData)
        for (const auto& ability : list.ability) {
            expectText("Abi_" + ability->name);
            expectText("Abi_" + ability->name + "_DES");
        }
}

TEST_F(TablesTest, GrowthAndPrices) {
    HeroScriptData hero;
    hero.Stats = {{BuffType::MaxHP, 100}, {BuffType::Attack, 10}};
    EXPECT_NEAR(UpgradeManager::CalculateHeroHP(hero, 10, 0, true, false), 320.5f, 0.01f);
    EXPECT_NEAR(UpgradeManager::CalculateHeroAttack(hero, 10, 0, true, true), 264.4f, 0.1f);
    EXPECT_EQ(UpgradeManager::GetHeroHPUpgradeString(hero, 0, 0), "200 <color=#00FF00>(+27)</color>");
    MinionScriptData minion;
    minion.Stats = hero.Stats;
    EXPECT_NEAR(UpgradeManager::CalculateHeroHP(minion, 0, 10, true, false), 975, 0.01f);
    for (const auto& [level, cost] : std::vector<std::pair<int, int>>{{0, 110}, {1, 311}, {10, 2140}})
        EXPECT_EQ(UpgradeManager::HeroLevelUpCostByLevel(level), cost);
    EXPECT_EQ(UpgradeManager::HeroLevelUpCostByLevel(140), UpgradeManager::HeroLevelUpCostByLevel(129));
    minion.rare = CharacterRarity::Rare;
    EXPECT_EQ(UpgradeManager::UpgradeBaseCards(minion, 9), 10);
    EXPECT_EQ(UpgradeManager::UpgradeBaseCards(minion, 10), 0);
    Save().p_minionLevels[1] = 5;
    EXPECT_FLOAT_EQ(UpgradeManager::MinionReliveTimeCalculate(1, 0), 30);
}

TEST_F(TablesTest, EquipmentPricesAndStats) {
    using Rare = Equipment::Rare;
    struct Case {
        int tree;
        Rare rare;
        int level, cost, stone, coin, dust, tokens;
    };
    for (const Case& c : {Case{1, Rare::Normal, 0, 60, 1, 100, 1, 0}, Case{1, Rare::Normal, 9, -1, -1, 100, 50, 0},
                          Case{1, Rare::Rare, 9, 5535, 10, 300, 52, 0}, Case{1, Rare::Epic, 10, 6151, 15, 900, 57, 5},
                          Case{205, Rare::Mythic, 0, 60, 1, 300, 20, 0}}) {
        Equipment item;
        item.dataTreeID = c.tree;
        item.rare = c.rare;
        item.level = c.level;
        EXPECT_EQ(item.UpgradeCost(), c.cost) << item.GetKey() << c.level;
        EXPECT_EQ(item.UpgradeStone(), c.stone);
        EXPECT_EQ(item.GetDismantleCoin(), c.coin);
        EXPECT_EQ(item.GetDismantleStone(), c.dust);
        EXPECT_EQ(item.GetDismantleMP(), c.tokens);
    }
    EXPECT_FLOAT_EQ(Equipment::CalculateValue(BuffType::Attack, 1, 0, Rare::Normal, false, true), 20);
    EXPECT_NEAR(Equipment::CalculateValue(BuffType::MaxHP, 1, 49, Rare::Mythic, true, false), 783.6f, 0.1f);
    EXPECT_EQ(Equipment::CalculateValue(BuffType::Attack, 1, 10, Rare::Normal, false, false), 0);
}

TEST_F(TablesTest, ItemsAreMadeFromTheirDefinition) {
    Save().eq_latestID = 10;
    for (const int taken : {11, 12}) Save().eq_equipments[taken] = std::make_shared<Equipment>();
    const int id = party->AddEquipment(1, 2, "", 5, 1);
    EXPECT_EQ(id, 13);
    Equipment& item = *Save().eq_equipments.at(id);
    EquipmentAbilityDatabase::DecoInitCheck(item);
    item.upgrade[0] = {99, 99};  // of a version with more pools
    item.Init(false);
    EXPECT_EQ(item.abilities.size(), 4u);  // those up to epic, and the slot's
    EXPECT_EQ(item.upgrade[0], (UpgradeDeco{13, 0}));
    EXPECT_FLOAT_EQ(item.baseProperties.GetTypeValue(BuffType::Attack), (0.125f * 5 + 0.6f) * 10);
    EXPECT_EQ(Save().eq_equipments.at(party->AddEquipment(1, 0, "12-31-2025", 0, 1))->level, 49);

    EXPECT_TRUE(party->IsEquipmentNew(id, false));
    EXPECT_FALSE(party->IsEquipmentNew(1, true));
    EXPECT_TRUE(party->IsEquipmentNew(2, true));
    EXPECT_EQ(Save().equipmentSeenRecord, "1|2");
}

TEST_F(TablesTest, PotentialsAreDrawnByTheirChances) {
    Equipment item;
    item.dataTreeID = 1;
    std::map<std::pair<int, int>, int> counts;
    for (int i = 0; i < 4000; ++i) {
        item.upgrade.clear();
        item.DecoUpgrade(false);
        ++counts[{item.upgrade.at(0).pool, item.upgrade.at(0).abilityNumber}];
    }
    EXPECT_NEAR((counts[{5, 0}]), 400, 90);  // fixed at a tenth; four others share the rest
    EXPECT_NEAR((counts[{0, 1}]), 900, 140);
    EXPECT_LE((counts[{0, 0}]), 2);  // what an empty slot stands for
}

TEST_F(TablesTest, SetsCountDifferentMembersOfTheirRarity) {
    const auto& set = party->equipmentSetDatabase->data[1];
    int slot = 0;
    for (const auto& [definition, rare] : std::vector<std::pair<int, int>>{{7, 1}, {7, 2}, {8, 0}, {9, 1}})
        Save().GetCurrEquippings()[static_cast<std::size_t>(slot++)] = party->AddEquipment(definition, rare, "", 0, 1);
    EXPECT_EQ(set->GetSetEquippingIndex(), 2);
    ASSERT_EQ(set->GetAvailableSetAbilities().size(), 1u);
    EXPECT_EQ(set->GetAvailableSetAbilities()[0]->name, "Wayfarer Pace");
    EXPECT_NE(set->GetDescription(true).find("<color=#00ff10>2 worn — The party walks 8% faster</color>"), std::string::npos)
        << set->GetDescription(true);
    EXPECT_EQ(set->GetDescription(false).find("<color=#00ff10>2 worn"), std::string::npos);
}

TEST_F(TablesTest, TextsOfItemsAndAbilities) {
    const std::string text = party->equipmentDatabase->data[1]->GetAbilityDescriptions(0, 0);
    EXPECT_TRUE(
        text.starts_with("Attack +<color=#00FF00>20</color>\n<color=#FFFFFF>Attack +<color=#00FF00>5%</color></color>\n<color=#666666>"))
        << text;
    EXPECT_NE(text.find("(from Mythic)</color>"), std::string::npos);
    AbilityScriptableObject ability;
    ability.name = "Sharp Edge";
    ability.buffScript = std::make_shared<BuffScriptableObject>();
    FromJson(R"({"buff": {"stats": {"Attack": 0.125}}})", *ability.buffScript);
    EXPECT_EQ(ability.GetTranslatedDesc(false, false), "Your attack grows by 12.5%.");
    ability.alsoGetInEquipment = true;
    EXPECT_EQ(ability.GetTranslatedDesc(true, true), "You start your runs with Sharp Edge.");
}

TEST_F(TablesTest, MinionsAreCollectedAndLent) {
    EXPECT_FALSE(party->AddMinionCards(3, 1));
    EXPECT_TRUE(party->AddMinionCards(3, 3));
    EXPECT_EQ(Save().p_minionCards.at(3), 3);
    Save().p_minionLevels[3] = 4;
    party->AddTimeLimitedMinion(3, "01-01-2026");
    party->AddTimeLimitedMinion(3, "02-01-2026");
    party->AddTimeLimitedMinion(3, "01-15-2026");
    EXPECT_EQ(Save().p_timeLimitMinions.at(3), "4|02-01-2026");
    EXPECT_EQ(Save().p_minionLevels.at(3), 10);
    party->AddTimeLimitedMinion(5, "01-01-2026");
    EXPECT_EQ(Save().p_timeLimitMinions.at(5), "-1|01-01-2026");
    EXPECT_EQ(Save().p_minionCards.at(5), 0);
}

TEST_F(TablesTest, LootFollowsItsShares) {
    const Ref<QuestManager> run = Object::Create("Run")->AddComponent<QuestManager>();
    const auto loot = Tables::Find<LevelDropRateScriptableObject>("Loot_Meadow");
    EXPECT_EQ(loot->RandomDropLoot(0.01f, 1, false)->type, LootData::Type::Equipment);
    EXPECT_EQ(loot->RandomDropLoot(0.035f, 1, false)->type, LootData::Type::Minion);
    EXPECT_FALSE(loot->RandomDropLoot(0.5f, 1, false));
    EXPECT_TRUE(loot->RandomDropLoot(0.99f, 1, true));  // the room owes one
    run->droppedCardCount = 12;
    EXPECT_FALSE(loot->RandomDropLoot(0, 2, true));
    EXPECT_TRUE(loot->RandomDropLoot(0, 3, false));                       // bosses drop on
    EXPECT_EQ(loot->GetDropMinionAndEquipmentList().front().data.ID, 6);  // an Epic card
}

// Faults are told with file, row and field; all else goes on.
TEST(BrokenTables, AreNamed) {
    ExpectLog("content/tables/");
    const std::string folder = Files::DataFolder() + "/content";
    Files::Write(
        folder + "/tables/heroes.json",
        R"({"Ann": {"ID": 1, "rare": "Shiny", "Stats": {"stats": {"MaxHP": 5}, "tim": 1}}, "Twin": {"ID": 1, "Stats": {"stats": {"MaxHP": 5}}},
            "Far": {"ID": 1e9, "Stats": {"stats": {"MaxHP": 5}}}})");
    Files::Write(folder + "/tables/abilities.json", R"({"Rage": {"type": "Buff", "buffScript": "Missing"}})");
    Content::SetFolder(folder);
    const LoggedErrors errors;
    const auto heroes = Tables::Get<HeroDatabase>();
    EXPECT_EQ(heroes->datas[1]->Name, "Ann");
    EXPECT_FALSE(heroes->datas[7]);
    EXPECT_EQ(Tables::Find<AbilityScriptableObject>("Rage")->name, "Rage");
    EXPECT_EQ(errors.lines,
              (std::vector<std::string>{"content/tables/heroes.json: Ann: rare: the name \"Shiny\" is unknown here",
                                        "content/tables/heroes.json: Ann: Stats.tim: there is no such field",
                                        "content/tables/heroes.json: Twin: ID: Ann has the same one",
                                        "content/tables/heroes.json: Far: ID: it must be 99999 or less",
                                        "content/tables/abilities.json: Rage: buffScript: there is no row Missing in the table buffs",
                                        "content/tables/abilities.json: Rage: buffScript: this type of ability needs one"}));
}

}  // namespace
