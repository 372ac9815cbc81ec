#include "game/actions/moves/MoveActions.h"

#include "engine/navigation/Agent.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(MoveTowards);
REGISTER(EscapeFromTarget);
REGISTER(TeleportAction);
REGISTER(ResetPositionAction);

namespace {

constexpr float GROUND_REACH = 5;  // metres from a place to the ground that stands for it

void WalkNear(const Character& unit, const glm::vec3& place) {
    if (!unit.agent || !unit.agent->Enabled()) return;
    if (const std::optional<glm::vec3> ground = Navigation::NearestPoint(place, GROUND_REACH)) unit.agent->SetDestination(*ground);
}

}  // namespace

// --- Walking ---

bool MoveTowards::Begin() {
    if (character->isForceMoving || character->actionManager->isTakingAction) return false;
    SetUpWhenCast();
    return true;
}

void MoveTowards::Cast(const Ref<Character>& target) {
    if (Begin() && target) WalkNear(*character, target->object->Position());
}

void MoveTowards::Cast(const glm::vec3& position) {
    if (Begin()) WalkNear(*character, position);
}

void EscapeFromTarget::Cast(const Ref<Character>& target) {
    SetUpWhenCast();
    if (target) WalkNear(*character, object->Position() + ActionUtility::Normalized(object->Position() - target->object->Position()));
}

// --- Teleporting ---

void TeleportAction::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    std::optional<glm::vec3> place;
    if (ignoreNavMesh || (character->agent && character->agent->OnMesh())) {
        if (teleportType == TeleportType::SummonSon) return TeleportToSon();
        place = teleportType == TeleportType::p1p2 ? PlaceInArea() : PlaceAtPoint();
    }
    if (place) TeleportTo(*place);
    else Log::Error("Fail to found point");
}

std::optional<glm::vec3> TeleportAction::PlaceInArea() const {
    if (!p1 || !p2 || !Navigation::HasGround(character->object->Position(), GROUND_REACH)) return std::nullopt;
    return glm::vec3{Random::Range(p1->Position().x, p2->Position().x), 0, Random::Range(p1->Position().z, p2->Position().z)};
}

std::optional<glm::vec3> TeleportAction::PlaceAtPoint() const {
    constexpr int TRIES = 10;
    for (int i = 0; i < TRIES && !targetPos.empty(); ++i) {
        const Ref<Object> point = targetPos[static_cast<std::size_t>(Random::Range(0, static_cast<int>(targetPos.size())))];
        if (point && Navigation::HasGround(point->Position(), GROUND_REACH)) return point->Position();
    }
    return std::nullopt;
}

void TeleportAction::TeleportToSon() {
    if (!summonController) summonController = character->actionManager->GetComponent<SummonController>();
    const Ref<ActionManager> son = summonController ? summonController->GetRandomSon() : nullptr;
    if (!son) return;
    TeleportTo(son->object->Position());
    if (forceSonCast != NO_ACTION) son->ForceCast(forceSonCast);
}

void TeleportAction::TeleportTo(const glm::vec3& place) {
    character->TryToSetAgent(/*isEnable=*/false, /*activeTrigger=*/true);
    character->object->SetPosition(place);
    character->TryToSetAgent(/*isEnable=*/true, /*activeTrigger=*/true);
}

void TeleportAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(teleportType, p1, p2, targetPos, summonController, forceSonCast, ignoreNavMesh);
}

void ResetPositionAction::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    for (const Ref<Object>& reset : ObjectToReset) {
        if (!reset) continue;
        reset->SetPosition(glm::vec3(0));
        reset->SetRotation(glm::quat(1, 0, 0, 0));
    }
}

void ResetPositionAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(ObjectToReset);
}

}  // namespace game
