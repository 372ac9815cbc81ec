#pragma once

#include <optional>

#include "engine/navigation/Navigation.h"
#include "game/Prelude.h"

namespace game {

// An arrow for who doesn't find the way on after a fight: it leads on foot to the next room or the exit, from turn to turn.
class WayCursor : public Component {
public:
    Ref<Object> arrow;  // points upwards when it isn't turned

    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    std::optional<glm::vec3> NextGoal(const glm::vec3& from) const;
    static glm::vec3 NextTurn(const NavPath& way);
    void PointAt(const glm::vec3& place, const glm::vec3& from);  // over it, or at the edge of the screen towards it

    std::optional<glm::vec3> goal;
    float nearest = 0;  // metres on foot that the leader has come to it
    double since = 0;   // game time, of the last step towards it
    bool isLost = false;
};

}  // namespace game
