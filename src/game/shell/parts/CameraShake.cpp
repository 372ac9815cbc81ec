#include "game/shell/parts/CameraShake.h"

namespace game {

REGISTER(CameraShake);

void CameraShake::OnLateUpdate() {
    if (shakeDuration <= 0 && !isShaking) return;
    if (!isShaking) originalPos = object->LocalPosition();
    isShaking = shakeDuration > 0;
    shakeDuration = std::max(shakeDuration - Time::delta * decreaseFactor, 0.f);
    object->SetLocalPosition(isShaking ? originalPos + Astray() * shakeAmount * reach : originalPos);
}

// A random point within a ball of one metre.
glm::vec3 CameraShake::Astray() {
    for (;;) {
        const glm::vec3 point = glm::vec3(Random::drawing.NextReal(), Random::drawing.NextReal(), Random::drawing.NextReal()) * 2.f - 1.f;
        if (glm::dot(point, point) <= 1) return point;
    }
}

void CameraShake::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(decreaseFactor, reach);
}

}  // namespace game
