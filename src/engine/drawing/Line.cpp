#include "engine/drawing/Line.h"

#include "engine/Engine.h"

namespace engine {

static const ComponentType& type = ComponentType::Register<Line>("Line");

void Line::SetPoint(int index, const glm::vec3& point) {
    if (index < 0) return;
    const auto place = static_cast<std::size_t>(index);
    if (place >= points.size()) points.resize(place + 1, points.empty() ? point : points.back());
    points[place] = point;
}

glm::vec3 Line::Point(int index) const {
    return index >= 0 && static_cast<std::size_t>(index) < points.size() ? points[static_cast<std::size_t>(index)] : glm::vec3(0);
}

void Line::Describe(Fields& fields) {
    Renderer::Describe(fields);
    fields("points", points);
    fields("inWorld", inWorld);
    fields("width", width);
    fields("endWidth", endWidth);
    fields("colour", colour);
    fields("endColour", endColour);
    fields("glow", glow);
    fields("jitter", jitter);
    fields("sag", sag);
}

} // namespace engine
