#include "game/actions/marks/MarkActions.h"

#include "game/actions/core/ActionManager.h"
#include "game/actions/summons/SummonPatterns.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/units/Character.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"

namespace game {

REGISTER(AttackMarkAction);
REGISTER(ZedMarkAction);
REGISTER(MarkLocationAction);

void AttackMarkAction::Cast(const Ref<Character>& target) {
    CharactorAction::Cast(target);
    if (!std::exchange(m_registered, true)) RegisterMark();
}

void AttackMarkAction::RegisterMark() {
    std::vector<Ref<CharactorAction>> heard;  // an action may stand in several situations
    for (const auto& situation : character->actionManager->actions) {
        if (!situation || !situation->action || std::ranges::count(heard, situation->action)) continue;
        heard.push_back(situation->action);
        situation->action->onDamagedAction.Add(this, [this](const Ref<IDamagable>& target, float damage) { MarkTarget(target, damage); });
    }
}

void AttackMarkAction::MarkTarget(const Ref<IDamagable>& target, float damage) { damaged[target] += damage; }
void AttackMarkAction::UnmarkTargets() { damaged.clear(); }

// --- ZedMarkAction ---

void ZedMarkAction::Cast(const Ref<Character>& target) {
    AttackMarkAction::Cast(target);
    m_activating = true;
}

void ZedMarkAction::MarkTarget(const Ref<IDamagable>& target, float damage) {
    if (!m_activating) return;
    AttackMarkAction::MarkTarget(target, damage);
    if (!burst) burst = StartRoutine(Burst());
}

Routine ZedMarkAction::Burst() {
    co_await Seconds(timer);
    m_activating = false;
    for (const auto& [unit, sum] : damaged)
        if (unit)
            unit->ITakeDamage(Ref<CharactorAction>(this), damageMultiplier * sum, DamageKind::None, 0, /*showText=*/true,
                              /*ignoreImmune=*/false);
    UnmarkTargets();
}

void ZedMarkAction::Describe(Fields& f) {
    AttackMarkAction::Describe(f);
    FIELDS(timer, damageMultiplier);
}

// --- MarkLocationAction ---

void MarkLocationAction::Cast(const Ref<Character>&) {
    if (marker) AddMarker();
    CharactorAction::Cast(character->currTarget);
}

// Those that went with their map, and those that the formation has given back to the pool.
void MarkLocationAction::ForgetLost() {
    std::erase_if(transforms, [this](const Ref<Object>& placed) {
        return !placed || (formationSummonSpell.IsReadable() && !std::ranges::count(formationSummonSpell->targetPoss, placed));
    });
}

void MarkLocationAction::AddMarker() {
    ForgetLost();
    if (std::ssize(transforms) > maxCount) {
        ReturnToPool(transforms.front());
        transforms.erase(transforms.begin());
    }
    const Ref<Object> placed = TakeFromPool(marker, character->object->Position(), character->object->Rotation());
    if (MapManager::instance && MapManager::instance->mapData) placed->SetParent(MapManager::instance->mapData->object);
    transforms.push_back(placed);
    if (formationSummonSpell) formationSummonSpell->targetPoss = transforms;
}

void MarkLocationAction::ClearList() {
    ForgetLost();
    for (const Ref<Object>& placed : std::exchange(transforms, {})) ReturnToPool(placed);
    if (formationSummonSpell) formationSummonSpell->targetPoss.clear();
}

void MarkLocationAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(formationSummonSpell, maxCount, marker);
    CALLS(ClearList);
}

}  // namespace game
