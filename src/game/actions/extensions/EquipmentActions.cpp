#include "game/actions/extensions/EquipmentActions.h"

#include "engine/navigation/Agent.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(EquipCastAction);
REGISTER(AgentEquipment);

bool EquipCastAction::HasWearer() const { return character && character->actionManager; }

void EquipCastAction::OnStart() {
    if (!character) character = GetComponentInParent<Character>();
    if (!HasWearer()) return;
    for (const Ref<CharactorAction>& action : actions) {
        action->character = character;
        action->SetActionBelongs();
        const auto situation = std::make_shared<ActionSituation>();
        situation->action = action;
        situation->animationName = animationName;
        situation->CDTime = actionCdTime;
        situation->condition = addSkillsSituation;
        character->actionManager->AdditionalAddActionSituations(situation, /*isInit=*/false);
        action->UpdateActionValue(/*needSP=*/true);
        action->UpdateRepelValue();
    }
}

void EquipCastAction::CastActions() {
    if (HasWearer() && !casting) casting = StartRoutine(CastLater());
}

Routine EquipCastAction::CastLater() {
    co_await Seconds(delayTime);
    for (const Ref<CharactorAction>& action : actions)
        if (action) action->CastAtCurrentTarget();
}

void EquipCastAction::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(character, actions, addSkillsSituation, animationName, actionCdTime, delayTime);
    CALLS(CastActions);
}

void AgentEquipment::OnStart() {
    if (!agent) agent = GetComponent<Agent>();
    if (!action) action = GetComponent<CharactorAction>();
    if (!action || !action->character) return;  // on show in a menu
    object->SetParent(nullptr);
    StartRoutine(Follow());
}

Routine AgentEquipment::Follow() {
    while (action && action->character) {
        const glm::vec3 goal = action->character->object->Position();
        if (!agent->PathTo(goal).Complete()) {
            Log::Info("EQUIPMENT AGENT Fail To Cal");
            agent->Warp(goal);  // or it would stay behind a door, or where the last map was
        }
        agent->SetDestination(goal);
        co_await Seconds(updateTime);
    }
    Destroy(object);
}

void AgentEquipment::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(agent, action, updateTime);
}

}  // namespace game
