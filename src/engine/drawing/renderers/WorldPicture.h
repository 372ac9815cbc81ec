#pragma once

#include <memory>

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/drawing/renderers/Renderer.h"

namespace engine {

class Picture;

// A picture that stands in the world.
class WorldPicture : public Renderer {
public:
    std::shared_ptr<Picture> picture;
    glm::vec4 colour{1};
    glm::vec2 size{1, 1};      // metres; a 0 follows the picture's shape
    bool facesCamera = false;  // else it lies in its object's x and y axes
    bool inFront = false;      // never hidden by other things
    int order = 0;             // among pictures: higher ones cover lower ones

    void Collect(DrawList& list) override;
    void Describe(Fields& f) override;
};

}  // namespace engine
