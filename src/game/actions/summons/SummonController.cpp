#include "game/actions/summons/SummonController.h"

#include "game/actions/core/ActionManager.h"
#include "game/actions/explosives/RemoteBomb.h"
#include "game/actions/explosives/RemoteBombController.h"
#include "game/actions/marks/LauraMark.h"
#include "game/combat/extentions/DamageExtentions.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/control/input/PuppetSkillSystem.h"

namespace game {

REGISTER(SummonController);
REGISTER(SummonControllerWithRemoteBomb);

namespace {

// A copy of the living entries, last first: what is done to one may change the list.
template <class T> std::vector<Ref<T>> LastFirst(const std::vector<Ref<T>>& list) {
    std::vector<Ref<T>> living(list.rbegin(), list.rend());
    std::erase(living, nullptr);
    return living;
}

// Lists it once, as the newest, for the pool hands out the same objects again and again; what is gone is dropped.
template <class T> void ListOnce(std::vector<Ref<T>>& list, const Ref<T>& entry) {
    std::erase_if(list, [&](const Ref<T>& listed) { return !listed || listed == entry; });
    list.push_back(entry);
}

}  // namespace

Ref<Character> SummonController::Owner() const { return GetComponentInParent<Character>(); }

// --- Sons ---

void SummonController::Add(const Ref<Character>& son) {
    ListOnce(sons, son->actionManager);
    son->object->AddComponent<SummonClear>()->summonController = this;
    son->summonedBy = Owner();
}

Ref<ActionManager> SummonController::GetRandomSon() {
    std::erase(sons, nullptr);
    return sons.empty() ? nullptr : sons[static_cast<std::size_t>(Random::Range(0, static_cast<int>(sons.size())))];
}

void SummonController::ShareTarget(ActionManager& son) const {
    const Ref<Character> owner = Owner();
    son.character->currTarget = owner->currTarget;
    son.targetCachedPosition = owner->actionManager->targetCachedPosition;
}

void SummonController::ForceTargetCast() {
    for (const Ref<ActionManager>& son : LastFirst(sons)) ShareTarget(*son);
}

void SummonController::ForceSonCast(int action) {
    const Ref<Character> owner = Owner();
    std::erase(sons, nullptr);
    if (sons.empty() && owner->group)
        for (const Ref<Character>& member : owner->group->characters)
            if (member && member->GetComponent<PuppetSkillSystem>()) sons.push_back(member->actionManager);
    for (const Ref<ActionManager>& son : LastFirst(sons)) {
        if (son->character->isDying) continue;
        ShareTarget(*son);
        son->ForceCast(owner->currTarget, action);
    }
}

void SummonController::KillSons() {
    for (const Ref<ActionManager>& son : LastFirst(std::exchange(sons, {}))) son->character->Death(/*isFall=*/false);
}

// --- Projectiles ---

void SummonController::Add(const Ref<Projectile>& projectile) { ListOnce(projectiles, projectile); }

void SummonController::HideProjectiles() {
    for (const Ref<Projectile>& projectile : LastFirst(projectiles))
        if (projectile->IsOutFor(Owner())) projectile->Destory();
}

std::vector<Ref<LauraMark>> SummonController::Marks() const {
    std::vector<Ref<LauraMark>> marks;
    for (const Ref<Projectile>& projectile : projectiles)
        if (const Ref<LauraMark> mark = projectile.As<LauraMark>(); mark && mark->IsOutFor(Owner())) marks.push_back(mark);
    return marks;
}

void SummonController::HideMarks() {
    for (const Ref<LauraMark>& mark : Marks()) mark->HideMark();
    std::erase_if(projectiles, [](const Ref<Projectile>& projectile) { return bool(projectile.As<LauraMark>()); });
}

void SummonController::Describe(Fields& f) {
    Component::Describe(f);
    CALLS(KillSons, ForceTargetCast, ForceSonCast, HideProjectiles);
}

// --- Remote bombs ---

void SummonControllerWithRemoteBomb::Add(const Ref<RemoteBombController>& marker) {
    if (!std::ranges::count(bombControllers, marker)) ListOnce(bombControllers, marker);
}
void SummonControllerWithRemoteBomb::Add(const Ref<RemoteBombArrow>& arrow) { ListOnce(bombArrows, arrow); }
void SummonControllerWithRemoteBomb::Add(const Ref<RemoteBomb>& bomb) { ListOnce(bombs, bomb); }

void SummonControllerWithRemoteBomb::ForceRemoteBombExplode() {
    for (const Ref<RemoteBombController>& marker : LastFirst(bombControllers))
        if (marker->IsActive()) marker->SpawnBomb(/*forceExplode=*/true);
    if (!RemoveControllerDelay) RemoveControllerDelay = StartRoutine(RemoveControllersLater());
}

Routine SummonControllerWithRemoteBomb::RemoveControllersLater() {
    co_await Seconds(0.3);
    RemoveControllers();
}

void SummonControllerWithRemoteBomb::RemoveControllers() {
    for (const Ref<RemoteBombController>& marker : LastFirst(std::exchange(bombControllers, {}))) marker->RemoveBomb();
}

void SummonControllerWithRemoteBomb::onDeathRemoveAll(const Ref<Object>& markRepositionPoint) {
    RemoveControllers();
    if (!markRepositionPoint) HideMarks();
    for (const Ref<LauraMark>& mark : Marks()) mark->Reposition(markRepositionPoint->Position());
    for (const Ref<RemoteBomb>& bomb : LastFirst(std::exchange(bombs, {})))
        if (bomb->IsOutFor(Owner())) bomb->onDeathHide();
    for (const Ref<RemoteBombArrow>& arrow : LastFirst(bombArrows))
        if (arrow->IsOutFor(Owner())) arrow->canLeaveBomb = false;
}

void SummonControllerWithRemoteBomb::Describe(Fields& f) {
    SummonController::Describe(f);
    CALLS(ForceRemoteBombExplode);
}

}  // namespace game
