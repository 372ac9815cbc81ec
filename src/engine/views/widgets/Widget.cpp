#include "engine/views/widgets/Widget.h"

#include "engine/Engine.h"
#include "engine/motion/MotionValue.h"

namespace engine {

namespace {
const MotionValue color("color", &Widget::color);
}

void Widget::OnCreate() {
    rect = object->GetComponent<Rect>();
    if (!rect) rect = object->AddComponent<Rect>();
}

void Widget::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(color, solid);
}

}  // namespace engine
