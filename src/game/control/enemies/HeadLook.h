#pragma once

#include "game/Prelude.h"

namespace game {

// Turns a unit's head towards a place, on top of what its animator does with it.
class HeadLook : public Component {
public:
    Ref<Object> head;                 // none: the part named "Head"
    std::optional<glm::vec3> target;  // in the world
    float mostDegrees = 60;           // to each side
    float degreesASecond = 240;
    float sight = 30;  // metres; with a target farther away it looks ahead

    void OnCreate() override;
    void OnLateUpdate() override;
    void Describe(Fields& f) override;

private:
    float WantedDegrees() const;

    float degrees = 0;
    glm::quat posed{1, 0, 0, 0};    // the head's local rotation without the look
    glm::quat written{0, 0, 0, 0};  // and with it
};

}  // namespace game
