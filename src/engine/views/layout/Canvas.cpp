#include "engine/views/layout/Canvas.h"

#include "engine/Engine.h"
#include "engine/drawing/Screen.h"
#include "engine/views/layout/Layout.h"

namespace engine {

namespace {
REGISTER(Canvas);
REGISTER(SafeArea);

Ref<Rect> RectOf(const Ref<Object>& object) {
    Ref<Rect> rect = object->GetComponent<Rect>();
    return rect ? rect : object->AddComponent<Rect>();
}
}  // namespace

void Canvas::OnCreate() {
    Layout::canvases.push_back(this);
    const Ref<Rect> rect = RectOf(object);
    const Ref<Object> parent = object->Parent();
    const bool isWithin = parent && parent->GetComponentInParent<Rect>();
    if (isWithin && !(rect->IsAutomatic(0) && rect->IsAutomatic(1))) return;  // a page has no size of its own
    rect->SetAnchor("fill");
    rect->SetMargin(glm::vec4(0));
}

void Canvas::OnDestroy() { std::erase(Layout::canvases, this); }

void Canvas::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(order);
}

void SafeArea::OnCreate() {
    const Ref<Rect> rect = RectOf(object);
    rect->SetAnchor("fill");
    rect->SetMargin(Screen::insets);
}

}  // namespace engine
