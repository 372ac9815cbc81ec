#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/pictures/GroundPicture.h"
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
        float height = 0, reach = 0;  // metres above and around its foot, as if no part were turned
        float top = 0;                // metres; its highest point as it is
    };
    struct Thing {
        const Shapes* shapes;
        glm::mat4 place;
        float radius;  // metres around its place that hold all of it
        bool isLow;    // a ground, or a plant that looks the same when it is painted on it
    };

    std::shared_ptr<Landscape> landscape;
    std::vector<std::string> plan;

    const std::vector<Thing>& Things();  // throws when the landscape names a model that isn't there

    void Collect(DrawList& list) override;
    void Describe(Fields& f) override;

private:
    class Gardener;

    // Where the run's camera sees a point a metre up, on the ground.
    static constexpr glm::vec3 SHADE{-0.19f, 0, 0.72f};

    void PaintGround();
    static void Add(const Thing& thing, DrawList& list);
    const Shapes& ShapesOf(const std::string& model);

    std::map<std::string, Shapes> models;
    std::vector<Thing> things;
    bool isLaidOut = false;
    std::shared_ptr<GroundPicture> ground;  // since the first plain picture
};

}  // namespace game
