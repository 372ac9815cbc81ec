// How a unit finds its targets, keeps them and looks at them.
#include "engine/motion/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/text/Numbers.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/rooms/Room.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

struct ActionManager::Search {
    enum class Immune { None, NoMinions, All };  // which immune units count

    glm::vec3 centre{0};
    float radius = 0;
    Immune immune = Immune::None;
    bool needsSight = true;
    bool findsByParts = true;  // a collider anywhere below a unit counts
    float leash = NEVER;       // metres beyond the party's own range that one of its members reaches out
    float farthest = NEVER;    // metres from the searching unit to the middle of whom it finds
};

namespace {

template <class Test> Ref<Character> FirstUnitAround(const glm::vec3& centre, float range, int mask, Test&& matches) {
    for (const Ref<Collider>& collider : Physics::OverlapSphere(centre, range, mask))
        if (const Ref<Character> unit = collider->GetComponent<Character>(); unit && matches(unit)) return unit;
    return nullptr;
}

bool MayBePicked(const Ref<Character>& unit, bool canTargetImmune) {
    return unit->immuneTimer <= 0 || (canTargetImmune && !unit.As<Minion>());
}

Ref<Object> FindBesideRoom(const Ref<Object>& place, const std::string& path) {
    if (!place || place->name == path) return place;
    if (const Ref<Object> found = place->Child(path)) return found;
    for (int i = place->ChildCount() - 1; i >= 0; --i)
        if (const Ref<Object> found = place->Child(i)->Child(path)) return found;
    return nullptr;
}

}  // namespace

// --- Searches ---

bool ActionManager::HasObstruction(const Ref<Object>& target) const { return HasObstruction(object, target); }

bool ActionManager::HasObstruction(const Ref<Object>& from, const Ref<Object>& to) {
    return Physics::LineBlocked(from->Position() + ActionUtility::ABOVE_FLOOR, to->Position() + ActionUtility::ABOVE_FLOOR,
                                ReferenceAssets::COVER_LAYER);
}

Ref<Character> ActionManager::Nearest(const Search& search) {
    const Ref<HeroGroup> party = character->group.As<HeroGroup>();
    const glm::vec3 forward = character->object->Forward();
    Ref<Character> best;
    targetScore = NEVER;
    for (const Ref<Collider>& collider : Physics::OverlapSphere(search.centre, search.radius, layerMask)) {
        const Ref<Character> unit = search.findsByParts ? collider->GetComponentInParent<Character>() : collider->GetComponent<Character>();
        if (!unit || unit->isDying) continue;
        if (search.immune != Search::Immune::All && !MayBePicked(unit, search.immune == Search::Immune::NoMinions)) continue;
        const glm::vec3 place = unit->object->Position();
        if (party && glm::distance(place, party->object->Position()) - party->Sight() > search.leash) continue;
        if (DistanceTo(unit) >= search.farthest) continue;
        const float score = ActionUtility::DegreesBetween(forward, place - character->object->Position()) +
                            AIMING_DISTANCE_WEIGHT * glm::distance(place, object->Position());
        if (score >= targetScore || (search.needsSight && HasObstruction(unit->object))) continue;  // the ray last: it costs the most
        targetScore = score;
        best = unit;
    }
    return best;
}

Ref<Character> ActionManager::GetNearestOpponentInRange(float range, bool canTargetImmune, bool checkRayCast) {
    Search search{.centre = object->Position(), .radius = range, .needsSight = checkRayCast, .leash = range};
    if (canTargetImmune) search.immune = actionBelongs == Side::Enemy ? Search::Immune::NoMinions : Search::Immune::All;
    return Nearest(search);
}

// Only whom the action can strike: one whose rim alone comes near would keep the unit from those beside it.
Ref<Character> ActionManager::GetNearestOpponentInRange(const Ref<CharactorAction>& action, bool canTargetImmune) {
    const SituationRef measure = SituationAt(actions.size() > 1 ? 1 : 0);
    const float reach = measure && measure->action ? measure->action->actionRange : action->actionRange;
    Search search{.centre = object->Position(), .radius = action->actionRange, .findsByParts = false, .leash = reach + 1};
    search.farthest = action->actionRange;
    if (canTargetImmune) search.immune = Search::Immune::All;
    return Nearest(search);
}

Ref<Character> ActionManager::GetNearestOpponentInGroupRange(bool canTargetImmune) {
    if (!character->group) return nullptr;
    Search search{.centre = character->group->object->Position(), .radius = character->group->Sight()};
    if (canTargetImmune) search.immune = Search::Immune::All;
    return Nearest(search);
}

Ref<Character> ActionManager::GetOpponentInRange(float range, bool canTargetImmune) const {
    return GetLayerMaskInRange(range, layerMask, canTargetImmune);
}

Ref<Character> ActionManager::GetLayerMaskInRange(float range, int lm, bool canTargetImmune) const {
    return FirstUnitAround(object->Position(), range, lm,
                           [&](const Ref<Character>& unit) { return unit != character && MayBePicked(unit, canTargetImmune); });
}

Ref<Character> ActionManager::GetAllyInRange(float range, bool canTargetImmune) const {
    return GetLayerMaskInRange(range, actionBelongs > Side::Enemy ? CharactorAction::PARTY_MASK : CharactorAction::ENEMY_MASK,
                               canTargetImmune);
}

Ref<Character> ActionManager::GetHeroOpponentInRange(float range, bool) const {
    return FirstUnitAround(object->Position(), range, layerMask, [](const Ref<Character>& unit) { return !unit.As<Minion>(); });
}

Ref<Character> ActionManager::GetWeakestAllience() const {
    Ref<Character> weakest;
    for (const Ref<Character>& member : ActionUtility::GroupMembers(character)) {
        if (member->isDying || Approximately(member->HP, member->Final(BuffType::MaxHP))) continue;
        if (!weakest || member->HP < weakest->HP) weakest = member;
    }
    return weakest;
}

Ref<Character> ActionManager::GetPlayerCharacter() const { return character->group ? character->group->Leader() : nullptr; }

// --- The current target ---

float ActionManager::DistanceTo(const Ref<Character>& other) const {
    return glm::distance(other->object->Position(), character->object->Position());
}

void ActionManager::ShowTargetRing(bool isShown) const {
    const Ref<Character> target = character->currTarget;
    if (actionBelongs != Side::Hero || !target || !target->stateEffectControl) return;
    if (isShown) target->stateEffectControl->DisplayEnemyRing();
    else target->stateEffectControl->HideEnemyRing();
}

void ActionManager::AimAt(const Ref<Character>& target) {
    if (character->currTarget == target) return;
    ShowTargetRing(false);
    character->currTarget = target;
    ShowTargetRing(true);
}

void ActionManager::SetNearestTarget(float radius) {
    AimAt(GetNearestOpponentInRange(radius, /*canTargetImmune=*/true, /*checkRayCast=*/true));
}

void ActionManager::UpdateCurrentTarget(bool forcePanda) {
    if ((operatedByPanda && !forcePanda) || character->stunTimer > 0 || !character->isReady || character->isDying) return;
    const Ref<Character> target = character->currTarget;
    const bool keepsImmune = currPlayingAction && currPlayingAction->action && currPlayingAction->action->canTargetImmune;
    if (target && (target->isDying || (target->immuneTimer > 0 && !keepsImmune))) AimAt(nullptr);
    CheckNextTargetSwitch();
    if (!character->currTarget) BackToIdle();
}

void ActionManager::CheckNextTargetSwitch() {
    if (!currPlayingAction || !currPlayingAction->action) return;
    const Ref<Character> target = character->currTarget;
    const float range = currPlayingAction->action->actionRange;
    const bool isInRange = target && DistanceTo(target) < range;
    switch (currPlayingAction->condition) {
        case Condition::OpponentInRange:
        case Condition::OnAttackReal: {
            if (isInRange) return;
            const SituationRef first = SituationAt(0);
            const float radius = first && first->action ? first->action->actionRange : range;
            return AimAt(GetNearestOpponentInRange(radius, /*canTargetImmune=*/false, /*checkRayCast=*/true));
        }
        case Condition::AllianceHPFall: return AimAt(GetWeakestAllience());
        case Condition::OpponentInGroupRange: {
            const Ref<CharacterGroup> group = character->group;
            if (isInRange && group && glm::distance(target->object->Position(), group->object->Position()) < range + group->Sight()) return;
            return AimAt(GetNearestOpponentInGroupRange(/*canTargetImmune=*/false));
        }
        default: return;
    }
}

void ActionManager::UpdateCachedPosition() {
    if (character->currTarget && !isLockingRotation) targetCachedPosition = character->currTarget->object->Position();
}

// --- Looking ---

Ref<Object> ActionManager::FindLookTransform(const std::string& lookAt) const {
    if (lookAt.empty()) return character->currTarget ? character->currTarget->object : nullptr;
    const Ref<Room> room = QuestManager::instance ? QuestManager::instance->currBlockingRoom : nullptr;
    if (!room) return nullptr;
    if (const Ref<Object> found = FindBesideRoom(room->object->Parent(), lookAt)) return found;
    if (const Ref<Object> found = object->Root()->Child(lookAt)) {
        Log::Warning(
            "LookTargetBehavior - successfully found target reference. but there's a performance issue.\n"
            "Please place the look target transform under the enemy room as a child.");
        return found;
    }
    const Ref<Character> leader = InputController::Leader();
    if (leader && leader->object->name == lookAt) return leader->object;  // the party doesn't stand below the map
    Log::Error("LookTargetBehavior - can't find target reference.");
    return nullptr;
}

void ActionManager::LookUpdate(const std::string& lookAt, float rotationSpeed) { LookUpdate(lookAt, rotationSpeed, 0); }

void ActionManager::LookUpdate(const std::string& lookAt, float rotationSpeed, float shift) {
    const Ref<Object> seen = FindLookTransform(lookAt);
    if (!seen) return;
    const float off = shift == 0 ? 0 : Random::Range(-shift, shift);
    ActionUtility::TurnTowards(character->object, seen->Position() + glm::vec3(off, 0, off) - character->object->Position(), rotationSpeed);
}

void ActionManager::DistanceUpdate() {
    if (character->currTarget && character->charAnim) character->charAnim->SetFloat("Distance", DistanceTo(character->currTarget));
}

}  // namespace game
