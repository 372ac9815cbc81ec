#pragma once

#include <map>
#include <optional>
#include <vector>

#include "engine/Engine.h"

namespace script {

// The ground that a player keeps off: a share of the red areas, each a moment after it has appeared, and the "pools":
// traps that hurt whoever is in them.
class Dangers {
public:
    Dangers(float care, engine::Random& chance) : care(care), chance(chance) {}

    void Look();
    bool IsRed(const glm::vec3& place) const;
    bool IsInPool(const glm::vec3& place) const;
    // The nearest place outside all of them that can be walked to in a straight line; none: there is none nearby.
    std::optional<glm::vec3> Refuge(const glm::vec3& from) const;

private:
    float care;
    engine::Random& chance;
    std::map<engine::Ref<engine::GroundPreview>, double> noticedAt;  // game time; infinity for those that are overlooked
    std::vector<engine::Ref<engine::Collider>> pools;
};

}  // namespace script
