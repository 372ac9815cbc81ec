#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

// Asks how many levels of the open pass to buy.
class UnlockBattlePassLevelPopUpView : public PopUpViewBase {
public:
    Ref<Text> CurrGemText;
    Ref<Text> ProductCountText;
    Ref<Text> PriceText;
    Ref<Object> AddGemButton;  // only where there is a shop

    static void ShowPrice(const Ref<Text>& text, int levels);  // red when the gems don't cover it
    static bool CheckGems(int levels);                         // tells the player when they don't

    void Init() override;
    void AddBuyProductCount(int add);
    void SetBuyProductCount(bool toMax);
    void PurchaseButtonOnClick();
    void AddGemButtonOnClick();

    void Describe(Fields& f) override;

private:
    void SetCount(int count);

    int maxUnlockCount = 1;
    int productCount = 1;
};

}  // namespace game
