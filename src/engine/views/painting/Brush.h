#pragma once

#include <memory>
#include <vector>

#include <glm/mat2x2.hpp>
#include <glm/vec4.hpp>

#include "engine/views/painting/Box.h"
#include "engine/views/widgets/FillMode.h"

namespace engine {

struct BoxLayer;
struct TextLayout;
class Object;
class Picture;

// Moves, turns and scales points.
struct Pose2 {
    glm::mat2 turn{1};
    glm::vec2 shift{0};

    glm::vec2 operator()(const glm::vec2& point) const { return turn * point + shift; }
    Pose2 operator*(const Pose2& inner) const { return {turn * inner.turn, turn * inner.shift + shift}; }
};

// Which part of a rectangle is shown: the corners of a fan, as fractions from the lower left.
std::vector<glm::vec2> PartOf(FillMode mode, float fill);

// What widgets draw with: shapes, pictures and texts in units around their object's place. Everything is gathered and
// goes to the card in few calls.
class Brush {
public:
    // --- Set by the canvas for each widget ---
    Pose2 pose;       // to the screen
    float alpha = 1;  // of all groups above
    float grey = 0;   // 1: without colour, for what is disabled
    Box clip;         // on the screen
    float clipRadius = 0;
    const Object* object = nullptr;  // whose widget it is

    // A letter, a picture or a layer of a shape, as it lands on the screen.
    struct Painted {
        const Object* object;
        Box box;
        float alpha;
        bool isLetter;
    };
    std::vector<Painted>* record = nullptr;
    static std::vector<Painted> OnScreen();  // all that the canvases show now, in the order of painting

    // Layers of a theme's box. `down`: how far those that aren't still are moved.
    void Layers(const std::vector<BoxLayer>& layers, const Box& box, const glm::vec4& tint = glm::vec4(1), float down = 0, float fill = 1,
                FillMode mode = FillMode::Horizontal);
    void Shape(const BoxLayer& layer, const Box& box, const glm::vec4& tint = glm::vec4(1), float fill = 1,
               FillMode mode = FillMode::Horizontal);

    // `border`: left, top, right, bottom pixels of the picture that keep their size.
    void Image(const std::shared_ptr<Picture>& picture, const Box& box, const glm::vec4& tint, const std::vector<glm::vec2>& part,
               const glm::vec2& offset = glm::vec2(0));
    void NinePatch(const std::shared_ptr<Picture>& picture, const Box& box, const glm::vec4& tint, const glm::vec4& border);

    struct Ink {
        glm::vec4 color{1}, lowerColor{0};  // without alpha: one colour
        float outline = 0;                  // units
        glm::vec4 outlineColor{0, 0, 0, 1};
        glm::vec2 shadow{0};
    };
    void Text(const TextLayout& text, const glm::vec2& upperLeft, const Ink& ink);

    // --- The frame ---
    void Begin();
    bool HasChanged() const;                            // what was gathered is not what the last picture showed
    bool CoversScreen() const { return coversScreen; }  // nothing below the views shows
    void End();                                         // draws all that was gathered

private:
    struct Vertex {
        glm::vec2 position, local, half;
        glm::vec4 shape;  // radius, border, blur, what it shows
        glm::vec2 uv;
        float grey;
        std::uint32_t color;
    };
    struct Batch {
        Box clip;
        float clipRadius;
        std::vector<std::shared_ptr<Picture>> pictures;
        std::size_t end;  // vertex after its last

        bool operator==(const Batch& other) const {
            return clip.min == other.clip.min && clip.max == other.clip.max && clipRadius == other.clipRadius &&
                   pictures == other.pictures && end == other.end;
        }
    };

    Batch& Current();
    std::size_t Paint(const Batch& batch, std::size_t from);
    float Use(const std::shared_ptr<Picture>& picture);
    void Fan(const std::vector<Vertex>& corners);
    bool IsUncut(const Box& box) const;      // by the clip
    bool HidesScreen(const Box& box) const;  // if it is opaque
    void Record(const std::vector<Vertex>& corners) const;
    void Glyphs(const TextLayout& text, const glm::vec2& upperLeft, const Ink& ink, float outline, const glm::vec2& shift);
    std::uint32_t Packed(const glm::vec4& color) const;

    std::vector<Vertex> vertices, lastVertices;
    std::vector<Batch> batches, lastBatches;
    bool coversScreen = false;
};

}  // namespace engine
