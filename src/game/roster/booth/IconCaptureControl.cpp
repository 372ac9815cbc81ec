#include "game/roster/booth/IconCaptureControl.h"

#include "engine/drawing/Screen.h"
#include "engine/views/layout/Rect.h"

namespace game {

REGISTER(IconCaptureControl);

void IconCaptureControl::OnStart() { GetComponent<Rect>()->SetSize(glm::vec2(2 * HALF_SIDE)); }

void IconCaptureControl::OnPointerDown(const Pointer& pointer) { positionDiff = pointer.position - glm::vec2(object->Position()); }

void IconCaptureControl::OnPointerDrag(const Pointer& pointer) {
    constexpr float FREE_BELOW = 400, FREE_ABOVE = 225;  // units
    const glm::vec2 least(HALF_SIDE, HALF_SIDE + FREE_BELOW), most(Screen::WIDTH - HALF_SIDE, Screen::Height() - HALF_SIDE - FREE_ABOVE);
    object->SetPosition({glm::clamp(pointer.position - positionDiff, least, most), 0});
}

}  // namespace game
