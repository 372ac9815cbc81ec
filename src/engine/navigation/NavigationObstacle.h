#pragma once

#include <glm/vec3.hpp>

#include "engine/core/Component.h"

namespace engine {

// A box that nobody can walk through while it is switched on, such as raised spikes or a closed door.
class NavigationObstacle : public Component {
public:
    glm::vec3 center{0};  // metres, in the object's space
    glm::vec3 size{1};

    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f) override;
};

}  // namespace engine
