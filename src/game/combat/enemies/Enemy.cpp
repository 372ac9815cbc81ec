#include "game/combat/enemies/Enemy.h"

#include "engine/drawing/models/Model.h"
#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/text/Numbers.h"
#include "engine/views/widgets/Image.h"
#include "game/combat/enemies/EnemyFactory.h"
#include "game/control/enemies/BasicAI.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/EnemyGroup.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/EnemyDropScriptableObject.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/rooms/Room.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(Enemy);

void Enemy::Init() {
    HP = NEVER;
    shouldCachedRepelPosition = false;
    repelFlyingMin = 0.02f;
    Character::Init();
    if (!charAnim) Log::Info(object->name + " : No CharAnim");
}

// --- Level and size ---

namespace {

float EliteChance() {
    const Ref<LevelManager> run = LevelManager::instance;
    if (!run->currLevelData) return 0;
    const auto difficulty = static_cast<std::size_t>(LevelManager::DifficultyTier().value_or(ApplyLevel::Normal));
    const std::vector<float>& rates = run->currLevelData->eliteEnemyRates;
    return difficulty < rates.size() ? rates[difficulty] : 0;
}

}  // namespace

void Enemy::RandomLevel() {
    const float eliteChance = cannotElite ? 0 : EliteChance();
    level = LevelManager::instance->baseEnemyLevel + extraLevel;
    if (randomSize > 0) {
        const float spread = randomSize * 0.5f;
        float size = Random::Range(1 - spread, 1 + spread);
        const bool hasLearned = Save().t_tutorialPhase > 0;
        if ((eliteChance > Random::Value() && hasLearned) || isElite) {
            isElite = true;
            size = 2;
            HPBarYOffset += 80;  // over its head
        }
        object->SetLocalScale(object->LocalScale() * size);
        if (isElite) level = RoundToInt(static_cast<float>(level) * 1.5f);
        else if (size > 1.1f) ++level;
        else if (size < 0.9f && level > 0) --level;
    }
    isEliteRepel = isEliteRepel || isElite;
}

// --- Its bar ---

void Enemy::InitHpBar() {
    constexpr glm::vec4 RED{1, 0, 0, 1}, PURPLE{0.7f, 0, 0.8f, 1};
    InitHpBarGeneral();
    SetHPBarPosition(/*forceSet=*/true);
    if (GetComponent<EnemyFactory>()) isElite = true;
    if (HPBarFill) HPBarFill->color = isElite ? PURPLE : RED;
}

void Enemy::CheckStateAfterDamagedCore() {
    if (HP > 0 && (!HPBarFill || !OwnsHpBar())) InitHpBar();
    Character::CheckStateAfterDamagedCore();
}

// --- Its frame ---

void Enemy::BasicUpdate() {
    CheckFalling();
    ExternalForceApply();
    const bool isPaused = EnemyGenerateManager::instance && EnemyGenerateManager::instance->isEnemyPause;
    if (!isDying && !isPaused) DataUpdate();
}

void Enemy::DataUpdate() {
    Character::DataUpdate();
    SetWalkAnimation();
}

void Enemy::RefreshStat(BuffType type) {
    Character::RefreshStat(type);
    if (type == BuffType::MovingSpeed && agent) agent->speed = Final(type);
}

// --- Its death ---

void Enemy::Death(bool isFall) {
    if (isDying) return;
    if (QuestManager::instance) RewardKill();  // only a run has rewards
    const Ref<EnemyGroup> itsGroup = group.As<EnemyGroup>();
    Character::Death(isFall);
    if (itsGroup.IsSet()) ReportDeath(itsGroup);  // that of an inactive enemy is gone by now
    if (const Ref<BasicAI> ai = GetComponent<BasicAI>()) ai->DestoryAI();
}

void Enemy::RewardKill() {
    if (willDropItemWhenDeath) {
        DropCoin(Coins(), object->Position(), 0, 0);
        NormalEnemyDropItem(QuestManager::instance->CheckLevelFixedDrop());
    }
    QuestManager::instance->AddKillCount(this);
}

void Enemy::ReportDeath(const Ref<EnemyGroup>& itsGroup) {
    const Ref<Component> source = itsGroup->spawnedRoom;
    if (!source) return;
    if (itsGroup) itsGroup->object->SetParent(nullptr);
    if (const Ref<Room> room = source.As<Room>()) room->CheckRoomClear();
    if (const Ref<EnemyFactory> factory = source.As<EnemyFactory>()) factory->SpawnedMinionDied(this);
}

Routine Enemy::DeathIEnumerator(float time) {
    BlackenModel();
    co_await Seconds(time);
    PlayDeathEffect(ReferenceAssets::EnemyDeathEffectKey);
}

void Enemy::BlackenModel() {
    const Ref<Model> model = GetComponentInChildren<Model>();
    if (model) Tween::Value<float>(model, 0, 1, deathAnimationTime, [model](float share) { model->Tint({0, 0, 0, share}); });
}

void Enemy::Describe(Fields& f) {
    Character::Describe(f);
    FIELDS(willDropItemWhenDeath, isElite, cannotElite, enlarged, mustDropItemsCompletelyOverride, mustDropItems, randomSize, extraLevel,
           defaultNoHP);
}

}  // namespace game
