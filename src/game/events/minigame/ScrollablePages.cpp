#include "game/events/minigame/ScrollablePages.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"

namespace game {

REGISTER(ScrollablePages);

void ScrollablePages::OnCreate() {
    scrollRect->dragBegin.Add(this, [this] { snapping.Kill(); });
    scrollRect->dragEnd.Add(this, [this] { Snap(); });
    // A mouse wheel would leave it between two pages, or on another than the chosen one.
    scrollRect->moved.Add(this, [this] {
        if (!snapping && !scrollRect->IsDragged()) ScrollTo(PagePosition());
    });
}

int ScrollablePages::PageCount() const { return scrollRect->content->object->ChildCount(); }

void ScrollablePages::JumpBy(int pages) {
    snapping.Kill();
    currPage = (currPage + pages + PageCount()) % PageCount();
    ScrollTo(PagePosition());
}

void ScrollablePages::Snap() {
    constexpr float ROUND_THE_END = 4;  // times as fast
    const float from = scrollRect->NormalizedPosition().x, pulledTo = scrollRect->NormalizedPull().x;
    const int wanted = currPage + std::clamp(RoundToInt(pulledTo / PagePercentage()) - currPage, -1, 1);
    currPage = (wanted + PageCount()) % PageCount();
    const float to = PagePosition(), speed = SnapSpeed * (wanted == currPage ? 1 : ROUND_THE_END);
    snapping = Tween::Value(this, from, to, std::abs(to - from) / speed, [this](float position) { ScrollTo(position); }).Ease(curve);
}

void ScrollablePages::ScrollTo(float position) {
    scrollRect->Stop();
    scrollRect->SetNormalizedPosition({std::clamp(position, 0.f, 1.f), 1});
}

void ScrollablePages::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(scrollRect, SnapSpeed, curve);
    CALLS(PreviousPage, NextPage);
}

}  // namespace game
