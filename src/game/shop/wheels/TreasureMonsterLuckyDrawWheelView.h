#pragma once

#include "game/shop/wheels/LuckyBagDrawWheelView.h"

namespace game {

class AdsCell;

// The prize wheel that a treasure monster leaves behind: one free spin, then a second wheel for an advert. The run waits.
class TreasureMonsterLuckyDrawWheelView : public LuckyBagDrawWheelView {
public:
    // All are none on the second wheel.
    Ref<TreasureMonsterLuckyDrawWheelView> SubWheel;
    Ref<ClipPlayer> MoveToNextAnimController;  // brings it in, and then calls OnAnimationCompleteFollowUp
    Ref<AdsCell> adsCell;
    Ref<Text> remainText;

    using LuckyBagDrawWheelView::Init;
    void Init(bool isEvent);
    void OnAnimationCompleteFollowUp();
    void SpinSubWheel();  // an advert's reward
    void CloseView() override;

    void Describe(Fields& f) override;

private:
    bool StartDrawing() override;
    void OnRotateAnimationComplete() override;
    Routine CloseSoon();

    Ref<TreasureMonsterLuckyDrawWheelView> mainWheel;  // of the second wheel
};

}  // namespace game
