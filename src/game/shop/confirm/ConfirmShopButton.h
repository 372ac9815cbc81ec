#pragma once

#include <cstdint>
#include <string>

#include "game/shop/cells/ShopCellBase.h"

namespace game {

class ShopCell;
class ShopItemCell;

// The button that buys: what it does, and what that costs.
class ConfirmShopButton : public Component {
public:
    std::vector<Ref<Object>> TopObject;  // emblems, by ShopCellBase::Caption
    Ref<Text> MiddleText;
    Ref<Object> BottomPriceObj;
    std::vector<Ref<Object>> CurrencyObjs;  // gems, then by MPStoreProduct::MPType
    Ref<Text> BottomText;
    Ref<Text> FakePriceText;  // struck through by its parent

    void Init(const Ref<ShopCell>& cell, const std::string& buttonAddtionText);  // "x1" or "x10" for draws
    void Init(const Ref<ShopItemCell>& cell);
    void DrawAgainInit(int originPrice, int discountPrice);
    void SetCount(int count);  // of what the cell sells

    void Describe(Fields& f) override;

private:
    void ShowCaption(ShopCellBase::Caption caption, const std::string& addition = {});
    void ShowStruckPrice(const std::string& price);  // empty: none

    Ref<ShopCell> pricedCell;
};

}  // namespace game
