#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/drawing/Part.h"

namespace engine {

class Material;
class Picture;

// Where a picture is taken from.
struct Eye {
    glm::mat4 view{1};                  // the world as seen from here: x right, y up, z forward
    glm::mat4 projection{1};
    glm::vec3 position{0};
    glm::vec3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
    float farthest = 100;               // metres
};

// All that one camera is about to draw, gathered from the renderers and sorted into few calls.
class DrawList {
public:
    // One simple shape. Colours are 0 to 1, as authored.
    struct Solid {
        glm::vec4 x, y, z;              // the rows of its place in the world
        glm::vec4 colour, second;
        glm::vec4 surface;              // glow, shine, pattern, taper
        glm::vec4 extra;                // dissolved share, rim in metres, offset of the picture
    };
    // A flat quad with a drawn-on figure.
    struct Quad {
        glm::vec3 centre, right, up;    // the axes reach from the centre to the edges
        glm::vec4 data;                 // depends on the figure
        glm::vec4 colour;
        glm::vec2 figure;               // which one, and how much it glows
    };
    struct RibbonPoint {
        glm::vec3 position;
        float width;                    // metres
        glm::vec4 colour;
        float along;                    // place in the picture
    };

    explicit DrawList(const Eye& eye) : eye(eye) {}

    const Eye eye;
    double time = 0;                    // game time, for what moves by itself

    void Add(const Part& part, const Material& material, const glm::mat4& world, const glm::vec4& tint);
    void AddGround(const Quad& quad) { ground.push_back(quad); }
    void AddEffect(const Quad& quad) { effects.push_back(quad); }
    void AddPicture(const Quad& quad, std::shared_ptr<Picture> picture, int order, bool inFront);
    void AddRibbon(const std::vector<RibbonPoint>& points, float glow, const std::shared_ptr<Picture>& picture = nullptr);

private:
    friend class Painter;
    struct Group {                      // drawn in one call
        Part::Shape shape;
        Picture* picture;
        std::vector<Solid> items;
    };
    std::vector<Group> solids, rims, casters;
    std::vector<Quad> ground, effects;
};

} // namespace engine
