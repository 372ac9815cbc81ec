#include "engine/views/Group.h"

#include "engine/Engine.h"
#include "engine/motion/MotionValue.h"

namespace engine {

namespace {
const ComponentType& type = ComponentType::Register<Group>("Group");
const MotionValue alpha("alpha", &Group::alpha);
}

void Group::Describe(Fields& f) {
    Component::Describe(f);
    f("alpha", alpha);
    f("input", input);
    f("interactable", interactable);
}

} // namespace engine
