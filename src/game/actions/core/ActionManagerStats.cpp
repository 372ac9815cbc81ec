// A unit's stats when it enters play.
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/units/Minion.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/LevelManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

namespace {

// Difficult levels give their elites a power of their own.
void GiveHellAbility(const Ref<Enemy>& enemy) {
    if (!enemy || !enemy->isElite || ActionManager::GetLevelDifficulty() <= 4 || !LevelManager::instance || !ReferenceAssets::instance)
        return;
    const auto& abilities = ReferenceAssets::instance->HellRandomAbility;
    const int index = LevelManager::instance->GetHellAbailityIndex(enemy->enlarged);
    if (index >= 0 && index < static_cast<int>(abilities.size()) && abilities[index])
        abilities[index]->ApplyAbility(/*skipBasicRecalculate=*/false, enemy, /*oppositeSkill=*/false);
    enemy->actionManager->ResetAttackValue();  // a leap strikes with the value of its last update
}

}  // namespace

int ActionManager::GetLevelDifficulty() {
    switch (RunState::Mode()) {
        case GameMode::NightmareLevel: return 2;
        case GameMode::HellLevel:
        case GameMode::WorldEndLevel: return 5;
        case GameMode::DailyLevel:
        case GameMode::DescendedLevel:
        case GameMode::BuiltLevel: return LevelManager::instance ? LevelManager::instance->level : 0;
        default: return 0;
    }
}

void ActionManager::InitActionData(int level, bool skipInitAtk) {
    if (actionBelongs <= Side::Enemy) InitEnemyStats();
    else InitPartyStats(level, skipInitAtk);
    if (!skipInitAtk) ResetAttackValue();
    Inited = true;
    InitActionSituations();
    GiveHellAbility(character.As<Enemy>());
}

void ActionManager::InitEnemyStats() {
    const Ref<Enemy> enemy = character.As<Enemy>();
    enemy->RandomLevel();
    const auto& table = EnemyGenerateManager::instance ? EnemyGenerateManager::instance->enemyDatabase : nullptr;
    const std::shared_ptr<EnemyScriptData> row = table ? table->datas[enemy->ID] : nullptr;
    if (!row) {
        Log::Fault("no stats for the enemy " + enemy->object->name);
        return;
    }
    PropertyContainer& stats = row->Stats;
    const float itsLevel = static_cast<float>(enemy->level);
    const Ref<Boss> boss = enemy.As<Boss>();
    const bool isRaid = boss && RunState::IsRaid();
    float HP =
        stats.GetTypeValue(BuffType::MaxHP) * (row->HPUpgradeRate != 0 ? UpgradeManager::Growth(enemy->level, row->HPUpgradeRate) : 1);
    if (enemy->isElite) HP *= 2;
    const float defense = stats.GetTypeValue(BuffType::Defense) + row->DefenseUpgradeRate * itsLevel;
    if (defense < 999 && LevelManager::instance) HP *= std::pow(1.15f, static_cast<float>(LevelManager::instance->subLevel));
    enemy->InitProperty(BuffType::Defense, defense);
    enemy->InitProperty(BuffType::Armour, stats.GetTypeValue(BuffType::Armour) + row->ArmourUpgradeRate * itsLevel);
    enemy->InitProperty(BuffType::Attack,
                        stats.GetTypeValue(BuffType::Attack) * UpgradeManager::Growth(enemy->level, row->AttackUpgradeRate));
    for (BuffType type : {BuffType::Repel, BuffType::RepelResist, BuffType::RepelReduce, BuffType::MeleeAttackReceiveRate,
                          BuffType::RangeAttackReceiveRate})
        enemy->InitProperty(type, stats.GetTypeValue(type));
    enemy->InitProperty(BuffType::MaxHP, isRaid ? 3.4028235e37f : HP);
    enemy->HP = enemy->Final(BuffType::MaxHP);
    if (boss) boss->InitHpBar();  // switches its immunity and damage bands on
    character->onInitHPBar.Invoke();
}

void ActionManager::InitPartyStats(int level, bool skipInitAtk) {
    const bool isMinion = bool(character.As<Minion>());
    const bool isTrial = RunState::IsTrial();
    PartyManager& party = *PartyManager::instance;
    character->level = character->ignoreBuff ? 0 : level == -1 ? party.GetUnitLevel(character->ID, isMinion) : level;
    const std::shared_ptr<HeroScriptData> row =
        isMinion ? std::shared_ptr<HeroScriptData>(party.minionDatabase->datas[character->ID]) : party.heroDatabase->datas[character->ID];
    if (!row) {
        Log::Fault("no stats for " + character->object->name);
        return;
    }
    const int playerLevel = Save().pl_playerLevel;
    PropertyContainer& stats = row->Stats;
    const float HP = row->HPUpgradeRate != 0
                         ? UpgradeManager::CalculateHeroHP(*row, character->level, playerLevel, isTrial, /*forDisplay=*/false)
                         : stats.GetTypeValue(BuffType::MaxHP);
    const float worn = isMinion || isTrial ? 0 : party.heroEquipmentProperties.GetTypeValue(BuffType::Defense);
    character->InitProperty(BuffType::MaxHP, HP);
    for (BuffType type : {BuffType::RepelResist, BuffType::RepelReduce, BuffType::MeleeAttackReceiveRate, BuffType::RangeAttackReceiveRate})
        character->InitProperty(type, stats.GetTypeValue(type));
    character->InitProperty(BuffType::Defense, stats.GetTypeValue(BuffType::Defense) + worn);
    character->HP = character->Final(BuffType::MaxHP);
    character->shieldCapacity = character->shieldMaxCapacity * character->HP;
    character->InitProperty(BuffType::Armour, UpgradeManager::CalculateHeroArmour(*row, character->level, playerLevel));
    if (!skipInitAtk) {
        character->InitProperty(BuffType::Repel, stats.GetTypeValue(BuffType::Repel));
        character->InitProperty(BuffType::Attack,
                                UpgradeManager::CalculateHeroAttack(*row, character->level, playerLevel, isTrial, /*forDisplay=*/false));
        character->InitProperty(BuffType::Crit, basicCriticalRate);
        character->InitProperty(BuffType::CritDamage, basicCriticalDamage);
    }
    character->InitHpBar();
    character->onInitHPBar.Invoke();
    if (!isMinion && !QuestManager::instance) {
        character->buffs.clear();
        character->independentBuffs.clear();
        character->buffsMultipliers.clear();
    }
    DisplayRequireSP(currRequireSP);
}

void ActionManager::CopyDetailFrom(const Ref<Character>& from) {
    InitActionData(-1, /*skipInitAtk=*/true);
    for (BuffType type : {BuffType::MaxHP, BuffType::Attack, BuffType::Repel, BuffType::Crit, BuffType::CritDamage, BuffType::AttackRestore,
                          BuffType::HealByKilling, BuffType::MovingSpeed})
        CopySingleProperty(from, type, 1);
    ResetAttackValue();
}

void ActionManager::CopySingleProperty(const Ref<Character>& from, BuffType buffType, float multiplyValue) {
    character->CopyStatFrom(from, buffType, multiplyValue);
    if (buffType == BuffType::HealByKilling) character->isHealByKilling = from->isHealByKilling;
    if (buffType == BuffType::MaxHP) character->HP = character->Final(BuffType::MaxHP);
}

void ActionManager::ResetAttackValue() {
    for (std::size_t i = 0; i < actions.size(); ++i) {
        if (!actions[i]) Log::Error(character->object->name + " 's ActionManager has null action :" + std::to_string(i) + " Be Carefull ");
        else if (actions[i]->action) actions[i]->action->UpdateActionValue(actions[i]->SPPerCost > 0);
    }
}

}  // namespace game
