#pragma once

#include "game/Prelude.h"

namespace game {

class Character;

// An arrow for who doesn't find the way on after a fight: over the next gate or the exit, or at the edge of the screen towards it.
class WayCursor : public Component {
public:
    Ref<Object> arrow;  // points upwards when it isn't turned

    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    Ref<Object> NextGoal(const glm::vec3& from) const;
    void PointAt(const Ref<Object>& place, const glm::vec3& from);

    Ref<Object> goal;
    float nearest = 0;  // metres that the leader has come to it
    double since = 0;   // game time, of the last step towards it
    bool isLost = false;
};

}  // namespace game
