#include "game/actions/explosives/RemoteBomb.h"

#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/explosives/RemoteBombController.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/enemies/Boss.h"

namespace game {

REGISTER(RemoteBomb);
REGISTER(RemoteBombArrow);
REGISTER(RemoteBombController);

namespace {

Ref<SummonControllerWithRemoteBomb> BombListsOf(const Ref<Character>& owner) {
    return owner && owner->actionManager ? owner->actionManager->GetComponent<SummonControllerWithRemoteBomb>() : nullptr;
}

}  // namespace

// --- The arrow ---

void RemoteBombArrow::Init(const Ref<CharactorAction>& action) {
    AccArrow::Init(action);
    canLeaveBomb = true;
    summonController = BombListsOf(Owner());
    if (!summonController) Log::Error("character must carry 'SummonControllerWithRemoteBomb'in actionManager gameObject!");
    else if (storedInSummonController) summonController->Add(Ref<RemoteBombArrow>(this));
}

void RemoteBombArrow::Hide() {
    if (summonController) std::erase(summonController->bombArrows, Ref<RemoteBombArrow>(this));
    AccArrow::Hide();
}

void RemoteBombArrow::OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool applyPassive) {
    if (canLeaveBomb && !explosed && summonController) Mark(damagable->_character());
    AccArrow::OnHitOpponent(damagable, repelFrom, applyPassive);
}

Ref<Object> RemoteBombArrow::BombFor(int stacks) const {
    const auto index = static_cast<std::size_t>(stacks);
    if (index < BombPrefab.size() && BombPrefab[index]) return BombPrefab[index];
    return BombPrefab.empty() ? nullptr : BombPrefab.front();
}

void RemoteBombArrow::Mark(const Ref<Character>& unit) {
    Ref<RemoteBombController> marker = unit->GetComponent<RemoteBombController>();
    if (!marker) {
        marker = unit->object->AddComponent<RemoteBombController>();
        marker->BombExistFX = BombExistFX;
        marker->ExplodeWhenEnemyDied = ExplodeWhenEnemyDied;
        marker->BombPrefab = BombFor(1);
        marker->from = characterAction;
        marker->RandomPositionRange = randomPositionRange;
        marker->Init();
    } else if (unit.As<Boss>() || marker->bombAmount < MaxBombAmount) {
        marker->BombPrefab = BombFor(++marker->bombAmount);
    }
    summonController->Add(marker);
}

void RemoteBombArrow::Describe(Fields& f) {
    AccArrow::Describe(f);
    FIELDS(BombExistFX, ExplodeWhenEnemyDied, BombPrefab, MaxBombAmount, storedInSummonController, randomPositionRange);
}

// --- What sticks ---

void RemoteBombController::Init() {
    if (!SpawnedFX) SpawnedFX = TakeFromPoolUnder(BombExistFX, object);
}

void RemoteBombController::HideEffect() {
    const Ref<Object> effect = std::exchange(SpawnedFX, nullptr);
    if (effect && effect->Parent() == object) ReturnToPool(effect);
}

void RemoteBombController::RemoveBomb() {
    HideEffect();
    Destroy(Ref<Component>(this));
}

void RemoteBombController::SpawnBomb(bool forceExplode) {
    HideEffect();
    if (!BombPrefab) return Log::Error("BombPrefab missing!");
    const glm::vec3 offset = RandomPositionRange > 0 ? ActionUtility::RandomInSquare(RandomPositionRange) : glm::vec3(0);
    const Ref<RemoteBomb> bomb = TakeFromPool(BombPrefab, object->Position() + offset)->GetComponent<RemoteBomb>();
    if (const Ref<SummonControllerWithRemoteBomb> lists = BombListsOf(from->character)) lists->Add(bomb);
    bomb->instantExpo = forceExplode || ExplodeWhenEnemyDied;
    bomb->Init(from);
    bomb->bulletSingleActionRate *= static_cast<float>(bombAmount);  // in time: no blast comes before the next frame
    RemoveBomb();
}

// --- The bomb ---

void RemoteBomb::OnCreate() {
    ExplodeArrow::OnCreate();
    initSingleActoinRate = bulletSingleActionRate;
}

void RemoteBomb::Init(const Ref<CharactorAction>& action) {
    bulletSingleActionRate = initSingleActoinRate;
    ExplodeArrow::Init(action);
}

void RemoteBomb::ForceExplosion() {
    if (explosion) return;
    LeaveList();
    if (!object->Active()) return;
    if (OnHitCheckCurrentAtk) damage = characterAction->actionValue;
    explosion = StartRoutine(Explosion(nullptr));
}

void RemoteBomb::Hide() {
    LeaveList();
    ExplodeArrow::Hide();
}

void RemoteBomb::LeaveList() {
    if (const Ref<SummonControllerWithRemoteBomb> lists = BombListsOf(Owner())) std::erase(lists->bombs, Ref<RemoteBomb>(this));
}

void RemoteBomb::Describe(Fields& f) {
    ExplodeArrow::Describe(f);
    FIELDS(OnHitCheckCurrentAtk);
}

}  // namespace game
