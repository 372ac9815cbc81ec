#include "game/run/hud/BossCursor.h"

#include "engine/drawing/Camera.h"
#include "engine/views/Views.h"

namespace game {

REGISTER(BossCursor);

void BossCursor::UpdateCursor() {
    constexpr float REACH = 0.85f;  // of the way from the middle to the edge
    const Ref<Camera> camera = Camera::Main();
    if (!boss || !camera) return;
    const glm::vec3 seen = camera->WorldToScreen(boss->Position());
    const glm::vec2 half = camera->Size() * 0.5f;
    const glm::vec2 way = (glm::vec2(seen) - half) * (seen.z < 0 ? -1.f : 1.f);
    const float beyond = std::max(std::abs(way.x) / half.x, std::abs(way.y) / half.y);  // 1: at the edge
    const bool isShown = beyond > 1 || (seen.z < 0 && beyond > 0);
    iconImage->SetEnabled(isShown);
    arrowImage->SetEnabled(isShown);
    if (!isShown) return;
    GetComponent<Rect>()->Follow(way * (REACH / beyond));
    rotateBase->SetLocalEulerAngles({0, 0, glm::degrees(std::atan2(way.y, way.x)) - 90});
}

void BossCursor::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(rotateBase, iconImage, arrowImage);
}

}  // namespace game
