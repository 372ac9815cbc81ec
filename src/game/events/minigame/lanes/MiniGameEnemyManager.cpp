#include "game/events/minigame/lanes/MiniGameEnemyManager.h"

#include "engine/motion/Animator.h"
#include "game/events/minigame/MiniGameManager.h"
#include "game/events/minigame/lanes/MiniGameEnemy.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(MiniGameEnemyManager);

void MiniGameEnemyManager::OnCreate() {
    instance = this;
    MaxEnemyAmount = static_cast<int>(SpawnPoints.size()) / 2 - 1;
    const glm::vec3 along = glm::normalize(SlotOf(0, MiniGameEnemy::LEFT) - SlotOf(1, MiniGameEnemy::LEFT));
    const float turn = glm::degrees(std::acos(std::clamp(glm::dot(along, object->Forward()), -1.f, 1.f)));
    InitRotation = {RotationOf({0, turn, 0}), RotationOf({0, -turn, 0})};
}

glm::vec3 MiniGameEnemyManager::SlotOf(int row, int lane) const { return SpawnPoints.at(2 * row + lane)->Position(); }

MiniGameEnemyManager::Kind MiniGameEnemyManager::KindFor(float chance, bool canSummonDragon) const {
    if (difficulty == DRAGON && !canSummonDragon)
        return chance <= MiniGameEnemyTypes.at(SPIDER).SpawnProbability.at(SHELLED) ? SPIDER : SHELLED;
    float sum = 0;
    for (int kind = 0; kind <= difficulty; ++kind) {
        sum += MiniGameEnemyTypes.at(kind).SpawnProbability.at(difficulty);
        if (chance <= sum) return static_cast<Kind>(kind);
    }
    return SPIDER;
}

void MiniGameEnemyManager::StartGameSummon() {
    constexpr int KNOWN_ROWS = 2;  // every game begins alike
    difficulty = MiniGameManager::instance->Difficulty;
    ClearAllEnemies();
    for (int row = 0; row < MaxEnemyAmount; ++row) {
        const Ref<MiniGameEnemy> enemy = Summon(row < KNOWN_ROWS ? SPIDER : KindFor(Random::Value(), /*canSummonDragon=*/true));
        if (row < KNOWN_ROWS) enemy->queue = MiniGameEnemy::RIGHT;
        Place(enemy, row);
    }
    Front()->object->SetActive(false);
}

void MiniGameEnemyManager::SummonNewEnemy() {
    Place(Summon(KindFor(Random::Value(), MiniGameManager::instance->canSummonDragon)), MaxEnemyAmount);
}

Ref<MiniGameEnemy> MiniGameEnemyManager::Summon(Kind kind) {
    const MiniGameEnemyType& type = MiniGameEnemyTypes.at(kind);
    const Ref<MiniGameEnemy> enemy = PoolingManager::instance->GetGameObject(type.Prefab, object)->GetComponent<MiniGameEnemy>();
    enemy->object->SetActive(true);
    enemy->Score = type.Score;
    enemy->Init();
    return enemy;
}

void MiniGameEnemyManager::Place(const Ref<MiniGameEnemy>& enemy, int row) {
    enemy->EscapeExit = EscapeExit.at(enemy->queue);
    enemy->object->SetPosition(SlotOf(row, enemy->queue));
    enemy->object->SetRotation(InitRotation.at(enemy->queue));
    currEnemies.push_back(enemy);
}

void MiniGameEnemyManager::MoveEnemies(float speed) {
    for (int row = 0; row < std::ssize(currEnemies); ++row) currEnemies[row]->WalkTo(SlotOf(row, currEnemies[row]->queue), speed);
}

void MiniGameEnemyManager::RemoveCurrentEnemy(float velocityMultiplier) {
    constexpr float OUTWARDS = 8, BACKWARDS = 2;  // metres
    const Ref<MiniGameEnemy> enemy = Front();
    currEnemies.erase(currEnemies.begin());
    if (enemy->CurrentState == MiniGameEnemy::State::Run) return;
    const glm::vec3 away{enemy->queue == MiniGameEnemy::RIGHT ? OUTWARDS : -OUTWARDS, 0, -BACKWARDS};
    enemy->StartRoutine(enemy->Throw(SlotOf(0, enemy->queue) + away, Random::Range(MinThrowAngle, MaxThrowAngle), velocityMultiplier));
}

void MiniGameEnemyManager::SetAnimationPace(float pace) {
    for (const Ref<MiniGameEnemy>& enemy : currEnemies) enemy->EnemyAnimator->speed = enemy->InitAnimatorSpeed * pace;
}

void MiniGameEnemyManager::ClearAllEnemies() {
    currEnemies.clear();
    object->DestroyChildren();
}

void MiniGameEnemyManager::MiniGameEnemyType::Describe(Fields& f) { FIELDS(Prefab, Score, SpawnProbability); }

void MiniGameEnemyManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(MiniGameEnemyTypes, EscapeExit, SpawnPoints, MinThrowAngle, MaxThrowAngle);
}

}  // namespace game
