#pragma once

#include <string_view>

#include "game/Prelude.h"

namespace game {

enum class Direction { None, Forward, Backward, Left, Right };

struct ActionUtility {
    static glm::vec3 GetVector3FromDirection(Direction dir);
    // The direction as the object faces, turned by up to half of `scope` degrees, and no longer than `clamp`.
    static glm::vec3 RandomPlaceInDirection(const Ref<Object>& startTrans, Direction dir, float scope, float clamp);
    // The throw of a dropped item: up to `range` metres a second to each side, 6 to 10 upwards.
    static glm::vec3 SplashVector(float range);
};

}  // namespace game
