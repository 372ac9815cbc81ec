#include "game/run/rooms/InGameTutorial.h"

#include "game/run/rooms/Room.h"

namespace game {

REGISTER(TutorialTrigger);

void InGameTutorial::SwitchObjects() const {
    SetAllActive(inactivateObjects, false);
    SetAllActive(activateObjects, true);
}

void InGameTutorial::Describe(Fields& f) {
    FIELDS(tutorialIndex, delayTime, triggerWhenEnter, messageTimes, inactivateObjects, activateObjects);
}

void TutorialTrigger::OnStart() {
    Room& room = *GetComponent<Room>();
    for (const InGameTutorial& step : tutorials) {
        (step.triggerWhenEnter ? room.onTriggerTutorial : room.onClearTutorial) = step;
        (step.triggerWhenEnter ? room.hasTriggerTutorial : room.hasClearTutorial) = true;
    }
}

void TutorialTrigger::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(tutorials);
}

}  // namespace game
