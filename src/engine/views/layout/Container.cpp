#include "engine/views/layout/Container.h"

#include "engine/Engine.h"
#include "engine/views/layout/Layout.h"
#include "engine/views/layout/Sides.h"

namespace engine {

namespace {
REGISTER(Row);
REGISTER(Column);
REGISTER(Grid);
REGISTER(Stack);

glm::vec2 Edges(const Container& container) {
    return {container.padding.x + container.padding.z, container.padding.y + container.padding.w};
}

// Where a part of this length begins within a longer one.
float Start(Container::Align align, float space) {
    return align == Container::Align::Start ? 0 : align == Container::Align::End ? space : space / 2;
}

// The sizes of a line's children: x along the axis 0 of a row, y along the axis 1 of a column.
std::vector<glm::vec2> SizesAlong(const Container& container, const std::vector<Ref<Rect>>& children, int axis, const glm::vec2& inner) {
    std::vector<glm::vec2> sizes;
    float left = inner[axis] - container.gap * static_cast<float>(std::max<std::size_t>(children.size(), 1) - 1);
    float weights = 0;
    for (const Ref<Rect>& child : children) {
        const float width = axis == 1 ? inner.x : Rect::AUTO;
        sizes.push_back(child->weight > 0 && axis == 0 ? glm::vec2(0) : Layout::Wanted(*child, width));
        if (child->weight > 0) weights += child->weight;
        else left -= sizes.back()[axis];
    }
    for (std::size_t i = 0; i < children.size(); ++i) {
        if (children[i]->weight <= 0) continue;
        const float share = std::max(left, 0.f) * children[i]->weight / weights;
        if (axis == 0) sizes[i] = Layout::Wanted(*children[i], share);
        sizes[i][axis] = share;
    }
    return sizes;
}

std::vector<Container::Place> PlacesAlong(const Container& container, Rect& rect, int axis) {
    const std::vector<Ref<Rect>> children = Layout::Arranged(rect);
    const Box inside = Box{{0, 0}, rect.Size()}.Inside(container.padding);
    const glm::vec2 inner = glm::max(inside.Size(), glm::vec2(0));
    const std::vector<glm::vec2> sizes = SizesAlong(container, children, axis, inner);

    float used = 0;
    for (const glm::vec2& size : sizes) used += size[axis];
    const auto gaps = static_cast<float>(std::max<std::size_t>(children.size(), 1) - 1);
    float gap = container.gap;
    if (container.align == Container::Align::Between && gaps > 0) gap = std::max(gap, (inner[axis] - used) / gaps);
    const float space = inner[axis] - used - gap * gaps;
    float at = container.align == Container::Align::Between ? 0 : Start(container.align, space);

    const int across = 1 - axis;
    std::vector<Container::Place> places;
    for (std::size_t i = 0; i < children.size(); ++i) {
        glm::vec2 size = sizes[i];
        if (children[i]->IsAutomatic(across)) size[across] = inner[across];
        float offset = Start(container.cross, inner[across] - size[across]);
        glm::vec2 low;
        if (axis == 0) low = {inside.min.x + at, inside.max.y - offset - size.y};
        else low = {inside.min.x + offset, inside.max.y - at - size.y};
        places.push_back({children[i], {low, low + size}});
        at += size[axis] + gap;
    }
    return places;
}

glm::vec2 FitLine(const Container& container, Rect& rect, int axis, float width) {
    const glm::vec2 edges = Edges(container);
    const std::vector<Ref<Rect>> children = Layout::Arranged(rect);
    glm::vec2 total(0);
    if (axis == 0 && width != Rect::AUTO) {  // the width decides how high texts are
        for (const glm::vec2& size : SizesAlong(container, children, 0, {width - edges.x, 0})) {
            total.x += size.x;
            total.y = std::max(total.y, size.y);
        }
    } else {
        for (const Ref<Rect>& child : children) {
            const glm::vec2 size = Layout::Wanted(*child, width == Rect::AUTO ? width : width - edges.x);
            total[axis] += size[axis];
            total[1 - axis] = std::max(total[1 - axis], size[1 - axis]);
        }
    }
    total[axis] += container.gap * static_cast<float>(std::max<std::size_t>(children.size(), 1) - 1);
    return total + edges;
}
}  // namespace

void Container::OnCreate() {
    if (!object->GetComponent<Rect>()) object->AddComponent<Rect>();
}

void Container::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(gap);
    DescribeSides(f, "padding", padding);
    FIELDS(align, cross, paused);
    if (f.Reading()) Layout::Changed(*object);
}

std::vector<Container::Place> Row::Arrange(Rect& rect) { return PlacesAlong(*this, rect, 0); }
glm::vec2 Row::Fit(Rect& rect, float width) { return FitLine(*this, rect, 0, width); }
std::vector<Container::Place> Column::Arrange(Rect& rect) { return PlacesAlong(*this, rect, 1); }
glm::vec2 Column::Fit(Rect& rect, float width) { return FitLine(*this, rect, 1, width); }

// --- Grid ---

Grid::Shape Grid::ShapeFor(Rect& rect, float width) {
    Shape shape{Layout::Arranged(rect), columns, cell, rowGap == Rect::AUTO ? gap : rowGap};
    const float inner = width == Rect::AUTO ? 0 : width - padding.x - padding.z;
    if (shape.columns <= 0) {
        if (cell.x > 0 && width != Rect::AUTO) shape.columns = static_cast<int>((inner + gap) / (cell.x + gap));
        else shape.columns = static_cast<int>(shape.children.size());
    }
    shape.columns = std::max(shape.columns, 1);
    if (cell.x <= 0) {
        if (width != Rect::AUTO) shape.cell.x = (inner - gap * static_cast<float>(shape.columns - 1)) / static_cast<float>(shape.columns);
        else
            for (const Ref<Rect>& child : shape.children) shape.cell.x = std::max(shape.cell.x, Layout::Wanted(*child, Rect::AUTO).x);
    }
    if (cell.y <= 0)
        for (const Ref<Rect>& child : shape.children) shape.cell.y = std::max(shape.cell.y, Layout::Wanted(*child, shape.cell.x).y);
    return shape;
}

std::vector<Container::Place> Grid::Arrange(Rect& rect) {
    const Shape shape = ShapeFor(rect, rect.Size().x);
    const Box inside = Box{{0, 0}, rect.Size()}.Inside(padding);
    const auto columnCount = static_cast<std::size_t>(shape.columns);
    float start = 0;
    std::vector<Place> places;
    for (std::size_t i = 0; i < shape.children.size(); ++i) {
        const auto column = static_cast<float>(i % columnCount);
        if (column == 0) {
            const auto count = static_cast<float>(std::min(columnCount, shape.children.size() - i));
            const float used = shape.cell.x * count + gap * (count - 1);
            start = align == Align::Between ? 0 : Start(align, inside.Size().x - used);
        }
        const auto row = static_cast<float>(i / static_cast<std::size_t>(shape.columns));
        const glm::vec2 upperLeft{inside.min.x + start + column * (shape.cell.x + gap), inside.max.y - row * (shape.cell.y + shape.rowGap)};
        places.push_back({shape.children[i], {{upperLeft.x, upperLeft.y - shape.cell.y}, {upperLeft.x + shape.cell.x, upperLeft.y}}});
    }
    return places;
}

glm::vec2 Grid::Fit(Rect& rect, float width) {
    const Shape shape = ShapeFor(rect, width);
    const std::size_t rows =
        (shape.children.size() + static_cast<std::size_t>(shape.columns) - 1) / static_cast<std::size_t>(shape.columns);
    const glm::vec2 count(static_cast<float>(shape.columns), static_cast<float>(rows));
    const glm::vec2 gaps = glm::max(count - 1.f, glm::vec2(0)) * glm::vec2(gap, shape.rowGap);
    return count * shape.cell + gaps + Edges(*this);
}

void Grid::Describe(Fields& f) {
    FIELDS(columns);
    Container::Describe(f);
    FIELDS(cell, rowGap);
}

// --- Stack ---

glm::vec2 Stack::Fit(Rect& rect, float width) {
    glm::vec2 largest(0);
    for (const Ref<Rect>& child : Layout::Arranged(rect))
        largest = glm::max(largest, Layout::Wanted(*child, width == Rect::AUTO ? width : width - padding.x - padding.z));
    return largest + Edges(*this);
}

}  // namespace engine
