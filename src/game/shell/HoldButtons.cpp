// Controls that answer to being held.
#include "engine/views/Button.h"
#include "game/shell/LongPressButton.h"
#include "game/shell/RepeatingButton.h"

namespace game {

static const ComponentType& repeating = ComponentType::Register<RepeatingButton>("RepeatingButton");
static const ComponentType& longPress = ComponentType::Register<LongPressButton>("LongPressButton");

bool RepeatingButton::IsUsable() {
    if (!RelatedButton) RelatedButton = GetComponent<Button>();
    return !RelatedButton || RelatedButton->IsInteractable();
}

void RepeatingButton::OnPointerDown(const Pointer&) {
    if (!IsUsable()) return;
    isHoldingDown = true;
    if (!holding) holding = StartRoutine(Hold());
}

void RepeatingButton::OnPointerUp(const Pointer&) {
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
    f("holdTime", holdTime);
    f("startHoldTime", startHoldTime);
    f("RelatedButton", RelatedButton);
    f("OnTick", OnTick);
}

} // namespace game
