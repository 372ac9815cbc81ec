#include "game/control/enemies/EnemyGenerateManager.h"

#include "engine/motion/BehaviourTree.h"
#include "engine/navigation/Agent.h"
#include "engine/physics/Physics.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/enemies/EnemyFactory.h"
#include "game/combat/enemies/TreasureEnemy.h"
#include "game/control/enemies/BasicAI.h"
#include "game/control/groups/EnemyGroup.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/rooms/Room.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(EnemyGenerateManager, -10);  // after the party, before the run

namespace {

constexpr float FROZEN_IMMUNITY = 10;  // seconds

std::vector<Ref<Character>> LivingMembers(const std::vector<Ref<EnemyGroup>>& groups) {
    std::vector<Ref<Character>> living;
    for (const Ref<EnemyGroup>& group : groups)
        if (group)
            for (const Ref<Character>& member : group->characters)
                if (member && !member->isDying) living.push_back(member);
    return living;
}

// One of so many, and one more, from where the last batch ended. A tick may shorten the list.
void TickBatch(const EnemyGenerateManager::Trees& trees, std::size_t& next, std::size_t oneOf) {
    for (std::size_t left = trees.size() / oneOf + 1; left > 0 && !trees.empty(); --left) {
        if (next >= trees.size()) next = 0;
        if (const Ref<BehaviourTree> tree = trees[next++]) tree->Tick();
    }
}

void AnnounceBoss(const Ref<Boss>& boss, const Ref<EnemySpawnRoom>& room) {
    boss->isFinalForm = !room || room->IsLastWave();
    if (QuestManager::instance) QuestManager::instance->InitBoss(boss, boss->isFinalForm);
}

void StandOnGround(const Character& enemy) {
    if (!enemy.agent || enemy.agent->OnMesh()) return;
    if (const auto ground = Navigation::NearestPoint(enemy.object->Position(), 5)) enemy.agent->Warp(*ground);
}

}  // namespace

void EnemyGenerateManager::OnCreate() {
    instance = this;
    if (!enemyDatabase) enemyDatabase = Tables::Get<EnemyDatabase>();
}

// --- They come ---

void EnemyGenerateManager::NewEnemyInit(const Ref<Enemy>& enemy, const Ref<Component>& room, bool treasureEnemyCheckAvailable) {
    if (enemy->group) return Log::Info("????? " + enemy->object->Path());
    enemy->Init();
    const Ref<TreasureEnemy> treasure = enemy.As<TreasureEnemy>();
    const Ref<EnemySpawnRoom> spawnRoom = room.As<EnemySpawnRoom>();
    if (treasure && treasureEnemyCheckAvailable && spawnRoom && !treasure->CheckAvailable()) return spawnRoom->CheckRoomClear();

    isCheckingEmptyEnemy = true;
    JoinNewGroup(enemy, room);
    enemy->actionManager->InitActionData(-1, /*skipInitAtk=*/false);
    if (!treasure) {
        AddGroupOf(*enemy);
        for (const auto& ability : enemyApplyAbilities)
            ability->ApplyAbility(/*skipBasicRecalculate=*/false, enemy, /*oppositeSkill=*/false);
    }
    if (const Ref<BasicAI> ai = enemy->GetComponent<BasicAI>()) Schedule(*ai);
    if (!treasure) ApplySubLevelBuff(enemy);
    if (const Ref<Boss> boss = enemy.As<Boss>()) AnnounceBoss(boss, spawnRoom);
    StandOnGround(*enemy);
}

// The group takes the enemy's place under its parent: a room counts what is left of a wave by its children.
void EnemyGenerateManager::JoinNewGroup(const Ref<Enemy>& enemy, const Ref<Component>& room) {
    const Ref<EnemyGroup> group = Object::Create("EnemyGroup")->AddComponent<EnemyGroup>();
    group->spawnedRoom = room;
    group->object->SetParent(enemy->object->Parent());
    group->object->SetPosition(enemy->object->Position());
    if (room.As<EnemyFactory>()) enemy->isSummoned = true;
    if (const Ref<EnemyFactory> factory = enemy->GetComponent<EnemyFactory>()) factory->InitEnemies();
    enemy->object->SetParent(group->object);
    group->AddNewMember(enemy);
}

bool EnemyGenerateManager::AddGroupOf(const Character& enemy) {
    const Ref<EnemyGroup> group = enemy.group.As<EnemyGroup>();
    if (!group || std::ranges::count(enemyGroups, group) > 0) return false;
    enemyGroups.push_back(group);
    return true;
}

void EnemyGenerateManager::ApplySubLevelBuff(const Ref<Character>& enemy) {
    if (!LevelManager::instance) return;
    for (const std::shared_ptr<Buff>& buff : LevelManager::instance->SubLevelEnemyBuffs) {
        if (!buff) continue;
        buff->ReInitWhenApply(enemy);
        if (!enemy->CheckContainBuff(buff)) enemy->SetUpBuff(buff, nullptr, 0, /*forceStack=*/false, /*skipBasicRecalculate=*/false);
    }
}

Ref<Enemy> EnemyGenerateManager::SummonNewEnemy(const glm::vec3& pos, const Ref<Object>& original, bool elite) {
    const Ref<Enemy> enemy = Instantiate(original, pos, original->Rotation())->GetComponent<Enemy>();
    enemy->willDropItemWhenDeath = false;
    enemy->isElite = elite && !enemy->cannotElite;
    enemy->isSummoned = true;
    NewEnemyInit(enemy, nullptr, /*treasureEnemyCheckAvailable=*/false);
    return enemy;
}

bool EnemyGenerateManager::IsAvailablePoint(const glm::vec3& pos, const glm::vec3&) {
    return Physics::OverlapSphere(pos, 2, GENERATE_MASK).empty() && Navigation::HasGround(pos, 0.4f);
}

// --- Each frame ---

void EnemyGenerateManager::OnUpdate() {
    if (GameManager::instance->currGameState != GameManager::GameState::Playing) return;
    for (const Ref<EnemyGroup>& group : std::vector(enemyGroups))
        if (group) group->BasicUpdate();
    std::erase_if(enemyGroups, [](const Ref<EnemyGroup>& group) { return !group; });
    if (enemyGroups.empty() && isCheckingEmptyEnemy) {
        // Those that are left belong to units that live without counting, such as a treasure enemy in hiding.
        for (Trees* trees : {&AIPerFrame, &AINormal, &AILow}) std::erase_if(*trees, [](const Ref<BehaviourTree>& tree) { return !tree; });
        if (QuestManager::instance) QuestManager::instance->EatAllCoin();
    }
    for (const Ref<BehaviourTree>& tree : Trees(AIPerFrame))
        if (tree) tree->Tick();
}

// --- Thinking ---

void EnemyGenerateManager::Schedule(BasicAI& ai) {
    ai.StartUp();
    if (!ai.panda) return;
    if (ai.updatePriority == UpdatePriority::EachFrame) AIPerFrame.push_back(ai.panda);
    if (ai.updatePriority == UpdatePriority::Normal) AINormal.push_back(ai.panda);
    if (ai.updatePriority == UpdatePriority::Low) AILow.push_back(ai.panda);
    ai.panda->Tick();
}

void EnemyGenerateManager::OnStart() { StartRoutine(ThinkInTurns()); }

Routine EnemyGenerateManager::ThinkInTurns() {
    for (;;) {
        if (!AILow.empty()) {
            TickBatch(AILow, lowIndex, 15);
            co_await NextFrame();
        }
        if (!AINormal.empty()) {
            TickBatch(AINormal, normalIndex, 5);
            co_await NextFrame();
        }
        co_await NextFrame();
    }
}

void EnemyGenerateManager::ClearAIList() {
    for (Trees* trees : {&AIPerFrame, &AINormal, &AILow}) trees->clear();
}

// --- All at once ---

void EnemyGenerateManager::ForceRemoveEnemies() {
    for (const Ref<EnemyGroup>& group : std::vector(enemyGroups)) {
        if (!group) continue;
        // The group itself stays where its enemy came.
        if (const Ref<Character> enemy = group->Leader()) ShowEffect(ReferenceAssets::EnemyDeathEffectKey, enemy->object->Position());
        group->Destroy();
    }
}

void EnemyGenerateManager::StopAllSnake() {
    for (const Ref<Character>& enemy : LivingMembers(enemyGroups)) {
        if (enemy->agent) enemy->agent->speed = 0;
        enemy->immuneTimer += FROZEN_IMMUNITY;
    }
}

void EnemyGenerateManager::RestartAllSnake() {
    for (const Ref<Character>& enemy : LivingMembers(enemyGroups)) {
        if (enemy->agent) enemy->agent->speed = enemy->Final(BuffType::MovingSpeed);
        enemy->immuneTimer = std::max(enemy->immuneTimer - FROZEN_IMMUNITY, 0.f);
        if (const Ref<EnemyFactory> factory = enemy->GetComponentInChildren<EnemyFactory>()) factory->ActivateRespawnCoroutine();
    }
}

void EnemyGenerateManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(enemyApplyAbilities, isEnemyPause);
    CALLS(ForceRemoveEnemies);
}

}  // namespace game
