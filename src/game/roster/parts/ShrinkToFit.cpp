#include "game/roster/parts/ShrinkToFit.h"

#include "engine/views/layout/Rect.h"

namespace game {

REGISTER(ShrinkToFit);

void ShrinkToFit::OnLateUpdate() {
    constexpr float SMALLEST = 0.3f;
    const glm::vec2 room = object->Parent()->GetComponent<Rect>()->Size();
    const float scale = std::clamp((room.y - freeAbove) / height, SMALLEST, 1.f);
    const glm::vec2 size(room.x / scale, height);  // so that its sides stay at its parent's
    const Ref<Rect> rect = GetComponent<Rect>();
    if (rect->Size() == size) return;
    object->SetLocalScale(scale);
    rect->SetSize(size);
}

void ShrinkToFit::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(height, freeAbove);
}

}  // namespace game
