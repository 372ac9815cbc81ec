#pragma once

#include <string>

#include "game/Prelude.h"

namespace game {

class BundleSaleContainer;

// Anything that the shop offers.
class ShopCellBase : public Component {
public:
    enum class Refresh { Daily, Weekly, Monthly };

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
    virtual void ResetRefreshTimer() {}  // the clock was corrected
    virtual void UpdateText() {}         // in another language
    bool IsSoldOut() const { return SoldOutBlockObj && SoldOutBlockObj->ActiveSelf(); }

    void OnCreate() override;
    void Describe(Fields& f) override;

protected:
    void ShowSoldOut(bool isSoldOut);

private:
    void SetUpLongPressButton();
};

}  // namespace game
