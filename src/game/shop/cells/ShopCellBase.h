#pragma once

#include <string>

#include "game/Prelude.h"
#include "game/shop/purchases/ProductKey.h"

namespace game {

class BundleSaleContainer;
class ConfirmToBuyController;

// Anything that the shop offers.
class ShopCellBase : public Component {
public:
    enum class Refresh { Daily, Weekly, Monthly };
    enum class Caption { Recruit, Forge, Buy, Bundle, Repair };  // of the button that buys it

    Ref<Text> PriceText;
    Ref<Object> SoldOutBlockObj;               // may be none
    Ref<BundleSaleContainer> bundleContainer;  // sets itself; none: the cell stands alone
    bool isDisplaying = false;                 // its container may show it

    // Until the next midnight, Monday or first of a month, by the game's clock.
    static double SecondsToRefresh(Refresh refreshType);
    static void ColorPrice(const Ref<Text>& price, bool isAffordable);

    virtual void Init() {}
    virtual void Init(const std::string& /*eventKey*/) {}
    virtual void UpdateRefreshTimer(double /*deltatime*/) {}
    virtual void ResetRefreshTimer() {}                             // the clock was corrected
    virtual void UpdateText() {}                                    // in another language
    virtual bool TakeProduct(ProductKey /*key*/) { return false; }  // of an event; false: it sells its own
    virtual Caption BuyCaption() const { return Caption::Buy; }
    virtual void Explain(ConfirmToBuyController& /*box*/) {}  // what it sells, in the box that asks
    bool IsSoldOut() const { return SoldOutBlockObj && SoldOutBlockObj->ActiveSelf(); }

    void OnCreate() override;
    void Describe(Fields& f) override;

protected:
    void ShowSoldOut(bool isSoldOut);

private:
    void SetUpLongPressButton();
};

}  // namespace game
