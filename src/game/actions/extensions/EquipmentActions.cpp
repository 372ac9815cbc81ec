#include "game/actions/extensions/EquipmentActions.h"

#include "engine/navigation/Agent.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(EquipCastAction);
REGISTER(AgentEquipment);

bool EquipCastAction::HasWearer() const { return character && character->actionManager; }

void EquipCastAction::OnStart() {
    if (!character) character = GetComponentInParent<Character>();
    if (!HasWearer()) return;
    for (const Ref<CharactorAction>& action : actions)
        ActionUtility::TakeOn(character,
                              {.condition = addSkillsSituation, .animationName = animationName, .action = action, .CDTime = actionCdTime});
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
