#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Object.h"
#include "engine/views/painting/Box.h"

namespace engine {

struct ViewParts;

// The place of a widget: a rectangle within its parent's, in units, y upwards. Its object's position follows at
// once, and moving the object moves the rectangle.
//
// Content writes `at` (see SetAnchor), `x`, `y`, `width`, `height`, `margin`; a width or height left out is automatic:
// as large as what it shows, or as its parent where it is stretched.
class Rect final : public Component {
public:
    static constexpr float AUTO = -1;

    // --- Anchors: fractions of the parent's rectangle, from its lower left. Where the two differ, it stretches. ---
    void SetAnchors(const glm::vec2& min, const glm::vec2& max);  // keeps the anchored position, and the size where it doesn't stretch
    // "center", "top", "bottom", "left", "right", "top-left", …; "fill"; "fill-top", "fill-bottom", "fill-left" and
    // "fill-right" (along that edge), "fill-row" and "fill-column" (through the middle). Sets the pivot, too.
    void SetAnchor(std::string_view where);
    void SetPivot(const glm::vec2& fractions);  // of its own size

    // --- Place ---
    glm::vec2 Position() const;  // anchored: from the anchors' point to the pivot
    void SetPosition(const glm::vec2& anchored);
    // As SetPosition, in each frame, for what follows something in the world: between two frames both are shown on their way.
    void Follow(const glm::vec2& anchored);
    glm::vec2 Lag() const;  // from its place to where it is drawn
    glm::vec2 Size() const { return size; }
    void SetSize(const glm::vec2& units);  // AUTO is allowed for each
    void SetWidth(float units);
    void SetHeight(float units);
    // Stretched sides keep this distance from the parent's: left, top, right, bottom.
    void SetMargin(const glm::vec4& units);

    // --- Within a row, column, grid or stack ---
    float weight = 0;   // share of the space that is left; 0: its own size
    bool free = false;  // the container leaves it alone

    // --- On the screen ---
    Box LocalBox() const { return {-pivot * size, (glm::vec2(1) - pivot) * size}; }  // around its object's position
    Box ScreenBox() const;                                                           // what surrounds it, turned or not
    bool Contains(const glm::vec2& screenPoint) const;
    glm::vec2 ToLocal(const glm::vec2& screenPoint) const;

    bool IsAutomatic(int axis) const { return automatic[axis] && anchorMin[axis] == anchorMax[axis]; }  // 0: width, 1: height

    // Lays out all below it now, instead of at the end of the frame.
    void LayOut();

    void OnCreate() override;
    void Describe(Fields& f) override;

    static Rect* On(const Object& object);  // for the length of a call; none when it has none
    const ViewParts& Parts();               // the widgets and their like on its object

private:
    friend class Layout;

    Rect* ParentRect() const;
    static Box BoxOf(const Rect* parent);  // what its children's anchors count in, from its lower left; none: the screen
    Box ParentBox() const { return BoxOf(ParentRect()); }
    glm::vec2 AnchorOffset(const Rect* parent) const;  // from the parent's position to the anchors' point
    glm::vec2 AnchorOffset() const { return AnchorOffset(ParentRect()); }
    bool Stretched(int axis) const { return anchorMin[axis] != anchorMax[axis]; }
    void Sync() const;                       // takes over what moved its object
    void Place() { PlaceIn(ParentRect()); }  // after a change of its own values or its parent's size
    void PlaceIn(const Rect* parent);
    void PutObject(const glm::vec2& local);
    void SetSide(int axis, float units);

    glm::vec2 anchorMin{0.5f}, anchorMax{0.5f}, pivot{0.5f};
    bool automatic[2] = {true, true};
    glm::vec2 delta{0};  // size as set; of a stretched side: what it adds to the span
    glm::vec2 size{0};
    glm::vec2 natural{0};  // for automatic sides, as last measured
    struct {
        std::int64_t pass = -1;
        float width = 0;
        glm::vec2 size{0};
    } measured;  // what Layout::Wanted found in its present pass
    mutable glm::vec2 position{0};
    mutable glm::vec2 placedAt{0};  // its object's local position, as last written
    glm::vec4 inset{0};             // left, top, right, bottom: children's anchors count within it
    glm::vec2 followedFrom{0};      // its position at the end of the frame before
    std::int64_t followed = -2;     // the frame of the last call
    Ref<Object> drivenBy;           // the container that sets its size and place
    bool placed = false;
    std::shared_ptr<ViewParts> parts;
};

}  // namespace engine
