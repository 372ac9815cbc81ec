// Controls that answer to being held.
#include "engine/motion/ClipPlayer.h"
#include "engine/views/widgets/Button.h"
#include "game/shell/parts/LongPressButton.h"
#include "game/shell/parts/RepeatingButton.h"

namespace game {

REGISTER(RepeatingButton);
REGISTER(LongPressButton);

void LongPressButton::Animate(const Ref<Object>& cell) {
    const Ref<LongPressButton> button = cell->GetComponent<LongPressButton>();
    if (!button) return;
    const Ref<ClipPlayer> clips = cell->GetComponent<ClipPlayer>();
    button->onPressEvent = [clips] { clips->Play("ShopCellOnPress"); };
    button->onReleaseEvent = [clips] { clips->Play("ShopCellOnRelease"); };
}

bool RepeatingButton::IsUsable() {
    if (!RelatedButton) RelatedButton = GetComponent<Button>();
    return !RelatedButton || RelatedButton->IsInteractable();
}

void RepeatingButton::OnPointerDown(const Pointer&) {
    if (!IsUsable()) return;
    isHoldingDown = true;
    if (!holding) holding = StartRoutine(Hold());
}

void RepeatingButton::OnPointerLeave(const Pointer&) {
    isHoldingDown = false;
    StopAllRoutines();
    holding = {};
}

Routine RepeatingButton::Hold() {
    co_await Seconds(startHoldTime);
    while (isHoldingDown && IsUsable()) {
        OnTick.Invoke();
        co_await Seconds(holdTime);
    }
}

void RepeatingButton::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(holdTime, startHoldTime, RelatedButton, OnTick);
}

}  // namespace game
