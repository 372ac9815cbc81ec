/*
 * Puts a price on the base wheel by overriding its steps: the click checks the coins, the drawing
 * takes them, and the end of the spin refreshes the price's colour.
 */
#pragma once

#include "game/shop/wheels/LuckyBagDrawWheelView.h"

namespace game {

// The shop's wheel: coins for each spin.
class ShopLuckyBagDrawViewController : public LuckyBagDrawWheelView {
public:
    Ref<Image> WheelBaseImage;
    Ref<Image> WheelGlowImage;
    Ref<Text> PriceText;

    using LuckyBagDrawWheelView::Init;
    void Init(int _price, const std::shared_ptr<LuckyDrawBag>& _bag);
    void DrawButtonOnClick() override;

    void Describe(Fields& f) override;

private:
    bool StartDrawing() override;
    void OnRotateAnimationComplete() override;
    void UpdatePriceColor();

    // Set by Init and charged again for each spin.
    int price = 0;
};

}  // namespace game
