#include "game/actions/utility/MessageActions.h"

#include "game/combat/units/Character.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/hud/ConditionalTrigger.h"

namespace game {

REGISTER(DisplayInGameMessage);
REGISTER(DisplayPopUpMessageAction);

void DisplayInGameMessage::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    if (QuestManager::instance) QuestManager::instance->ShowInGameMessage(MsgKey, pos, glm::vec3(0), msgLocation, character, displayTime);
}

void DisplayInGameMessage::ForceEndMessage() {
    if (QuestManager::instance) QuestManager::instance->ForceEndMessage();
}

void DisplayInGameMessage::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(MsgKey, msgLocation, pos, displayTime);
    CALLS(ForceEndMessage);
}

void DisplayPopUpMessageAction::Cast(const Ref<Character>& target) {
    if (displayMessageTrigger) displayMessageTrigger->TriggerMessageDisplay(target);
}

void DisplayPopUpMessageAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(displayMessageTrigger);
}

}  // namespace game
