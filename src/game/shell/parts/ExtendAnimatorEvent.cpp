#include "game/shell/parts/ExtendAnimatorEvent.h"

#include "engine/motion/Animator.h"

namespace game {

REGISTER(ExtendAnimatorEvent);

void ExtendAnimatorEvent::OnCreate() {
    if (!animator) animator = GetComponent<Animator>();
}

void ExtendAnimatorEvent::SetActionSpeed(float speed) { animator->SetFloat("speedMulti", speed); }

void ExtendAnimatorEvent::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(animator);
    CALLS(SetActionSpeed);
}

}  // namespace game
