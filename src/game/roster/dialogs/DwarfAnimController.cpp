#include "game/roster/dialogs/DwarfAnimController.h"

#include "engine/drawing/renderers/Trail.h"
#include "engine/motion/Animator.h"
#include "engine/views/input/Input.h"

namespace game {

REGISTER(DwarfAnimController);

void DwarfAnimController::OnEnable() {
    isAttacking = false;
    activateTrails(false);
}

void DwarfAnimController::OnUpdate() {
    if (Input::PointerDown() && !isAttacking) StartRoutine(Swing());
}

Routine DwarfAnimController::Swing() {
    isAttacking = true;
    GetComponent<Animator>()->SetTrigger("Attack");
    activateTrails(true);
    co_await Seconds(1);
    activateTrails(false);
    isAttacking = false;
}

void DwarfAnimController::activateTrails(bool state) {
    for (const Ref<Trail>& trail : object->GetComponentsInChildren<Trail>()) trail->SetEnabled(state);
}

}  // namespace game
