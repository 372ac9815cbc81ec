#pragma once

#include "engine/records/Fields.h"

namespace engine {

namespace gl {
class Texture;
}

// A picture that is taken of a place, in the place's own light: a file of content/postcards. Its key is the picture's.
struct Postcard : Asset {
    std::string of;               // the place's template; it is loaded when the picture is first drawn
    glm::vec2 size{800, 360};     // pixels
    glm::vec3 from{0, 3, -2};     // metres; where the eye stands
    glm::vec3 towards{0, 2, 14};  // metres; the middle of the picture
    float fieldOfView = 30;       // degrees from the lower to the upper edge

    void Take(const gl::Texture& into) const;

    void Describe(Fields& f);
};

}  // namespace engine
