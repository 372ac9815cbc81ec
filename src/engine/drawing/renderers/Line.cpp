#include "engine/drawing/renderers/Line.h"

#include "engine/Engine.h"
#include "engine/drawing/DrawList.h"
#include "engine/drawing/models/Material.h"
#include "engine/motion/MotionValue.h"

namespace engine {

REGISTER(Line);
static const MotionValue lineColour("color", &Line::colour);
static const MotionValue width("width", &Line::width);

void Line::SetPoint(int index, const glm::vec3& point) {
    if (index < 0) return;
    const auto place = static_cast<std::size_t>(index);
    if (place >= points.size()) points.resize(place + 1, points.empty() ? point : points.back());
    points[place] = point;
}

glm::vec3 Line::Point(int index) const {
    return index >= 0 && static_cast<std::size_t>(index) < points.size() ? points[static_cast<std::size_t>(index)] : glm::vec3(0);
}

void Line::Collect(DrawList& list) {
    if (points.size() < 2) return;
    constexpr int LEAPS_A_SECOND = 18;
    const int pieces = jitter > 0 || sag > 0 ? 8 : 1;  // between two points
    std::vector<DrawList::RibbonPoint> ribbon;
    Random leaps(static_cast<std::uint64_t>(list.time * LEAPS_A_SECOND) + 1 + object.Number());
    const std::size_t last = (points.size() - 1) * static_cast<std::size_t>(pieces);
    for (std::size_t i = 0; i <= last; ++i) {
        const std::size_t at = std::min(i / static_cast<std::size_t>(pieces), points.size() - 2);
        const float share = static_cast<float>(i - at * static_cast<std::size_t>(pieces)) / static_cast<float>(pieces);
        glm::vec3 point = glm::mix(points[at], points[at + 1], share);
        point.y -= sag * 4 * share * (1 - share);
        if (jitter > 0 && i > 0 && i < last)
            point += (glm::vec3(leaps.NextReal(), leaps.NextReal(), leaps.NextReal()) * 2.f - 1.f) * jitter;
        if (!inWorld) point = object->TransformPoint(point);
        const float along = static_cast<float>(i) / static_cast<float>(last);
        ribbon.push_back({point, glm::mix(width, endWidth, along), glm::mix(colour, endColour, along) * SharedMaterial()->colour});
    }
    list.AddRibbon(ribbon, glow, *SharedMaterial(), flow);
}

void Line::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(points, inWorld, width, endWidth, colour, endColour, glow, jitter, sag, flow);
}

}  // namespace engine
