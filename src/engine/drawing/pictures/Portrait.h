#pragma once

#include <glm/vec3.hpp>

#include "engine/core/Object.h"

namespace engine {

namespace gl {
class Texture;
}

// How a model's picture is taken. Written in the model's file.
struct Portrait {
    std::string of;                  // the part in the middle; empty: the whole body
    float height = 0;                // metres from the lower to the upper edge; 0: all of it
    glm::vec3 from{0.35f, 0.3f, 1};  // where the eye stands, seen from the model's front

    // Of a template or a living object, into the texture. Nothing behind it.
    void Take(const Ref<Object>& sitter, const gl::Texture& into) const;

    void Describe(Fields& f);
};

}  // namespace engine
