#include "engine/views/widgets/Appear.h"

#include "engine/Engine.h"

namespace engine {

namespace {
REGISTER(Appear);
constexpr float WAY = 90;  // units
}  // namespace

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
    FIELDS(kind);
    Component::Describe(f);
    FIELDS(seconds, delay);
}

}  // namespace engine
