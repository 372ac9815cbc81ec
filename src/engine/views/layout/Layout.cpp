#include "engine/views/layout/Layout.h"

#include "engine/Engine.h"
#include "engine/core/Lives.h"
#include "engine/drawing/Screen.h"
#include "engine/views/ViewParts.h"
#include "engine/views/layout/Canvas.h"
#include "engine/views/layout/Container.h"
#include "engine/views/widgets/Text.h"

namespace engine {

namespace {
const FrameHook hook(Stage::AfterLateUpdate, 0, &Layout::Frame);
const bool listening = (Lives::onTreeChanged = &Layout::Changed, true);

Container* ContainerOn(Rect& rect) {
    Container* container = rect.Parts().container;
    return container && container->Enabled() ? container : nullptr;
}

// Where an object stands in its tree, root first.
std::vector<int> TreePlace(const Object& object) {
    std::vector<int> place{object.SiblingIndex()};
    for (Ref<Object> at = object.Parent(); at; at = at->Parent()) place.push_back(at->SiblingIndex());
    std::reverse(place.begin(), place.end());
    return place;
}

Canvas* CanvasAbove(const Object& object) {
    for (Ref<Object> at = object.Parent(); at; at = at->Parent())
        if (Rect* rect = Rect::On(*at); rect && rect->Parts().canvas) return rect->Parts().canvas;
    return nullptr;
}

template <class F> void EachChild(const Object& object, F call) {
    for (int i = 0; i < object.ChildCount(); ++i) {
        const Ref<Object> child = object.Child(i);
        if (!child->ActiveSelf()) continue;
        if (Rect* rect = Rect::On(*child)) call(*rect);
    }
}
}  // namespace

bool Layout::IsShown(const Canvas& canvas) {
    if (!canvas.IsActive()) return false;
    const Canvas* above = CanvasAbove(*canvas.object);
    return !above || IsShown(*above);
}

bool Layout::HasOwnOrder(const Canvas& canvas) { return canvas.order != Canvas::AS_PARENT || !CanvasAbove(*canvas.object); }

std::vector<Canvas*> Layout::Sorted() {
    struct Entry {
        int order;
        std::vector<int> place;
        std::uint64_t number;
        Canvas* canvas;
        bool operator<(const Entry& o) const { return std::tie(order, place, number) < std::tie(o.order, o.place, o.number); }
    };
    std::vector<Entry> entries;
    for (Canvas* canvas : canvases)
        if (HasOwnOrder(*canvas) && IsShown(*canvas))
            entries.push_back(
                {canvas->order == Canvas::AS_PARENT ? 0 : canvas->order, TreePlace(*canvas->object), canvas->identity->number, canvas});
    std::sort(entries.begin(), entries.end());
    std::vector<Canvas*> sorted;
    for (const Entry& entry : entries) sorted.push_back(entry.canvas);
    return sorted;
}

void Layout::Frame() {
    LookAtTexts();
    // What is laid out may call for more, as a text that shrinks its row.
    for (int round = 0; round < 3 && !changedTrees.empty(); ++round) {
        const std::set<const Object*> trees = std::exchange(changedTrees, {});
        for (Canvas* canvas : std::vector<Canvas*>(canvases)) {
            if (!canvas->IsAlive() || !canvas->object->Active() || !trees.contains(canvas->object->Root().Get())) continue;
            if (CanvasAbove(*canvas->object)) continue;  // comes with the one above it
            if (Rect* rect = Rect::On(*canvas->object)) World::Try(canvas->object, [&] { Run(*rect, false); });
        }
    }
}

void Layout::ScreenChanged() {
    for (const Ref<Rect>& rect : FindAll<Rect>(true))
        if (!rect->ParentRect()) rect->Place();
    for (const Canvas* canvas : canvases) Changed(*canvas->object);
}

std::vector<Ref<Rect>> Layout::Arranged(Rect& rect) {
    std::vector<Ref<Rect>> children;
    EachChild(*rect.object, [&](Rect& child) {
        if (!child.free) children.push_back(&child);
    });
    return children;
}

struct Layout::Pass {
    Pass() { pass += depth++ == 0; }
    ~Pass() { --depth; }
};

glm::vec2 Layout::Wanted(Rect& rect, float width) {
    const Pass within;
    if (rect.measured.pass != pass || rect.measured.width != width) {
        const glm::vec2 size = Measure(rect, width);
        rect.measured = {pass, width, size};
    }
    return rect.measured.size;
}

glm::vec2 Layout::Measure(Rect& rect, float width) {
    const bool automaticWidth = rect.IsAutomatic(0), automaticHeight = rect.IsAutomatic(1);
    glm::vec2 size = rect.delta;
    if (rect.Stretched(0)) size.x = 0;
    if (rect.Stretched(1)) size.y = 0;
    if (!automaticWidth && !automaticHeight) return size;
    const float given = automaticWidth || rect.Stretched(0) ? width : size.x;

    glm::vec2 natural(0);
    for (Widget* widget : rect.Parts().widgets) natural = glm::max(natural, widget->NaturalSize(given));
    if (Container* container = ContainerOn(rect)) {
        natural = glm::max(natural, container->Fit(rect, given));
    } else if (natural == glm::vec2(0)) {
        EachChild(*rect.object, [&](Rect& child) { natural = glm::max(natural, Wanted(child, given)); });
    }
    if (automaticWidth) size.x = natural.x;
    if (automaticHeight) size.y = natural.y;
    return size;
}

void Layout::Drive(Rect& rect, Container& container, bool all) {
    if (container.paused) return;
    std::vector<Container::Place> places = container.Arrange(rect);
    for (std::size_t i = 0; i < places.size(); ++i) {
        Container::Place& place = places[i];
        const glm::vec2 size = glm::max(place.box.Size(), glm::vec2(0));
        // Kept from the container's pivot: when it grows, a child moves although its distance to the lower left stays.
        place.box = {place.box.min - rect.pivot * rect.size, place.box.max - rect.pivot * rect.size};
        Rect& child = *place.child;
        const bool known = i < container.places.size() && container.places[i] == place && child.drivenBy == rect.object;
        if (known && !all) continue;
        child.drivenBy = rect.object;
        child.PutObject(place.box.min + child.pivot * size);
        child.position = glm::vec2(child.object->LocalPosition()) - child.AnchorOffset(&rect);
        child.size = size;
        child.PlaceIn(&rect);
    }
    container.places = std::move(places);
}

void Layout::Run(Rect& rect, bool all) {
    const Pass within;
    Container* container = ContainerOn(rect);
    if (dynamic_cast<Stack*>(container)) {
        rect.inset = container->padding;
        container = nullptr;
    }
    EachChild(*rect.object, [&](Rect& child) {
        if (container && !child.free) return;
        child.drivenBy = nullptr;
        if (child.IsAutomatic(0) || child.IsAutomatic(1)) child.natural = Wanted(child, child.Stretched(0) ? child.size.x : Rect::AUTO);
        child.PlaceIn(&rect);
    });
    if (container) Drive(rect, *container, all);
    EachChild(*rect.object, [&](Rect& child) { Run(child, all); });
}

}  // namespace engine
