#include "game/shell/parts/RainbowText.h"

#include "engine/motion/Tween.h"
#include "engine/views/widgets/Text.h"

namespace game {

REGISTER(RainbowText);

float RainbowText::HueAt(double seconds, float speed) {
    const double turn = std::fmod(seconds / speed, 2);
    return static_cast<float>(turn <= 1 ? turn : 2 - turn);
}

// Full colours: one channel is full, one is none, and one lies between.
static glm::vec3 Rainbow(float hue) {
    const glm::vec3 distance = glm::abs(glm::fract(glm::vec3(hue) + glm::vec3(1, 2 / 3.f, 1 / 3.f)) * 6.f - 3.f);
    return glm::clamp(distance - 1.f, 0.f, 1.f);
}

void RainbowText::OnUpdate() { uiText->color = glm::vec4(Rainbow(HueAt(Time::now, speed)), 1); }

void RainbowText::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(uiText, speed);
}

}  // namespace game
