#include "engine/views/widgets/ScrollView.h"

#include "engine/Engine.h"
#include "engine/drawing/Smoothing.h"
#include "engine/views/layout/Layout.h"

namespace engine {

namespace {
REGISTER(ScrollView);

constexpr float KEPT_SPEED = 0.135f;     // of the speed, after a second
constexpr float SPRING_SECONDS = 0.09f;  // in which most of the way back from past an end is made
constexpr float SLOWEST = 8;             // units a second; slower ones stand still
constexpr float WHEEL_STEP = 120;        // units

// The further past the end, the less it follows.
float Elastic(float over, float view) {
    const float part = std::abs(over) * 0.55f / std::max(view, 1.f);
    return std::copysign((1 - 1 / (part + 1)) * view, over);
}
}  // namespace

void ScrollView::OnCreate() {
    Widget::OnCreate();
    if (!content) {
        Ref<Object> inner = object->Child("content");
        if (!inner) inner = object->ChildCount() > 0 ? object->Child(0) : Object::Create("content", object);
        content = inner->GetComponent<Rect>();
        if (!content) content = inner->AddComponent<Rect>();
    }
    if (!content->object->IsUnder(object) || content->object == object) return;
    content->SetAnchor(!horizontal ? "fill-top" : !vertical ? "fill-left" : "top-left");
    if (horizontal && !vertical) content->SetPivot({0, 0.5f});
    else if (!horizontal) content->SetPivot({0.5f, 1});
    SetScroll({0, 0});
}

glm::vec2 ScrollView::Range() const { return glm::max(content->Size() - rect->Size(), glm::vec2(0)); }

// From the upper left end.
glm::vec2 ScrollView::Scroll() const { return content->Position() * glm::vec2(-1, 1); }

void ScrollView::SetScroll(const glm::vec2& scroll) {
    const glm::vec2 now = Scroll();
    content->SetPosition({horizontal ? -scroll.x : -now.x, vertical ? scroll.y : now.y});
}

glm::vec2 ScrollView::Normalized(const glm::vec2& scroll) const {
    const glm::vec2 range = Range();
    return {range.x > 0 ? scroll.x / range.x : 0, range.y > 0 ? 1 - scroll.y / range.y : 1};
}

void ScrollView::SetNormalizedPosition(const glm::vec2& position) {
    Stop();
    SetScroll(Range() * glm::vec2(position.x, 1 - position.y));
}

void ScrollView::Stop() {
    velocity = glm::vec2(0);
    gliding = false;
}

void ScrollView::Show(const Ref<Rect>& inside, bool glide) {
    const Box view = rect->LocalBox();
    const glm::vec2 low = rect->ToLocal(inside->ScreenBox().min), high = rect->ToLocal(inside->ScreenBox().max);
    glm::vec2 target = Scroll();
    if (high.y > view.max.y) target.y -= high.y - view.max.y;
    else if (low.y < view.min.y) target.y += view.min.y - low.y;
    if (low.x < view.min.x) target.x -= view.min.x - low.x;
    else if (high.x > view.max.x) target.x += high.x - view.max.x;
    GlideTo(target, glide);
}

void ScrollView::GlideTo(const glm::vec2& scroll, bool glide) {
    Stop();
    glideTo = glm::clamp(scroll, glm::vec2(0), Range());
    gliding = glide;
    if (!glide) SetScroll(glideTo);
}

bool ScrollView::Rushes() const {
    constexpr float FAST = 400;  // units a second
    return !dragged && glm::length(velocity) > FAST;
}

bool ScrollView::TakesDrag(const Pointer& pointer) const {
    if (!scrollable || !IsActive()) return false;
    const glm::vec2 way = glm::abs(pointer.position - pointer.pressedAt);
    return (horizontal && vertical) || (way.x > way.y ? horizontal : vertical);
}

void ScrollView::OnPointerDragBegin(const Pointer&) {
    Stop();
    dragged = true;
    pulled = Scroll();
    dragBegin.Invoke();
}

void ScrollView::OnPointerDrag(const Pointer& pointer) {
    pulled += pointer.movement * glm::vec2(-1, 1);
    const glm::vec2 range = Range(), view = rect->Size();
    glm::vec2 scroll = glm::clamp(pulled, glm::vec2(0), range);
    if (elastic)
        for (int axis = 0; axis < 2; ++axis) scroll[axis] += Elastic(pulled[axis] - scroll[axis], view[axis]);
    SetScroll(scroll);
}

void ScrollView::OnPointerDragEnd(const Pointer&) {
    dragged = false;
    dragEnd.Invoke();
}

void ScrollView::Wheel(const glm::vec2& steps) {
    if (!scrollable) return;
    const glm::vec2 from = gliding ? glideTo : Scroll();
    GlideTo(from + glm::vec2(vertical ? steps.x : steps.x - steps.y, -steps.y) * WHEEL_STEP, true);
}

void ScrollView::OnDisable() {
    dragged = false;
    Stop();
}

void ScrollView::OnLateUpdate() {
    if (!content) return;
    constexpr auto STEP = static_cast<float>(Time::STEP);
    const glm::vec2 scroll = Scroll(), inside = glm::clamp(scroll, glm::vec2(0), Range());
    if (dragged) {
        velocity = glm::mix(velocity, (scroll - lastScroll) / STEP, 0.5f);
    } else if (gliding) {
        SetScroll(glm::mix(scroll, glideTo, 0.25f));
        if (glm::distance(scroll, glideTo) < 1) {
            SetScroll(glideTo);
            gliding = false;
        }
    } else if (scroll != inside || velocity != glm::vec2(0)) {
        glm::vec2 next = scroll;
        for (int axis = 0; axis < 2; ++axis) {
            if (scroll[axis] != inside[axis]) {  // past an end: back, whatever the speed was
                velocity[axis] *= 0.5f;
                next[axis] = glm::mix(scroll[axis] + velocity[axis] * STEP, inside[axis], std::min(STEP / SPRING_SECONDS, 1.f));
                if (std::abs(next[axis] - inside[axis]) < 0.5f) next[axis] = inside[axis];
            } else {
                velocity[axis] *= std::pow(KEPT_SPEED, STEP);
                if (std::abs(velocity[axis]) < SLOWEST) velocity[axis] = 0;
                next[axis] += velocity[axis] * STEP;
            }
        }
        if (!elastic) next = glm::clamp(next, glm::vec2(0), Range());
        SetScroll(next);
    }
    const glm::vec2 now = Scroll();
    step = now - std::exchange(lastScroll, now);
    if (step != glm::vec2(0)) moved.Invoke();
}

glm::vec2 ScrollView::ChildShift() const { return Smoothing::on ? step * glm::vec2(1, -1) * (1 - Smoothing::share) : glm::vec2(0); }

void ScrollView::Describe(Fields& f) {
    FIELDS(horizontal);
    Widget::Describe(f);
    FIELDS(vertical, content, elastic, scrollable, cornerRadius, moved, dragBegin, dragEnd);
}

}  // namespace engine
