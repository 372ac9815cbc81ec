#pragma once

#include <cstdint>
#include <string>

#include "game/Prelude.h"

namespace game {

class MPStoreCell;
class ShopCell;
class ShopItemCell;

// The button that buys: what it does, and what that costs.
class ConfirmShopButton : public Component {
public:
    std::vector<Ref<Object>> TopObject;  // emblems, by Caption
    Ref<Text> MiddleText;
    Ref<Object> BottomPriceObj;
    std::vector<Ref<Object>> CurrencyObjs;  // gems, then by MPStoreProduct::MPType
    Ref<Text> BottomText;
    Ref<Text> FakePriceText;  // struck through by its parent

    void Init(const Ref<ShopCell>& cell, const std::string& buttonAddtionText);  // "x1" or "x10" for draws
    void Init(const Ref<ShopItemCell>& cell);
    void DrawAgainInit(int originPrice, int discountPrice);
    void SetCount(int count);  // of a token store's product

    void Describe(Fields& f) override;

private:
    enum class Caption { Recruit, Forge, Buy, Bundle, Repair };

    void ShowCaption(Caption caption, const std::string& addition = {});
    void ShowGems(std::int64_t price);
    void ShowTokens();
    void ShowStruckPrice(const std::string& price);  // empty: none

    Ref<MPStoreCell> mpCell;
};

}  // namespace game
