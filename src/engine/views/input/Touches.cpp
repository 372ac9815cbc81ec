#include "engine/views/input/Touches.h"

#include "engine/Engine.h"
#include "engine/views/ViewParts.h"
#include "engine/views/input/Input.h"
#include "engine/views/layout/Canvas.h"
#include "engine/views/layout/Layout.h"
#include "engine/views/widgets/Group.h"
#include "engine/views/widgets/Mask.h"
#include "engine/views/widgets/ScrollView.h"
#include "engine/views/widgets/TextField.h"

namespace engine {

namespace {
constexpr float TAP_UNITS = 20;  // a finger that moves further drags
constexpr double HOLD_SECONDS = 0.5;

template <class F> void Tell(const Ref<Object>& object, F call) {
    if (!object) return;
    const std::vector<Component*> components = object->Components();
    for (Component* component : components)
        if (auto* handler = dynamic_cast<PointerHandler*>(component); handler && component->IsActive())
            World::Try(object, [&] { call(*handler); });
}

bool CutsOff(const ViewParts& parts) { return (parts.mask && parts.mask->Enabled()) || parts.scroll; }
bool TakesInput(const ViewParts& parts) { return !parts.group || !parts.group->Enabled() || parts.group->input; }

bool IsSolid(const ViewParts& parts) {
    for (const Widget* widget : parts.widgets)
        if (widget->solid && widget->Enabled()) return true;
    for (const PointerHandler* handler : parts.handlers)
        if (dynamic_cast<const Component*>(handler)->Enabled() && !dynamic_cast<const Widget*>(handler)) return true;
    return false;
}
}  // namespace

Object* Touches::HitIn(Rect& rect, const glm::vec2& position) {
    const ViewParts& parts = rect.Parts();
    if (!TakesInput(parts)) return nullptr;
    const bool inside = rect.Contains(position);
    if (CutsOff(parts) && !inside) return nullptr;
    for (int i = rect.object->ChildCount() - 1; i >= 0; --i) {
        const Ref<Object> child = rect.object->Child(i);
        Rect* childRect = child->ActiveSelf() ? Rect::On(*child) : nullptr;
        if (!childRect) continue;
        const Canvas* canvas = childRect->Parts().canvas;
        if (canvas && (!canvas->Enabled() || Layout::HasOwnOrder(*canvas))) continue;
        if (Object* hit = HitIn(*childRect, position)) return hit;
    }
    return inside && IsSolid(parts) ? rect.object.Get() : nullptr;
}

bool Touches::IsReachable(const Object& object, const glm::vec2& position) {
    for (Ref<Object> at = object.Parent(); at; at = at->Parent()) {
        Rect* rect = Rect::On(*at);
        if (!rect) continue;
        const ViewParts& parts = rect->Parts();
        if (!TakesInput(parts) || (CutsOff(parts) && !rect->Contains(position))) return false;
    }
    return true;
}

Ref<Object> Touches::Hit(const glm::vec2& position) {
    const std::vector<Canvas*> canvases = Layout::Sorted();
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
        Rect* rect = Rect::On(*(*canvas)->object);
        if (!rect || !IsReachable(*rect->object, position)) continue;
        if (Object* hit = HitIn(*rect, position)) return hit;
    }
    return nullptr;
}

Ref<Object> Touches::HandlerAt(const Ref<Object>& object) {
    for (Ref<Object> at = object; at; at = at->Parent())
        for (Component* component : at->Components())
            if (dynamic_cast<PointerHandler*>(component) && component->IsActive()) return at;
    return nullptr;
}

bool Touches::IsInside(const Finger& finger) {
    const Ref<Object> hit = Hit(finger.pointer.position);
    return finger.owner && hit && HandlerAt(hit) == finger.owner;
}

void Touches::SetInside(Finger& finger, bool inside) {
    if (std::exchange(finger.inside, inside) == inside) return;
    const Pointer pointer = finger.pointer;
    Tell(finger.owner, [&](PointerHandler& handler) { inside ? handler.OnPointerEnter(pointer) : handler.OnPointerLeave(pointer); });
}

void Touches::Down(int id, const glm::vec2& position) {
    std::erase_if(fingers, [id](const Finger& finger) { return finger.pointer.finger == id; });
    Finger finger;
    finger.pointer = {id, position, glm::vec2(0), position, Time::real, false};
    finger.owner = HandlerAt(Hit(position));
    if (const Ref<TextField> field = Input::Focused(); field && field->object != finger.owner) field->EndFocus();
    for (Ref<Object> at = finger.owner; at; at = at->Parent())
        if (const Ref<ScrollView> list = at->GetComponent<ScrollView>()) {
            if (list->Rushes()) finger.owner = at;  // who stops a list means nothing in it
            list->Stop();
        }
    const Pointer pointer = finger.pointer;
    SetInside(finger, static_cast<bool>(finger.owner));
    fingers.push_back(finger);
    Tell(finger.owner, [&](PointerHandler& handler) { handler.OnPointerDown(pointer); });
}

// The drag goes to the nearest that keeps drags; if that isn't the pressed one, the press ends without a click.
void Touches::BeginDrag(Finger& finger) {
    const Pointer pointer = finger.pointer;
    for (Ref<Object> at = finger.owner; at && !finger.dragOwner; at = at->Parent())
        for (Component* component : at->Components())
            if (auto* handler = dynamic_cast<PointerHandler*>(component); handler && component->IsActive() && handler->TakesDrag(pointer))
                finger.dragOwner = at;
    if (!finger.dragOwner) return;
    if (finger.dragOwner != finger.owner) {
        const Ref<Object> pressed = finger.owner;
        SetInside(finger, false);
        Tell(pressed, [&](PointerHandler& handler) { handler.OnPointerUp(pointer); });
        finger.owner = nullptr;
    }
    Tell(finger.dragOwner, [&](PointerHandler& handler) { handler.OnPointerDragBegin(pointer); });
}

void Touches::Move(int id, const glm::vec2& position) {
    const auto found = std::find_if(fingers.begin(), fingers.end(), [id](const Finger& finger) { return finger.pointer.finger == id; });
    if (found == fingers.end() || found->pointer.position == position) return;
    Finger finger = *found;  // what is told may change the list
    finger.pointer.movement = position - finger.pointer.position;
    finger.pointer.position = position;
    if (glm::distance(position, finger.pointer.pressedAt) > TAP_UNITS) {
        finger.pointer.dragging = true;
        if (!finger.dragOwner) BeginDrag(finger);  // also later on: who pulls a list up may set out sideways
    }
    const Pointer pointer = finger.pointer;
    Tell(finger.dragOwner, [&](PointerHandler& handler) { handler.OnPointerDrag(pointer); });
    if (finger.owner) SetInside(finger, IsInside(finger));
    for (Finger& entry : fingers)
        if (entry.pointer.finger == id) entry = finger;
}

void Touches::Up(int id, const glm::vec2& position, bool isCancelled) {
    Move(id, position);
    const auto found = std::find_if(fingers.begin(), fingers.end(), [id](const Finger& finger) { return finger.pointer.finger == id; });
    if (found == fingers.end()) return;
    Finger finger = *found;
    fingers.erase(found);
    finger.pointer.cancelled = isCancelled;
    const Pointer pointer = finger.pointer;
    Tell(finger.dragOwner, [&](PointerHandler& handler) { handler.OnPointerDragEnd(pointer); });
    const bool clicks = !isCancelled && finger.owner && !finger.dragOwner && IsInside(finger);
    Tell(finger.owner, [&](PointerHandler& handler) { handler.OnPointerUp(pointer); });
    if (clicks) Tell(finger.owner, [&](PointerHandler& handler) { handler.OnPointerClick(pointer); });
    SetInside(finger, false);
}

void Touches::Frame() {
    for (Finger& finger : fingers) {
        if (finger.held || finger.pointer.dragging || !finger.inside || Time::real - finger.pointer.pressedSince < HOLD_SECONDS - 1e-3)
            continue;
        finger.held = true;
        const Pointer pointer = finger.pointer;
        const Ref<Object> owner = finger.owner;
        Tell(owner, [&](PointerHandler& handler) { handler.OnPointerHold(pointer); });
        return;  // the list may have changed; others have their turn in the next frame
    }
}

void Touches::Forget() { fingers.clear(); }

}  // namespace engine
