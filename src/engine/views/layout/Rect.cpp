#include "engine/views/layout/Rect.h"

#include <array>

#include <glm/mat2x2.hpp>

#include "engine/Engine.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Smoothing.h"
#include "engine/motion/MotionValue.h"
#include "engine/views/ViewParts.h"
#include "engine/views/layout/Canvas.h"
#include "engine/views/layout/Container.h"
#include "engine/views/layout/Layout.h"
#include "engine/views/layout/Sides.h"
#include "engine/views/widgets/Appear.h"
#include "engine/views/widgets/Group.h"
#include "engine/views/widgets/Mask.h"
#include "engine/views/widgets/ScrollView.h"

namespace engine {

namespace {
REGISTER(Rect);
const MotionValue size("size", &Rect::Size, &Rect::SetSize);
const MotionValue anchored("anchored", &Rect::Position, &Rect::SetPosition);

struct Preset {
    std::string_view name;
    glm::vec2 min, max, pivot;
};
constexpr float HALF = 0.5f;
const std::array<Preset, 17> presets{{
    {"centre", {HALF, HALF}, {HALF, HALF}, {HALF, HALF}},
    {"center", {HALF, HALF}, {HALF, HALF}, {HALF, HALF}},
    {"top", {HALF, 1}, {HALF, 1}, {HALF, 1}},
    {"bottom", {HALF, 0}, {HALF, 0}, {HALF, 0}},
    {"left", {0, HALF}, {0, HALF}, {0, HALF}},
    {"right", {1, HALF}, {1, HALF}, {1, HALF}},
    {"top-left", {0, 1}, {0, 1}, {0, 1}},
    {"top-right", {1, 1}, {1, 1}, {1, 1}},
    {"bottom-left", {0, 0}, {0, 0}, {0, 0}},
    {"bottom-right", {1, 0}, {1, 0}, {1, 0}},
    {"fill", {0, 0}, {1, 1}, {HALF, HALF}},
    {"fill-top", {0, 1}, {1, 1}, {HALF, 1}},
    {"fill-bottom", {0, 0}, {1, 0}, {HALF, 0}},
    {"fill-left", {0, 0}, {0, 1}, {0, HALF}},
    {"fill-right", {1, 0}, {1, 1}, {1, HALF}},
    {"fill-row", {0, HALF}, {1, HALF}, {HALF, HALF}},
    {"fill-column", {HALF, 0}, {HALF, 1}, {HALF, HALF}},
}};
}  // namespace

Rect* Rect::On(const Object& object) {
    for (Component* component : object.Components())
        if (&component->Type() == &ComponentType::Of<Rect>()) return static_cast<Rect*>(component);
    return nullptr;
}

const ViewParts& Rect::Parts() {
    const std::vector<Component*>& components = object->Components();
    if (parts && parts->count == components.size() && parts->last == components.back()->identity->number) return *parts;
    parts = std::make_shared<ViewParts>();
    parts->count = components.size();
    parts->last = components.back()->identity->number;
    for (Component* component : components) {
        if (auto* widget = dynamic_cast<Widget*>(component)) parts->widgets.push_back(widget);
        if (auto* handler = dynamic_cast<PointerHandler*>(component)) parts->handlers.push_back(handler);
        if (auto* canvas = dynamic_cast<Canvas*>(component)) parts->canvas = canvas;
        if (auto* container = dynamic_cast<Container*>(component)) parts->container = container;
        if (auto* appear = dynamic_cast<Appear*>(component)) parts->appear = appear;
        if (auto* group = dynamic_cast<Group*>(component)) parts->group = group;
        if (auto* mask = dynamic_cast<Mask*>(component)) parts->mask = mask;
        if (auto* scroll = dynamic_cast<ScrollView*>(component)) parts->scroll = scroll;
    }
    return *parts;
}

Rect* Rect::ParentRect() const {
    const Ref<Object> parent = object->Parent();
    return parent ? On(*parent) : nullptr;
}

Box Rect::BoxOf(const Rect* parent) {
    if (!parent) return {{0, 0}, {Screen::WIDTH, Screen::Height()}};
    return Box{{0, 0}, parent->size}.Inside(parent->inset);
}

glm::vec2 Rect::AnchorOffset(const Rect* parent) const {
    const Box box = BoxOf(parent);
    const glm::vec2 origin = parent ? parent->pivot * parent->size : glm::vec2(0);
    return box.min + glm::mix(anchorMin, anchorMax, pivot) * box.Size() - origin;
}

void Rect::PutObject(const glm::vec2& local) {
    object->SetLocalPosition({local, object->LocalPosition().z});
    placedAt = local;
}

void Rect::Sync() const {
    const glm::vec2 local = object->LocalPosition();
    if (local == placedAt) return;
    position = local - AnchorOffset();
    placedAt = local;
}

void Rect::PlaceIn(const Rect* parent) {
    Sync();
    placed = true;
    if (!drivenBy || !parent || drivenBy != parent->object || free) {
        drivenBy = nullptr;
        const glm::vec2 span = (anchorMax - anchorMin) * BoxOf(parent).Size();
        glm::vec2 next;
        for (int axis = 0; axis < 2; ++axis) next[axis] = IsAutomatic(axis) ? natural[axis] : span[axis] + delta[axis];
        PutObject(AnchorOffset(parent) + position);
        if (next == size) return;
        size = next;
    }
    for (int i = 0; i < object->ChildCount(); ++i)
        if (Rect* child = On(*object->Child(i))) child->PlaceIn(this);
}

void Rect::SetAnchors(const glm::vec2& min, const glm::vec2& max) {
    Sync();
    anchorMin = min;
    anchorMax = max;
    if (placed) Place();
    Layout::Changed(*object);
}

void Rect::SetAnchor(std::string_view where) {
    const auto found = std::find_if(presets.begin(), presets.end(), [where](const Preset& preset) { return preset.name == where; });
    if (found == presets.end()) throw std::runtime_error("there is no anchor \"" + std::string(where) + "\"");
    Sync();
    pivot = found->pivot;
    SetAnchors(found->min, found->max);
}

void Rect::SetPivot(const glm::vec2& fractions) {
    Sync();
    pivot = fractions;
    if (placed) Place();
    Layout::Changed(*object);
}

glm::vec2 Rect::Position() const {
    Sync();
    return position;
}

void Rect::SetPosition(const glm::vec2& anchored) {
    Sync();
    position = anchored;
    PutObject(placed ? AnchorOffset() + position : position);
}

void Rect::Follow(const glm::vec2& anchored) {
    if (followed != Time::frame) followedFrom = followed == Time::frame - 1 ? Position() : anchored;
    followed = Time::frame;
    SetPosition(anchored);
}

glm::vec2 Rect::Lag() const {
    constexpr float JUMP = 60;  // units in one frame
    if (!Smoothing::on || followed != Time::frame) return glm::vec2(0);
    const glm::vec2 way = followedFrom - Position();
    return glm::length(way) > JUMP ? glm::vec2(0) : way * (1 - Smoothing::share);
}

void Rect::SetSide(int axis, float units) {
    automatic[axis] = units == AUTO;
    delta[axis] = automatic[axis] ? 0 : units - (anchorMax[axis] - anchorMin[axis]) * ParentBox().Size()[axis];
}

void Rect::SetSize(const glm::vec2& units) {
    SetSide(0, units.x);
    SetSide(1, units.y);
    if (placed) Place();
    Layout::Changed(*object);
}

void Rect::SetWidth(float units) {
    SetSide(0, units);
    if (placed) Place();
    Layout::Changed(*object);
}

void Rect::SetHeight(float units) {
    SetSide(1, units);
    if (placed) Place();
    Layout::Changed(*object);
}

void Rect::SetMargin(const glm::vec4& m) {
    Sync();
    const glm::vec2 low{m.x, m.w}, high{m.z, m.y};
    for (int axis = 0; axis < 2; ++axis) {
        const float at = Stretched(axis) ? pivot[axis] : anchorMin[axis];
        position[axis] = low[axis] * (1 - at) - high[axis] * at;
        if (Stretched(axis)) delta[axis] = -(low[axis] + high[axis]);
    }
    PutObject(placed ? AnchorOffset() + position : position);
    if (placed) Place();
    Layout::Changed(*object);
}

glm::vec2 Rect::ToLocal(const glm::vec2& screenPoint) const {
    const glm::mat4& world = object->World();
    const glm::mat2 turn{{world[0].x, world[0].y}, {world[1].x, world[1].y}};
    if (std::abs(glm::determinant(turn)) < 1e-9f) return glm::vec2(INFINITY);  // shrunk to nothing
    return glm::inverse(turn) * (screenPoint - glm::vec2(world[3]));
}

bool Rect::Contains(const glm::vec2& screenPoint) const { return LocalBox().Contains(ToLocal(screenPoint)); }

Box Rect::ScreenBox() const {
    const glm::mat4& world = object->World();
    const Box local = LocalBox();
    Box box{glm::vec2(INFINITY), glm::vec2(-INFINITY)};
    for (const glm::vec2& corner : {local.min, local.max, glm::vec2(local.min.x, local.max.y), glm::vec2(local.max.x, local.min.y)}) {
        const glm::vec2 at = world * glm::vec4(corner, 0, 1);
        box = {glm::min(box.min, at), glm::max(box.max, at)};
    }
    return box;
}

void Rect::LayOut() { Layout::Run(*this, true); }

void Rect::OnCreate() { Place(); }

void Rect::Describe(Fields& f) {
    Component::Describe(f);
    if (placed) Sync();
    if (!f.Writing()) {
        std::string at;
        FIELDS(at);
        if (!at.empty()) SetAnchor(at);
    }
    FIELDS(anchorMin, anchorMax, pivot);
    f("x", position.x);
    f("y", position.y);
    const char* names[] = {"width", "height"};
    for (int axis = 0; axis < 2; ++axis) {
        std::optional<float> units;
        if (f.Writing() && !IsAutomatic(axis)) units = delta[axis];
        f(names[axis], units);
        if (!f.Reading() || !units) continue;
        automatic[axis] = *units == AUTO;
        delta[axis] = automatic[axis] ? 0 : *units;
    }
    FIELDS(weight, free);
    if (f.Writing()) return;
    if (f.Reading()) PutObject(placed ? AnchorOffset() + position : position);
    glm::vec4 margin(NAN);
    DescribeSides(f, "margin", margin);
    if (!std::isnan(margin.x)) SetMargin(margin);
    if (f.Reading() && placed) Place();
    Layout::Changed(*object);
}

}  // namespace engine
