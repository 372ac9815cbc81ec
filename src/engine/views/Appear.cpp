#include "engine/views/Appear.h"

#include "engine/Engine.h"
#include "engine/drawing/Choice.h"

namespace engine {

namespace {
const ComponentType& type = ComponentType::Register<Appear>("Appear");
constexpr float WAY = 90;           // units
}

void Appear::OnEnable() { since = Time::real; }

float Appear::Progress() const { return std::clamp(static_cast<float>(Time::real - since - delay) / std::max(seconds, 0.001f), 0.f, 1.f); }

float Appear::Alpha() const { return std::min(Progress() * 2.5f, 1.f); }

Pose2 Appear::Motion(const glm::vec2& centre) const {
    const float left = 1 - Progress();
    if (left <= 0 || kind == Kind::Fade) return {};
    // A little past its place, then back.
    const float past = 1.6f, way = left * left * ((past + 1) * left - past);
    if (kind != Kind::Pop) return {glm::mat2(1), {0, (kind == Kind::Rise ? -WAY : WAY) * way}};
    const float scale = 1 - 0.3f * way;
    return {glm::mat2(scale), centre * (1 - scale)};
}

void Appear::Describe(Fields& f) {
    DescribeChoice(f, "kind", kind, {"pop", "rise", "fall", "fade"});
    Component::Describe(f);
    f("seconds", seconds);
    f("delay", delay);
}

} // namespace engine
