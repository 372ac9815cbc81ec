#include "engine/drawing/Trail.h"

#include "engine/Engine.h"

namespace engine {

static const ComponentType& type = ComponentType::Register<Trail>("Trail");

void Trail::Clear() { points.clear(); }

void Trail::OnEnable() {
    Renderer::OnEnable();
    Clear();
}

void Trail::OnLateUpdate() {
    constexpr float LEAST_STEP = 0.03f;     // metres between two points
    std::size_t gone = 0;
    while (gone < points.size() && points[gone].time < Time::now - time) ++gone;
    points.erase(points.begin(), points.begin() + static_cast<std::ptrdiff_t>(gone));
    if (!emitting) return;
    const glm::vec3 position = object->Position();
    if (points.empty() || glm::distance(points.back().position, position) > LEAST_STEP) points.push_back({position, Time::now});
}

void Trail::Describe(Fields& fields) {
    Renderer::Describe(fields);
    fields("time", time);
    fields("width", width);
    fields("endWidth", endWidth);
    fields("colour", colour);
    fields("endColour", endColour);
    fields("glow", glow);
    fields("emitting", emitting);
    fields.Call("Clear", &Trail::Clear);
}

} // namespace engine
