#pragma once

#include <functional>

#include "engine/drawing/Gl.h"

namespace engine {

class DrawList;

// Ground that never changes, painted once from above: a plain picture shows it as one plane instead of a thousand shapes. It keeps
// what each place makes of the light on flat ground, so that dusk falls on it, too.
class GroundPicture {
public:
    // `lay` adds the solids that lie there. What rises a little leans as a camera sees it: by `lean`, in x and z, for each metre.
    GroundPicture(const glm::vec2& corner, const glm::vec2& size, const glm::vec2& lean, const std::function<void(DrawList&)>& lay);

    bool Holds(const glm::vec3& place, float radius) const;  // all that is so many metres around it

    const glm::vec2 corner, size;  // metres; the least x and z, and what lies beyond
    gl::Texture texture;
};

}  // namespace engine
