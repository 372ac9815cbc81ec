// Everything that items, sets and potentials give, seen at work in a fight.
#include <gtest/gtest.h>

#include <set>

#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/motion/Animator.h"
#include "engine/text/Translations.h"
#include "game/Managers.h"
#include "game/MapStage.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/HeroGroup.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/equipment/EquipmentAbilityDatabase.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/EquipmentSet.h"
#include "game/run/items/PotionItem.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/PoolingManager.h"

using namespace game;

namespace {

// What an ability promises more of.
enum class More {
    Attack,
    Health,
    Haste,
    Stride,
    Crits,
    CritDamage,
    Defence,
    Push,
    SkillPower,
    SPRate,
    Potions,
    CloseCover,
    ShotCover,
    MinionAttack,
    MinionHealth,
    MinionHaste,
    MinionShotCover,
    Experience,
    Coins,
    Revival,
    Friends,
    // These show only while blows fall.
    Damage,
    Healing,
    Absorbing,
    Stunning,
    Slowing,
    Lifebuoys,
};

const std::map<std::string, More> PROMISES{
    {"Worn_Attack", More::Attack},
    {"Worn_Might", More::Attack},
    {"Worn_Oak", More::Attack},
    {"Worn_Health", More::Health},
    {"Worn_Haste", More::Haste},
    {"Worn_Sweep", More::Haste},
    {"Worn_Stride", More::Stride},
    {"Worn_Luck", More::Crits},
    {"Worn_OwlEye", More::Crits},
    {"Worn_Daredevil", More::CritDamage},
    {"Worn_Stony", More::Defence},
    {"Worn_Heave", More::Push},
    {"Worn_Focus", More::SkillPower},
    {"Worn_Kindle", More::SkillPower},
    {"Worn_Hex", More::SkillPower},
    {"Worn_SoftBoiled", More::SPRate},
    {"Worn_Sweeten", More::Potions},
    {"Worn_Birthday", More::Experience},
    {"Worn_Padding", More::CloseCover},
    {"Worn_Needleproof", More::ShotCover},
    {"Worn_Shade", More::MinionShotCover},
    {"Worn_Purr", More::MinionAttack},
    {"Worn_Hurry", More::MinionHaste},
    {"Worn_Decoy", More::MinionHealth},
    {"Worn_Oarfish", More::Friends},
    {"Worn_Lattern", More::Friends},
    {"Worn_Scorch", More::Damage},
    {"Worn_Sting", More::Damage},
    {"Worn_Crackle", More::Damage},
    {"Worn_Thunder", More::Damage},
    {"Worn_Seeds", More::Damage},
    {"Worn_Fist", More::Damage},
    {"Worn_ToyCar", More::Damage},
    {"Worn_Dew", More::Healing},
    {"Worn_Seconds", More::Healing},
    {"Worn_Shell", More::Absorbing},
    {"Worn_Flurry", More::Absorbing},
    {"Worn_Flatten", More::Stunning},
    {"Worn_Lifebuoy", More::Lifebuoys},
    {"Set_Wayfarer_Pace", More::Stride},
    {"Set_Wayfarer_Heart", More::MinionHealth},
    {"Set_Bramble_Bark", More::CloseCover},
    {"Set_Bramble_Thorns", More::Damage},
    {"Set_Miner_Grit", More::Defence},
    {"Set_Miner_Seam", More::Coins},
    {"Set_Frost_Wool", More::ShotCover},
    {"Set_Frost_Bite", More::Slowing},
    {"Set_Squire_Rations", More::MinionHealth},
    {"Set_Squire_Drill", More::MinionAttack},
    {"Set_Squire_Oath", More::Revival},
};

// Alder and Pip on an empty map.
class WornTest : public testing::Test {
protected:
    Managers managers;
    WornTest() {
        Managers::Make<PoolingManager>();
        MakeMapStage();
        PlaceEmptyMap();
        QuestManager::instance->HPBarPrefab = Content::GetTemplate("HPBar");
        party = PartyManager::instance;
        group = InputController::instance->players;
        Save().t_tutorialPhase = 1;
        Save().p_usingMinion[0] = 1;
        Save().p_minionLevels[1] = 0;
    }

    // As after a defeat, when all are there at once.
    void Arrive() {
        party->ReInitPlayerSnake();
        World::Run(1);
        hero = party->SpawnedHero;
    }

    Ref<PartyManager> party;
    Ref<HeroGroup> group;
    Ref<Hero> hero;
};

TEST_F(WornTest, EveryAbilityOfEquipmentHasItsPromiseAndItsText) {
    std::set<std::shared_ptr<AbilityScriptableObject>> given;
    for (const auto& item : party->equipmentDatabase->data) {
        given.insert(item->abilities.begin(), item->abilities.end());
        given.insert(item->baseAbilities.begin(), item->baseAbilities.end());
    }
    for (const auto& set : party->equipmentSetDatabase->data) given.insert(set->SetAbilities.begin(), set->SetAbilities.end());
    for (const auto& pool : party->equipmentAbilityDatabase->data)
        for (const EquipmentAbilityPoolItem& potential : pool->abilities) given.insert(potential.ability);
    given.erase(nullptr);
    for (const auto& ability : given) {
        EXPECT_TRUE(PROMISES.contains(ability->key)) << ability->key;
        EXPECT_EQ(ability->GetTranslatedDesc(true, false).find(" 0%"), std::string::npos) << ability->key;
    }
}

TEST_F(WornTest, EveryItemCanBeWornAtItsBest) {
    Arrive();
    const auto strength = [this] { return hero->Final(BuffType::Attack) * hero->Final(BuffType::MaxHP); };
    const float bare = strength();
    for (const auto& definition : party->equipmentDatabase->data) {
        if (definition->Part > Equipment::Part::Accessories || definition->SkinOnly) continue;
        SCOPED_TRACE(definition->key);
        const int id = party->AddEquipment(definition->ID, static_cast<int>(Equipment::Rare::Mythic), "", 0, 1);
        Equipment& item = *Save().eq_equipments.at(id);
        item.DecoUpgrade(/*save=*/false);
        Save().GetCurrEquippings()[0] = id;
        Save().eq_skinSetting[1].resize(10);
        Arrive();
        EXPECT_GE(std::ranges::count_if(item.abilities, [](const auto& ability) { return bool(ability); }), Equipment::RARE_COUNT + 1);
        EXPECT_GT(strength(), bare);
        for (const VisualEquip& look : definition->visualEquips)
            EXPECT_NE(bool(hero->object->FindDeep(look.address + "(Clone)")), look.onlyDisplayInTitleView) << look.address;
        EXPECT_TRUE(Picture::Exists("EQIcon_" + std::to_string(definition->ID)));
        EXPECT_TRUE(Translations::Has("EQ_" + definition->Name + "_DES"));
    }
}

// It is his puppet that does the punching.
TEST_F(WornTest, OdosPuppetFightsWithWhatHeWears) {
    Save().h_leader = 6;
    Save().eq_skinSetting[6].resize(10);
    int slot = 0;
    for (const int item : {/*Nettle Whip*/ 61, /*Copper Ring*/ 2, /*Bramble Coat*/ 21, /*Tin Whistle*/ 44})
        Save().GetCurrEquippings()[slot++] = party->AddEquipment(item, /*rareInt=*/4, "", 0, 1);
    Arrive();
    const Ref<Character> puppet = group->characters.at(1);
    EXPECT_EQ(hero->passiveSkills.size(), 1u);
    EXPECT_EQ(puppet->passiveSkills, hero->passiveSkills);
    EXPECT_LT(hero->Final(BuffType::MeleeAttackReceiveRate), 1);
    EXPECT_EQ(puppet->Final(BuffType::MeleeAttackReceiveRate), hero->Final(BuffType::MeleeAttackReceiveRate));
    EXPECT_GT(hero->Final(BuffType::ActionSpeed), 1);
    EXPECT_NEAR(puppet->charAnim->GetFloat("speedMulti"), hero->Final(BuffType::ActionSpeed) + /*the whistle's*/ 0.18f, 1e-4);
}

class WornAbility : public WornTest, public testing::WithParamInterface<std::pair<const std::string, More>> {
protected:
    float Measure(More what) {
        const Ref<Character> minion = group->characters.at(1);
        switch (what) {
            case More::Attack: return hero->Final(BuffType::Attack);
            case More::Health: return hero->Final(BuffType::MaxHP);
            case More::Haste: return hero->Final(BuffType::ActionSpeed);
            case More::Stride: return hero->Final(BuffType::MovingSpeed);
            case More::Crits: return hero->Final(BuffType::Crit);
            case More::CritDamage: return hero->Final(BuffType::CritDamage);
            case More::Defence: return hero->Final(BuffType::Defense);
            case More::Push: return hero->Final(BuffType::Repel);
            case More::SkillPower: return hero->Final(BuffType::SkillPower);
            case More::SPRate: return hero->Final(BuffType::SPRate);
            case More::Potions: return hero->Final(BuffType::PotionEffect);
            case More::CloseCover: return 1 / hero->Final(BuffType::MeleeAttackReceiveRate);
            case More::ShotCover: return 1 / hero->Final(BuffType::RangeAttackReceiveRate);
            case More::MinionAttack: return minion->Final(BuffType::Attack) / hero->Final(BuffType::Attack);
            case More::MinionHealth: return minion->Final(BuffType::MaxHP);
            case More::MinionHaste: return minion->Final(BuffType::ActionSpeed) / hero->Final(BuffType::ActionSpeed);
            case More::MinionShotCover: return 1 / minion->Final(BuffType::RangeAttackReceiveRate);
            case More::Experience: return group->groupInGameExpBuff;
            case More::Coins: return group->dropRateDict.at("Item_Coin");
            case More::Revival: return 1 / group->groupReviveBuff;
            case More::Friends: return FriendsAfterABlow();
            default: return Fight()[what];
        }
    }

    // Those whom equipment calls don't get up again in a run, so nothing may fell them.
    float FriendsAfterABlow() {
        constexpr float DEADLY = 1e5f;
        World::Run(1.1);  // who has just come can't be hurt
        const std::vector<Ref<Character>> members = group->characters;
        for (std::size_t i = 2; i < members.size(); ++i)
            members[i]->ITakeDamage(Side::Enemy, DEADLY, DamageKind::Melee, 0, /*showText=*/false, /*ignoreImmune=*/false);
        World::Run(1);
        return static_cast<float>(group->characters.size());
    }

    // The hero, alone and without chance in his blows, trades them with a foe who neither falls nor moves.
    std::map<More, float> Fight() {
        constexpr int SECONDS = 40, FRAMES = 50;
        constexpr float PLENTY = 1e5f, BLOW = 2;
        group->characters.at(1)->actionManager->actions.front()->action->actionRange = 0;
        hero->actionManager->attackFloatingRate = 0;
        hero->InitProperty(BuffType::Crit, 0);
        hero->immuneTimer = 0;
        const Ref<Enemy> foe = EnemyGenerateManager::instance->SummonNewEnemy(hero->object->Position() + glm::vec3(0, 0, 1.5f),
                                                                              Content::GetTemplate("TrainingDummy"), /*elite=*/false);
        foe->InitProperty(BuffType::MaxHP, PLENTY);
        foe->InitProperty(BuffType::RepelResist, 0);
        foe->HP = PLENTY;
        std::map<More, float> seen;
        for (int second = 0; second < SECONDS; ++second) {
            const float half = hero->HP = hero->Final(BuffType::MaxHP) / 2;
            hero->ITakeDamage(Side::Enemy, BLOW, DamageKind::Melee, 0, /*showText=*/false, /*ignoreImmune=*/true);
            const float afterBlow = hero->HP;
            for (int frame = 0; frame < FRAMES; ++frame) {
                World::Frame();
                seen[More::Stunning] += foe->stunTimer > 0;
                seen[More::Slowing] += foe->Final(BuffType::ActionSpeed) < 1;
            }
            seen[More::Absorbing] += afterBlow == half;
            seen[More::Healing] += hero->HP - afterBlow;
            seen[More::Lifebuoys] += static_cast<float>(FindAll<LifebuoyItem>().size());
        }
        seen[More::Damage] = PLENTY - foe->HP;
        foe->Death(/*isFall=*/false);
        World::Run(1);
        return seen;
    }
};

TEST_P(WornAbility, KeepsItsPromise) {
    const auto& [key, promise] = GetParam();
    Arrive();
    const float without = Measure(promise);
    Tables::Find<AbilityScriptableObject>(key)->ApplyEquipmentBuff(hero);
    for (const Ref<Character>& member : group->characters)
        for (int type = 0; type < BUFF_TYPE_COUNT; ++type) member->ReCalculateBuff(static_cast<BuffType>(type));
    World::Run(0.1);
    const float margin = promise == More::Damage ? 1.07f : 1.02f;  // a fight may hold one blow more than another
    EXPECT_GT(Measure(promise), without * margin);
}
INSTANTIATE_TEST_SUITE_P(, WornAbility, testing::ValuesIn(PROMISES), [](const auto& info) { return info.param.first; });

}  // namespace
