#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/renderers/Renderer.h"
#include "game/Prelude.h"

namespace game {

class Landscape;

// All of a map that is only looked at: its ground, the trail, hedges and woods. These are thousands of shapes, so none of them is an
// object; where they stand follows from the plan alone, and is worked out when somebody first looks.
class Scenery : public Renderer {
public:
    struct Shapes {  // of a model
        std::vector<std::pair<Ref<Part>, glm::mat4>> parts;
        float height = 0, reach = 0;  // metres above and around its foot
    };
    struct Thing {
        const Shapes* shapes;
        glm::mat4 place;
        float radius;  // metres around its place that hold all of it
    };

    std::shared_ptr<Landscape> landscape;
    std::vector<std::string> plan;

    const std::vector<Thing>& Things();  // throws when the landscape names a model that isn't there

    void Collect(DrawList& list) override;
    void Describe(Fields& f) override;

private:
    class Gardener;

    const Shapes& ShapesOf(const std::string& model);

    std::map<std::string, Shapes> models;
    std::vector<Thing> things;
    bool isLaidOut = false;
};

}  // namespace game
