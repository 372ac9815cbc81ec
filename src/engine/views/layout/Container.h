#pragma once

#include <string_view>
#include <vector>

#include <glm/vec4.hpp>

#include "engine/core/Component.h"
#include "engine/views/layout/Rect.h"

namespace engine {

// Arranges the active children of its object, in their order. Along a row or column a child has its own size, or with
// a `weight` a share of the space left; across, one with an automatic size fills it. An automatic width or height of
// the container fits to its content.
class Container : public Component {
public:
    enum class Align { Start, Centre, End, Between };  // Start: left or top; Between: the first and last at the edges

    glm::vec4 padding{0};         // left, top, right, bottom
    float gap = 0;                // between two children
    Align align = Align::Start;   // of all children along the row or column
    Align cross = Align::Centre;  // of each child across it
    bool paused = false;          // children stay where they are

    // A child's rectangle within its own, from the lower left.
    struct Place {
        Ref<Rect> child;
        Box box;
        bool operator==(const Place& o) const { return child == o.child && box.min == o.box.min && box.max == o.box.max; }
    };
    virtual std::vector<Place> Arrange(Rect& rect) = 0;
    // The size that fits to the content, for the width that it will have (AUTO: any).
    virtual glm::vec2 Fit(Rect& rect, float width) = 0;

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    friend class Layout;
    std::vector<Place> places;  // as last arranged: children that were moved since then stay there until it changes
};

// From left to right.
class Row : public Container {
public:
    std::vector<Place> Arrange(Rect& rect) override;
    glm::vec2 Fit(Rect& rect, float width) override;
};

// From top to bottom.
class Column : public Container {
public:
    std::vector<Place> Arrange(Rect& rect) override;
    glm::vec2 Fit(Rect& rect, float width) override;
};

// Equal cells, row by row from the top left; with `align` each row by itself, also a short last one.
class Grid : public Container {
public:
    int columns = 0;            // 0: as many as fit
    glm::vec2 cell{0};          // 0: a width shares the row, a height is that of the tallest child
    float rowGap = Rect::AUTO;  // AUTO: as `gap`

    std::vector<Place> Arrange(Rect& rect) override;
    glm::vec2 Fit(Rect& rect, float width) override;
    void Describe(Fields& f) override;

private:
    struct Shape {
        std::vector<Ref<Rect>> children;
        int columns;
        glm::vec2 cell;
        float rowGap;
    };
    Shape ShapeFor(Rect& rect, float width);
};

// On top of each other, each placed by its own anchors within the padding; fits to the largest.
class Stack : public Container {
public:
    std::vector<Place> Arrange(Rect&) override { return {}; }
    glm::vec2 Fit(Rect& rect, float width) override;
};

}  // namespace engine
