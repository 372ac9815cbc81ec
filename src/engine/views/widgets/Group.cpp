#include "engine/views/widgets/Group.h"

#include "engine/Engine.h"
#include "engine/motion/MotionValue.h"

namespace engine {

namespace {
REGISTER(Group);
const MotionValue alpha("alpha", &Group::alpha);
}  // namespace

void Group::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(alpha, input, interactable);
}

}  // namespace engine
