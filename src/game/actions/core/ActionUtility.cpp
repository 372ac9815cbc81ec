#include "game/actions/core/ActionUtility.h"

namespace game {

glm::vec3 ActionUtility::GetVector3FromDirection(Direction dir) {
    switch (dir) {
        case Direction::Forward: return {0, 0, 1};
        case Direction::Backward: return {0, 0, -1};
        case Direction::Left: return {-1, 0, 0};
        case Direction::Right: return {1, 0, 0};
        default: return {0, 0, 0};
    }
}

glm::vec3 ActionUtility::RandomPlaceInDirection(const Ref<Object>& startTrans, Direction dir, float scope, float clamp) {
    const float turn = glm::radians(Random::Range(-scope / 2, scope / 2));
    const glm::vec3 direction = glm::angleAxis(turn, glm::vec3(0, 1, 0)) * startTrans->TransformDirection(GetVector3FromDirection(dir));
    const float length = glm::length(direction);
    return length > clamp ? direction * (clamp / length) : direction;
}

glm::vec3 ActionUtility::SplashVector(float range) {
    const auto sideways = [range] { return Random::Range(0.2f, range) * (Random::Value() < 0.5f ? -1.f : 1.f); };
    const float x = sideways();
    return {x, Random::Range(6.f, 10.f), sideways()};
}

}  // namespace game
