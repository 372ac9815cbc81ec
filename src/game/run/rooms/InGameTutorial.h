#pragma once

#include <vector>

#include "game/Prelude.h"

namespace game {

// One step of the first run's lesson.
struct InGameTutorial {
    enum Step { Opening = 0, Skill = 4, AfterSkill = 5, KeepMoving = 6 };  // the first, and those that do more than to show messages

    int tutorialIndex = 0;            // the child of the tutorial's view that shows it
    float delayTime = 0;              // seconds before it shows
    bool triggerWhenEnter = false;    // of its room; false: when that is cleared
    std::vector<float> messageTimes;  // seconds, one for each message
    std::vector<Ref<Object>> inactivateObjects, activateObjects;

    void SwitchObjects() const;
    void Describe(Fields& f);
};

// Gives steps to the room on its object.
class TutorialTrigger : public Component {
public:
    std::vector<InGameTutorial> tutorials;

    void OnStart() override;
    void Describe(Fields& f) override;
};

}  // namespace game
