#pragma once

#include <glm/vec3.hpp>
#include <string_view>

#include "engine/drawing/renderers/Renderer.h"

namespace engine {

class Model;

// A simple shape, a piece of a model. All are 1 m across, around their object.
class Part : public Renderer {
public:
    enum class Shape { Box, RoundBox, Sphere, Capsule, Cylinder, Cone, Wedge, Plane, Dome, Ring, Rock, Drop, Leaf, Star, Disc, Face };

    Shape shape = Shape::Box;
    glm::vec3 size{1};      // metres; children of the object keep their own
    glm::vec3 centre{0};    // of the shape, from the object, which is the joint it turns about
    float taper = 1;        // width of the upper end for each width of the lower end
    bool outlined = false;  // a dark rim, for what must be seen at once
    bool castsShadow = true;

    void OnEnable() override;
    void Collect(DrawList& list) override;
    void Describe(Fields& f) override;

private:
    Ref<Model> body;  // that tints it
};

}  // namespace engine
