// Draws all shown canvases over what the cameras see.
#include "engine/Engine.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/views/ViewParts.h"
#include "engine/views/layout/Canvas.h"
#include "engine/views/layout/Layout.h"
#include "engine/views/painting/Brush.h"
#include "engine/views/widgets/Appear.h"
#include "engine/views/widgets/Group.h"
#include "engine/views/widgets/Mask.h"
#include "engine/views/widgets/ScrollView.h"

namespace engine {

namespace {
// What a widget takes over from those above it.
struct Surroundings {
    Pose2 motion;  // of pressed buttons and pop-ups that appear; drawn only
    float alpha = 1;
    bool grey = false;
    bool locked = false;  // by a group: buttons and fields are grey
    Box clip{{-1e5f, -1e5f}, {1e5f, 1e5f}};
    float clipRadius = 0;
};

Pose2 PoseOf(const Object& object) {
    const glm::mat4& world = object.World();
    return {{{world[0].x, world[0].y}, {world[1].x, world[1].y}}, glm::vec2(world[3])};
}

Box Surrounding(const Pose2& pose, const Box& local) {
    Box box{glm::vec2(INFINITY), glm::vec2(-INFINITY)};
    for (const glm::vec2& corner : {local.min, local.max, glm::vec2(local.min.x, local.max.y), glm::vec2(local.max.x, local.min.y)})
        box = {glm::min(box.min, pose(corner)), glm::max(box.max, pose(corner))};
    return box;
}

void CutTo(Surroundings& around, const Box& box, float radius) {
    around.clip = around.clip.Common(box);
    around.clip.max = glm::max(around.clip.min, around.clip.max);
    around.clipRadius = radius;
}

// Takes over what a widget does to itself and to all below it.
void Enter(Surroundings& around, Rect& rect, const ViewParts& parts) {
    around.motion.shift += rect.Lag();
    if (parts.group && parts.group->Enabled()) {
        around.alpha *= parts.group->alpha;
        around.locked |= !parts.group->interactable;
    }
    around.grey |= around.locked && !parts.handlers.empty() && !parts.widgets.empty() && !parts.scroll;
    if (parts.appear && parts.appear->IsActive()) {
        const Pose2 pose = PoseOf(*rect.object);
        around.motion = around.motion * parts.appear->Motion(pose(rect.LocalBox().Centre()));
        around.alpha *= parts.appear->Alpha();
    }
}

void Cut(Surroundings& around, Rect& rect, const ViewParts& parts) {
    const Pose2 pose = around.motion * PoseOf(*rect.object);
    if (parts.mask && parts.mask->Enabled()) CutTo(around, Surrounding(pose, rect.LocalBox()), parts.mask->cornerRadius);
    if (parts.scroll && parts.scroll->Enabled()) CutTo(around, Surrounding(pose, rect.LocalBox()), parts.scroll->cornerRadius);
}

void Paint(Brush& brush, Rect& rect, Surroundings around) {
    const ViewParts& parts = rect.Parts();
    Enter(around, rect, parts);
    if (around.alpha < 0.004f || glm::any(glm::lessThanEqual(around.clip.Size(), glm::vec2(0)))) return;
    constexpr float BEYOND = 60;  // units that shadows and outlines reach beyond their rectangle
    const Pose2 pose = around.motion * PoseOf(*rect.object);
    Box seen = Surrounding(pose, rect.LocalBox());
    seen = {seen.min - BEYOND, seen.max + BEYOND};
    if (!parts.widgets.empty() && seen.Meets(around.clip) && seen.Meets({{0, 0}, {Screen::WIDTH, Screen::Height()}})) {
        brush.pose = pose;
        brush.alpha = around.alpha;
        brush.grey = around.grey ? 0.8f : 0;
        brush.clip = around.clip;
        brush.clipRadius = around.clipRadius;
        brush.object = rect.object.Get();
        for (Widget* widget : parts.widgets)
            if (widget->Enabled()) World::Try(rect.object, [&] { widget->Paint(brush); });
    }
    Cut(around, rect, parts);
    for (const Widget* widget : parts.widgets) {
        const glm::vec2 shift = widget->ChildShift();
        if (shift != glm::vec2(0)) around.motion.shift += shift;
        around.grey |= widget->IsGreyed();
    }
    for (int i = 0; i < rect.object->ChildCount(); ++i) {
        const Ref<Object> child = rect.object->Child(i);
        Rect* childRect = child->ActiveSelf() ? Rect::On(*child) : nullptr;
        if (!childRect) continue;
        const Canvas* canvas = childRect->Parts().canvas;
        if (!canvas || (canvas->Enabled() && !Layout::HasOwnOrder(*canvas))) Paint(brush, *childRect, around);
    }
}

// What a canvas with an order of its own takes over from the widgets above it.
Surroundings Above(const Object& object) {
    std::vector<Rect*> above;
    for (Ref<Object> at = object.Parent(); at; at = at->Parent())
        if (Rect* rect = Rect::On(*at)) above.push_back(rect);
    Surroundings around;
    for (auto rect = above.rbegin(); rect != above.rend(); ++rect) {
        Enter(around, **rect, (*rect)->Parts());
        Cut(around, **rect, (*rect)->Parts());
    }
    return around;
}

void PaintCanvases(Brush& brush) {
    Layout::Frame();
    for (const Canvas* canvas : Layout::Sorted())
        if (Rect* rect = Rect::On(*canvas->object)) Paint(brush, *rect, Above(*canvas->object));
}

Brush brush;

bool GatherAll() {
    brush.Begin();
    PaintCanvases(brush);
    return brush.HasChanged();
}

const Screen::Painter painter(0, [] { brush.End(); }, &GatherAll, [] { return brush.CoversScreen(); });
const bool listening = (Screen::OnResize(&Layout::ScreenChanged), true);
}  // namespace

std::vector<Brush::Painted> Brush::OnScreen() {
    std::vector<Painted> painted;
    Brush recording;
    recording.record = &painted;
    PaintCanvases(recording);
    return painted;
}

}  // namespace engine
