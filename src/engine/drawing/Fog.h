#pragma once

#include <glm/vec4.hpp>

namespace engine {

class Fields;

// What far things fade into.
struct Fog {
    bool enabled = false;
    glm::vec4 colour{0.80f, 0.86f, 0.90f, 1};
    float density = 0.01f;  // a thing at d metres keeps exp(-(density * d)²) of its colours

    static Fog current;

    void Describe(Fields& f);
};

}  // namespace engine
