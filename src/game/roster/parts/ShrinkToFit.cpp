#include "game/roster/parts/ShrinkToFit.h"

#include "engine/views/layout/Rect.h"

namespace game {

REGISTER(ShrinkToFit);

static constexpr float STEP = 176;  // units from one child of a column to the next

void ShrinkToFit::OnLateUpdate() {
    constexpr float SMALLEST = 0.3f, FOLDS = 0.75f;
    const glm::vec2 room = object->Parent()->GetComponent<Rect>()->Size();
    Fold(freeAboveFolded > 0 && room.y - freeAbove < height * FOLDS && !(unfolded && unfolded->Active()));
    const float needed = isFolded ? height - 2 * STEP : height, above = isFolded ? freeAboveFolded : freeAbove;
    const float scale = std::clamp((room.y - above) / needed, SMALLEST, 1.f);
    const glm::vec2 size(room.x / scale, needed);  // so that its sides stay at its parent's
    const Ref<Rect> rect = GetComponent<Rect>();
    if (rect->Size() == size) return;
    object->SetLocalScale(scale);
    rect->SetSize(size);
}

void ShrinkToFit::Fold(bool folds) {
    if (std::exchange(isFolded, folds) == folds) return;
    for (const Ref<Object>& child : object->Children()) {
        const Ref<Rect> place = child->GetComponent<Rect>();
        glm::vec2 at = place->Position();
        const bool isLower = folds ? at.y < 2 * STEP : std::abs(at.x) > STEP;
        if (isLower) at.x += std::copysign(STEP, at.x) * (folds ? 1.f : -1.f);
        else at.y += folds ? -2 * STEP : 2 * STEP;
        place->SetPosition(at);
    }
}

void ShrinkToFit::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(height, freeAbove, freeAboveFolded, unfolded);
}

}  // namespace game
