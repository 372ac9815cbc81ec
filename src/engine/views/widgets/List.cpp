#include "engine/views/widgets/List.h"

#include "engine/Engine.h"
#include "engine/views/layout/Layout.h"
#include "engine/views/layout/Sides.h"

namespace engine {

namespace {
REGISTER(List);
}

void List::OnCreate() {
    if (!item) item = object->FindDeep("item");
    if (!content && !object->Child("content")) content = Object::Create("content", object)->AddComponent<Rect>();
    ScrollView::OnCreate();
    if (item) item->SetActive(false);
}

void List::Fill(int next, Show with) {
    show = std::move(with);
    SetCount(next);
}

void List::SetCount(int next) {
    count = std::max(next, 0);
    Measure();
    SetScroll(glm::clamp(Scroll(), glm::vec2(0), Range()));
    Update(true);
}

void List::Measure() {
    if (!item) return;
    const float inner = rect->Size().x - padding.x - padding.z - gap * static_cast<float>(columns - 1);
    cell.x = inner / static_cast<float>(std::max(columns, 1));
    cell.y = Layout::Wanted(*item->GetComponent<Rect>(), cell.x).y;
    const int rows = (count + columns - 1) / std::max(columns, 1);
    content->SetHeight(padding.y + padding.w + static_cast<float>(rows) * (cell.y + gap) - (rows > 0 ? gap : 0));
    seenSize = rect->Size();
}

void List::Put(const Ref<Object>& shownItem, int index) {
    const Ref<Rect> place = shownItem->GetComponent<Rect>();
    const glm::vec2 at{static_cast<float>(index % columns), static_cast<float>(index / columns)};
    place->free = true;
    place->SetAnchors({0, 1}, {0, 1});
    place->SetPivot({0.5f, 0.5f});
    place->SetSize(cell);
    place->SetPosition(glm::vec2(padding.x, -padding.y) + (at * (cell + gap) + cell * 0.5f) * glm::vec2(1, -1));
}

void List::Update(bool refill) {
    if (!item || cell.y <= 0 || columns < 1) return;
    seenScroll = Scroll();
    const float top = seenScroll.y - padding.y, row = cell.y + gap;
    const int first = std::max(static_cast<int>(std::floor(top / row)), 0) * columns;
    const int end = std::min(static_cast<int>(std::ceil((top + rect->Size().y) / row)) * columns, count);

    std::erase_if(shown, [&](const Shown& entry) {
        const bool gone = !entry.object || entry.index < first || entry.index >= end;
        if (gone && entry.object) spare.push_back(entry.object);
        return gone;
    });
    for (int index = first; index < end; ++index) {
        Ref<Object> shownItem = ItemAt(index);
        const bool isNew = !shownItem;
        if (isNew) {
            while (!spare.empty() && !spare.back()) spare.pop_back();
            if (spare.empty()) {
                shownItem = Instantiate(item, content->object);
            } else {
                shownItem = spare.back();
                spare.pop_back();
            }
            shown.push_back({index, shownItem});
            shownItem->SetActive(true);
        }
        if (isNew || refill) Put(shownItem, index);
        if ((isNew || refill) && show) World::Try(shownItem, [&] { show(*shownItem, index); });
    }
    for (const Ref<Object>& unused : spare)
        if (unused) unused->SetActive(false);
}

void List::OnLateUpdate() {
    ScrollView::OnLateUpdate();
    if (seenSize != rect->Size()) {
        Measure();
        Update(true);
    } else if (seenScroll != Scroll()) {
        Update(false);
    }
}

std::vector<Ref<Object>> List::VisibleItems() const {
    std::vector<Shown> sorted = shown;
    std::sort(sorted.begin(), sorted.end(), [](const Shown& a, const Shown& b) { return a.index < b.index; });
    std::vector<Ref<Object>> items;
    for (const Shown& entry : sorted) items.push_back(entry.object);
    return items;
}

Ref<Object> List::ItemAt(int index) const {
    for (const Shown& entry : shown)
        if (entry.index == index) return entry.object;
    return nullptr;
}

void List::ScrollTo(int index, bool glide) {
    GlideTo({0, static_cast<float>(index / std::max(columns, 1)) * (cell.y + gap)}, glide);
    if (!glide) Update(false);
}

void List::Describe(Fields& f) {
    FIELDS(columns);
    ScrollView::Describe(f);
    FIELDS(item, gap);
    DescribeSides(f, "padding", padding);
}

}  // namespace engine
