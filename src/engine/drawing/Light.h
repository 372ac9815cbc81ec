#pragma once

#include <glm/vec4.hpp>

#include "engine/core/Component.h"

namespace engine {

// How a place is lit: a warm morning, unless a scene says otherwise.
struct Daylight {
    glm::vec4 colour{1.0f, 0.93f, 0.80f, 1};
    float strength = 1;
    float shadow = 0.75f;                     // 0 none, 1 without any sun
    glm::vec4 above{0.66f, 0.78f, 0.95f, 1};  // on what looks up
    glm::vec4 below{0.52f, 0.45f, 0.42f, 1};  // on what looks down
    glm::vec4 skyTop{0.36f, 0.62f, 0.88f, 1};
    glm::vec4 skyBottom{0.93f, 0.90f, 0.78f, 1};
};

// The sun: shines along its object's z axis. The newest active one counts.
class Light : public Component, public Daylight {
public:
    static Ref<Light> Current();

    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f) override;
};

}  // namespace engine
