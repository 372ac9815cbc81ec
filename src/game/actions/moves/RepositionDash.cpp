#include "game/actions/moves/RepositionDash.h"

#include "engine/navigation/Navigation.h"
#include "engine/physics/Collider.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/marks/LauraMark.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/units/Hero.h"
#include "game/control/input/InputController.h"
#include "game/run/maps/MapManager.h"
#include "game/run/rooms/Room.h"

namespace game {

REGISTER(RepositionDash);
REGISTER(DashMasterAttack);
REGISTER(DashSummonAttack);
REGISTER(ForceDashAttack);
REGISTER(RepositionDashWithSons);

void RepositionDash::ActionBeforeCast() {
    ChooseEnd();
    StandForMove();
}

void RepositionDash::EndAt(const glm::vec3& place) {
    EndPos = place;
    hasEnd = true;
}

void RepositionDash::ChooseEnd() {
    if (LauraReturnDash) return ChooseEndAtMark();
    if (!targetPoss.empty()) {
        pickedTargetPos = Random::Range(0, static_cast<int>(targetPoss.size()));
        if (const Ref<Object> point = targetPoss[static_cast<std::size_t>(pickedTargetPos)]) EndAt(point->Position());
    } else if (character->currTarget) {
        ChooseEndAround(character->currTarget->object->Position());
    } else {
        ChooseEndAround(character->actionManager->targetCachedPosition);  // its target has just died
    }
}

void RepositionDash::ChooseEndAround(const glm::vec3& target) {
    constexpr int TRIES = 10;
    const glm::vec3 reachable = MapManager::instance && MapManager::instance->teleportTrans
                                    ? MapManager::instance->teleportTrans->Position()
                                    : character->object->Position();
    for (int i = 0; i < TRIES; ++i) {
        const glm::vec3 place = target + RandomPointInDonut(MinRandomDistance, MaxRandomDistance);
        if (Navigation::FindPath(place, reachable).status != NavPath::Status::Invalid) return EndAt(place);
    }
    EndAt(target);
}

// --- Marks ---

Ref<SummonController> RepositionDash::MarkKeeper() const {
    const Ref<Hero> hero = character.As<Hero>();
    return hero && hero->ID == Room::HERO_WITH_MARKS ? hero->summonController : character->actionManager->GetComponent<SummonController>();
}

void RepositionDash::ChooseEndAtMark() {
    const Ref<SummonController> keeper = MarkKeeper();
    if (!keeper) return;
    const std::vector<Ref<LauraMark>> marks = keeper->Marks();
    if (!marks.empty()) EndAt(marks.back()->object->Position());
    else if (character->currTarget) EndAt(character->currTarget->object->Position());
}

void RepositionDash::BackToIdleState(const Ref<Character>& unit) {
    DashAttack::BackToIdleState(unit);
    const Ref<SummonController> keeper = LauraReturnDash && character ? MarkKeeper() : nullptr;
    if (keeper) keeper->HideMarks();
}

void RepositionDash::DebugTargetPoss() {
    Log::Info("Reposition Dash - character: " + character->object->name + ", targetPoss: " + std::to_string(targetPoss.size()) + ".");
}

void RepositionDash::Describe(Fields& f) {
    DashAttack::Describe(f);
    FIELDS(MinRandomDistance, MaxRandomDistance, targetPoss, LauraReturnDash);
    CALLS(DebugTargetPoss);
}

// --- To the leader, to a summon ---

void DashMasterAttack::ChooseEnd() {
    if (const Ref<Character> leader = InputController::Leader()) EndAt(leader->object->Position());
    character->actionManager->ForceStopDashing();
}

void DashSummonAttack::ChooseEnd() {
    constexpr float REACH = 50;  // metres to the nearest ground
    Ref<Object> goal = object;
    if (summonController && !summonController->projectiles.empty() && summonController->projectiles.front() &&
        summonController->projectiles.front()->IsOutFor(character))
        goal = summonController->projectiles.front()->object;
    if (summonController && summonController->FirstSon()) goal = summonController->FirstSon()->object;
    EndAt(Navigation::NearestPoint(goal->Position(), REACH).value_or(goal->Position()));
}

void DashSummonAttack::Describe(Fields& f) {
    RepositionDash::Describe(f);
    FIELDS(summonController);
}

// --- A summon is pulled ---

void ForceDashAttack::ActionBeforeCast() {
    EndAt(object->Position());
    const Ref<ActionManager> son = summonController ? summonController->GetRandomSon() : nullptr;
    mcharacter = son ? son->character : nullptr;
    if (!mcharacter) return;
    mcharacter->ForceStopRepel();
    son->SetMoveEnable(0);
    CheckTriggeredPassive();
    StopRoutine(waitingForThrow);
    waitingForThrow = StartRoutine(LetGoUnlessThrown(son));
}

// A stun keeps the master from casting.
Routine ForceDashAttack::LetGoUnlessThrown(Ref<ActionManager> son) {
    constexpr float LONGEST_WIND_UP = 1;  // seconds
    co_await Seconds(LONGEST_WIND_UP);
    if (son) son->SetMoveEnable(1);
}

void ForceDashAttack::Cast(const Ref<Character>& target) {
    Log::Error("Make Puppet Move");
    StopRoutine(waitingForThrow);
    damagedCharacters.clear();
    ForgetBossDamage();
    PlayEffect();
    if (!mcharacter) return;
    mcharacter->actionManager->SetMoveEnable(0);
    CheckTriggeredPassive();
    StartDash(mcharacter, target);
}

void ForceDashAttack::DaulDamageInRange(const DamageRange& range) {
    if (range.damageCollider && range.damageCollider->object != object)
        range.damageCollider->object->SetPosition(mcharacter->object->Position());
    RepositionDash::DaulDamageInRange(range);
}

// The pulled unit's animator knows nothing of this, so it would never let it walk again.
void ForceDashAttack::BackToIdleState(const Ref<Character>& unit) {
    if (unit && unit == mcharacter) unit->actionManager->SetMoveEnable(1);
    RepositionDash::BackToIdleState(unit);
}

void ForceDashAttack::Describe(Fields& f) {
    RepositionDash::Describe(f);
    FIELDS(summonController);
}

// --- With the pack ---

void RepositionDashWithSons::ActionBeforeCast() {
    RepositionDash::ActionBeforeCast();
    if (!sc) return;
    int point = 0;
    for (const Ref<ActionManager>& son : sc->sons) {
        const ActionManager::SituationRef situation = son ? son->SituationAt(sonsDashActionNo) : nullptr;
        const Ref<RepositionDash> dash = situation ? situation->action.As<RepositionDash>() : nullptr;
        if (!dash) continue;
        if (point == pickedTargetPos) ++point;
        dash->targetPoss.clear();
        if (point < std::ssize(targetPoss)) dash->targetPoss.push_back(targetPoss[static_cast<std::size_t>(point)]);
        ++point;
    }
}

void RepositionDashWithSons::Cast(const Ref<Character>& target) {
    DashAttack::Cast(target);
    if (sc) sc->ForceSonCast(sonsDashActionNo);
}

void RepositionDashWithSons::Cast(const glm::vec3& position) {
    CharactorAction::Cast(position);
    if (sc) sc->ForceSonCast(sonsDashActionNo);
}

void RepositionDashWithSons::Describe(Fields& f) {
    RepositionDash::Describe(f);
    FIELDS(sc, sonsDashActionNo);
}

}  // namespace game
