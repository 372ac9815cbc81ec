#pragma once

#include <array>
#include <memory>
#include <vector>

#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/drawing/renderers/Part.h"

namespace engine {

class GroundPicture;
class Material;
class Picture;

// Where a picture is taken from.
struct Eye {
    glm::mat4 view{1};  // the world as seen from here: x right, y up, z forward
    glm::mat4 projection{1};
    glm::vec3 position{0};
    glm::vec3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
    float nearest = 0.3f, farthest = 100;  // metres
    bool perspective = true;
};

// All that one camera is about to draw, gathered from the renderers and sorted into few calls.
class DrawList {
public:
    // One simple shape; colours as authored.
    struct Solid {
        glm::vec4 x, y, z;  // the rows of its place in the world
        glm::vec4 colour, second;
        glm::vec4 surface;  // glow, shine, pattern, taper
        glm::vec2 offset;   // of the picture
        float across;       // pixels

        bool IsPatterned() const { return surface.z > 0.5f; }
    };
    // Drawn on quads by the shader; the kinds of particles come first, in their order.
    enum class Figure { Picture, FirstParticle, GroundRing = 14, Shade, Circle, Sector, Path };
    struct Quad {
        glm::vec3 centre, right, up;  // the axes reach from the centre to the edges
        glm::vec4 data;               // depends on the figure
        glm::vec4 colour;
        glm::vec2 figure;  // which one, and how much it glows
    };
    struct RibbonPoint {
        glm::vec3 position;
        float width;  // metres
        glm::vec4 colour;
    };

    // Forgets the last picture, and keeps its memory. `height`: of the picture, in pixels.
    void Begin(const Eye& from, double now, float height);

    Eye eye;
    double time = 0;  // game time, for what moves by itself

    bool IsEmpty() const;
    bool Sees(const glm::vec3& centre, float radius) const;
    void AddPart(const Part& part, const Material& material, const glm::mat4& world, const glm::vec4& tint, bool showsThrough = false);
    void AddGround(const Quad& quad) { ground.push_back(quad); }
    void AddPaintedGround(std::shared_ptr<GroundPicture> painted) { paintedGrounds.push_back(std::move(painted)); }
    void AddEffect(const Quad& quad) { effects.push_back(quad); }
    void AddPicture(const Quad& quad, std::shared_ptr<Picture> picture, int order, bool inFront);
    // Its material's picture fits along it as often as that scales it. `flow`: pictures a second that run from its first point to its last.
    void AddRibbon(const std::vector<RibbonPoint>& points, float glow, const Material& material, float flow = 0);

    // Parts that can be seen through, and pictures, are drawn from the back to the front, solids from the front to the back and the
    // ground from the top down: what is hidden by then costs nothing. Solids that are drawn alike lie together.
    void Sort();
    static bool IsGround(std::size_t shape);
    static bool IsSmall(const Solid& solid, std::size_t shape);  // so that a coarse shape looks the same

    // --- What was gathered, for the painter ---
    static constexpr std::size_t SHAPES = 16;

    struct PicturedPart {
        Part::Shape shape;
        Solid solid;
        std::shared_ptr<Picture> picture;
        int look;
        glm::vec2 scale;
        float distance;  // along the view
    };
    struct PicturedQuad {
        Quad quad;
        std::shared_ptr<Picture> picture;
        int order;
        bool inFront;
        float distance;
    };
    struct RibbonVertex {
        glm::vec3 position;
        glm::vec4 colour;
        glm::vec3 along;
    };
    struct PicturedRibbon {
        std::size_t first, count;
        std::shared_ptr<Picture> picture;
    };

    float height = 0;                   // of the picture, in pixels
    std::array<glm::vec4, 6> planes{};  // of what the eye sees, inwards
    glm::vec4 shadowed{0};              // a ball around all that the sun's shadows are drawn of
    std::array<std::vector<Solid>, SHAPES> solids, rims, casters;
    std::array<std::vector<Solid>, SHAPES> veiled;  // of what shows through whatever stands before it
    std::array<bool, 16> patterns{};                // that the solids show
    std::vector<PicturedPart> special;              // with a picture, or not lit, or one can see through it
    std::vector<std::shared_ptr<GroundPicture>> paintedGrounds;
    std::vector<Quad> ground, effects;
    std::vector<PicturedQuad> pictures;
    std::vector<RibbonVertex> ribbons;
    std::vector<PicturedRibbon> picturedRibbons;  // places in `picturedPoints`
    std::vector<RibbonVertex> picturedPoints;
};

}  // namespace engine
