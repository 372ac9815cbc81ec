#pragma once

#include "engine/motion/Tween.h"
#include "game/Prelude.h"

namespace game {

// Pages side by side in a scroll view, at least two. A drag turns one at most; beyond either end comes the other.
class ScrollablePages : public Component {
public:
    Ref<ScrollView> scrollRect;  // its content's children are the pages
    float SnapSpeed = 2;         // whole widths of the row a second
    Ease curve = Ease::Linear;

    int GetCurrentPage() const { return currPage; }
    void PreviousPage() { JumpBy(-1); }
    void NextPage() { JumpBy(1); }

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    int PageCount() const;
    float PagePercentage() const { return 1 / static_cast<float>(PageCount() - 1); }
    float PagePosition() const { return PagePercentage() * static_cast<float>(currPage); }
    void JumpBy(int pages);
    void Snap();
    void ScrollTo(float position);

    int currPage = 0;
    Tween snapping;
};

}  // namespace game
