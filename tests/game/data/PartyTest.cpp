/*
 * Drives a party through spawning, joining, equipment, abilities, buffs and summoning on an empty
 * map, then checks final stats, group membership and logged errors. The fixture builds the
 * singletons, stage and map that a run expects. A test edits the save or the tables where it needs
 * to, calls Begin, and then looks at party->SpawnedHero and group->characters; the edits come
 * first because they must be in place when the party enters. World::Run moves simulated time on,
 * so checks of things that take time follow such a call.
 */
#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "engine/content/Content.h"
#include "game/LoggedErrors.h"
#include "game/Managers.h"
#include "game/MapStage.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/range/RangeAttack.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/extentions/BlockExtention.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/abilities/RandomSkillDatabase.h"
#include "game/data/equipment/HeroEquipmentPos.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/Tables.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/PoolingManager.h"
#include "game/shell/scenes/SceneController.h"

using namespace game;

namespace {

// A run on an empty map, with the player's party placed.
class PartyTest : public testing::Test {
protected:
    // Declared first, so it exists before the constructor body adds components and is destroyed
    // after the other members.
    Managers managers;
    PartyTest() {
        Object::Create("Pool")->AddComponent<PoolingManager>();
        Object::Create("Run")->AddComponent<QuestManager>()->HPBarPrefab = Content::GetTemplate("HPBar");
        Object::Create("Level")->AddComponent<LevelManager>();
        const Ref<InputController> input = Object::Create("Input")->AddComponent<InputController>();
        input->players = Object::Create("Players")->AddComponent<HeroGroup>();
        // The input controller and the fixture share this one HeroGroup, so tests see the same
        // members that the game moves.
        group = input->players;
        MakeMapStage();
        PlaceEmptyMap();
        party = PartyManager::instance;
        Save().t_tutorialPhase = 1;
    }
    void Begin(double seconds = 2) {
        party->InitPlayerSnake(false);
        World::Run(seconds);
    }
    float Final(const Ref<Character>& unit, BuffType type) { return unit->Final(type); }

    LoggedErrors errors;
    Ref<PartyManager> party;
    Ref<HeroGroup> group;
};

TEST_F(PartyTest, ComesIntoALevelOneByOne) {
    // Only the middle slot is filled, so the empty slots around it must be skipped and minion 1
    // still lands directly behind the leader.
    Save().p_usingMinion = {PartyManager::EMPTY_MINION_INDEX, 1, PartyManager::EMPTY_MINION_INDEX};
    Save().p_minionLevels[1] = 3;
    Begin();
    ASSERT_TRUE(party->SpawnedHero);
    EXPECT_EQ(GameManager::instance->currGameState, GameManager::GameState::Playing);
    EXPECT_LT(glm::distance(party->SpawnedHero->object->Position(), MapManager::instance->mapData->spawnPoint->Position()), 0.5f);
    EXPECT_EQ(group->characters.size(), 1u) << "there is no room yet";
    const Ref<HeroEquipmentPos> places = party->SpawnedHero->GetComponent<HeroEquipmentPos>();
    for (const EquipPos pos : {EquipPos::Weapon, EquipPos::Head, EquipPos::Chest, EquipPos::Shield, EquipPos::Face})
        EXPECT_TRUE(places->GetEquipmentTransform(pos)) << static_cast<int>(pos);

    // Six units forward leave room at the spawn point, and the waiting minion joins within the
    // next second.
    party->SpawnedHero->TeleportToPosition({0, 0, 6});
    World::Run(1);
    ASSERT_EQ(group->characters.size(), 2u);
    EXPECT_EQ(group->characters[1]->ID, 1);
    EXPECT_GT(Final(group->characters[1], BuffType::Attack), 4);
    EXPECT_EQ(errors.lines, std::vector<std::string>());

    party->ReInitPlayerSnake();  // after a defeat all are back at once
    World::Run(2);
    EXPECT_EQ(group->characters.size(), 2u);
    EXPECT_EQ(errors.lines, std::vector<std::string>());
}

TEST_F(PartyTest, WithoutALeaderGoesBackToTheTitle) {
    ExpectLog("no content Ref_Nobody");
    Scene::Define("TitleView_PlayerIconVersion", [](Scene&) {});
    // The leader's template is looked up as "Ref_" plus this name, so the renamed entry leads to
    // the missing content expected above.
    party->heroDatabase->datas[1]->Name = "Nobody";
    Begin();
    EXPECT_TRUE(Scene::Loaded("TitleView_PlayerIconVersion"));
}

TEST_F(PartyTest, WornItemsWorkInARun) {
    Begin();
    const float bare = Final(party->SpawnedHero, BuffType::Attack);
    // The slot stores what AddEquipment returns. The party is then set up again so that the hero
    // enters wearing the item. The flat bonus counts before the percentage: a bare attack of 10
    // would become (10 + 2) * 1.05 = 12.6.
    Save().GetCurrEquippings()[0] = party->AddEquipment(1, 0, "", 0, 1);  // attack 2, and 5 % more
    party->InitPlayerSnake(false);
    World::Run(2);
    EXPECT_NEAR(Final(party->SpawnedHero, BuffType::Attack), (bare + 2) * 1.05f, 0.01f);
}

TEST_F(PartyTest, EveryAbilityCanBePicked) {
    Begin();
    const auto table = Tables::Get<RandomSkillDatabase>();
    for (const std::size_t list : {0, 1})  // everybody's, and Alder's
        for (const auto& ability : table->abilitiesData[list].ability) ability->ApplyAbility(false, nullptr, false);
    World::Run(1);
    EXPECT_EQ(errors.lines, std::vector<std::string>());
    const Ref<Hero> hero = party->SpawnedHero;
    // The shares are added up before they are applied: 10 * 2.05 = 20.5. Multiplied one after
    // another they would give about 24.5.
    EXPECT_NEAR(Final(hero, BuffType::Attack), 10 * (1 + 0.25f + 0.15f + 0.1f + 0.55f), 0.01f);
    EXPECT_FLOAT_EQ(group->groupInGameExpBuff, 1.2f);
    EXPECT_FLOAT_EQ(group->groupReviveBuff, 0.8f);
    EXPECT_TRUE(hero->GetComponent<FaithBlock>());
    EXPECT_TRUE(hero->object->FindDeep("AbilityAction_ThornBurst(Clone)"));
}

TEST_F(PartyTest, RangedAttacksBounceFurtherEachTime) {
    Begin();
    // The attack hangs below the hero's object, where an ability applied to that hero can reach
    // it.
    const Ref<ScarlettSimpleRangeAttack> attack =
        Object::Create("bow", party->SpawnedHero->object)->AddComponent<ScarlettSimpleRangeAttack>();
    attack->actionRange = 10;
    attack->isOneHitButtet = true;
    const auto bounce = Tables::Find<AbilityScriptableObject>("BouncingArrows");
    // The same attack is used in both rounds, so the picks add up: two bounces more each time, at
    // a damage rate of 1 / (bounces + 1), which is 1/3 and then 1/5.
    for (const auto& [bounces, rate] : {std::pair(2, 1 / 3.f), {4, 1 / 5.f}}) {
        bounce->ApplyAbility(false, party->SpawnedHero, false);
        EXPECT_EQ(attack->bounceTime, bounces);
        EXPECT_FLOAT_EQ(attack->bounceDamageRate, rate);
        EXPECT_FLOAT_EQ(attack->bounceRange, 5);
    }
    Tables::Find<AbilityScriptableObject>("PiercingArrows")->ApplyAbility(false, party->SpawnedHero, false);
    EXPECT_FALSE(attack->isOneHitButtet);
}

TEST_F(PartyTest, BuffTablesReachWhomTheyName) {
    Save().p_usingMinion[0] = 1;
    Save().p_minionLevels[1] = 0;
    Begin();
    party->SpawnedHero->TeleportToPosition({0, 0, 6});
    World::Run(1);
    ASSERT_EQ(group->characters.size(), 2u);
    struct Case {
        const char* flags;
        bool leader, minion;
    };
    // With both toHeroBuff and toMinionBuff set, the leader alone gets the buff, and a table that
    // names nobody falls to the leader as well.
    for (const Case& c : {Case{R"("isTeamBuff": true)", true, true}, Case{R"("toHeroBuff": true, "toMinionBuff": true)", true, false},
                          Case{R"("toMinionBuff": true)", false, true}, Case{R"("isTeamBuffExcludeSelf": true)", true, true},
                          Case{R"("isTeamBuff": false)", true, false}}) {
        const auto script = std::make_shared<BuffScriptableObject>();
        FromJson("{" + std::string(c.flags) + R"(, "buff": {"buffName": "test", "stats": {"Armour": 7}}})", *script);
        // Measured anew in each round because earlier buffs stay on, although all are named
        // "test": by the end the leader has gained 4 * 7 = 28 and the minion 3 * 7 = 21.
        const float leader = Final(group->characters[0], BuffType::Armour), minion = Final(group->characters[1], BuffType::Armour);
        script->ApplyBuff(group, 0, nullptr, false);
        EXPECT_EQ(Final(group->characters[0], BuffType::Armour) - leader, c.leader ? 7 : 0) << c.flags;
        EXPECT_EQ(Final(group->characters[1], BuffType::Armour) - minion, c.minion ? 7 : 0) << c.flags;
    }

    // What heals minions every second must not strike the leader.
    const auto healing = std::make_shared<BuffScriptableObject>();
    FromJson(R"({"toMinionBuff": true, "buff": {"buffName": "healing", "healHPPeriod": 1, "stats": {"PeriodHeal": 0.02}}})", *healing);
    const Ref<Character> leader = group->characters[0];
    const float before = leader->HP;
    // A leader who is still immune after entering would hide a wrong hit, so the immunity is ended
    // first.
    leader->immuneTimer = 0;
    GameManager::instance->currGameState = GameManager::GameState::Playing;
    healing->ApplyBuff(group, 0, nullptr, false);
    World::Run(0.2);
    EXPECT_GE(leader->HP, before);
}

TEST_F(PartyTest, SummonedMinionsGoWithASummoningMinion) {
    Begin();
    const Ref<Object> pip = Content::GetTemplate("Ref_Pip");
    const Ref<Minion> first = party->SummonMinion({1, 0, 4}, pip, party->SpawnedHero);
    // The first minion is the summoner here, which makes a chain of hero, first, second. Removing
    // the hero's minions must leave the first alone; removing the first's must take the second.
    const Ref<Minion> second = party->SummonMinion({2, 0, 4}, pip, first);
    EXPECT_TRUE(second->isSummoned);
    EXPECT_EQ(group->characters.size(), 3u);
    party->RemoveLivingMinions(party->SpawnedHero);
    EXPECT_FALSE(first->isDying);
    party->RemoveLivingMinions(first);
    // The object may already be gone after the removal, so the reference is tested before isDying
    // is read.
    EXPECT_TRUE(!second || second->isDying);
}

}  // namespace
