#include "engine/drawing/renderers/Trail.h"

#include "engine/Engine.h"
#include "engine/drawing/DrawList.h"
#include "engine/drawing/models/Material.h"

namespace engine {

REGISTER(Trail);

void Trail::Clear() { points.clear(); }

void Trail::OnEnable() {
    Renderer::OnEnable();
    Clear();
}

void Trail::OnLateUpdate() {
    constexpr float LEAST_STEP = 0.03f;  // metres between two points
    std::size_t gone = 0;
    while (gone < points.size() && points[gone].time < Time::now - time) ++gone;
    points.erase(points.begin(), points.begin() + static_cast<std::ptrdiff_t>(gone));
    if (!emitting) return;
    const glm::vec3 position = object->Position();
    if (points.empty() || glm::distance(points.back().position, position) > LEAST_STEP) points.push_back({position, Time::now});
}

void Trail::Collect(DrawList& list) {
    if (points.empty()) return;
    std::vector<DrawList::RibbonPoint> ribbon;
    ribbon.reserve(points.size() + 1);
    const auto put = [&](const glm::vec3& position, double when) {
        const float age = std::clamp(static_cast<float>((list.time - when) / std::max(time, 0.01f)), 0.f, 1.f);
        ribbon.push_back({position, glm::mix(width, endWidth, age), glm::mix(colour, endColour, age) * SharedMaterial()->colour});
    };
    for (const Point& point : points) put(point.position, point.time);
    if (emitting) put(glm::vec3(Place()[3]), list.time);
    list.AddRibbon(ribbon, glow, *SharedMaterial());
}

void Trail::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(time, width, endWidth, colour, endColour, glow, emitting);
    CALLS(Clear);
}

}  // namespace engine
