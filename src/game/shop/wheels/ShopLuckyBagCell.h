#pragma once

#include "game/shop/cells/ShopCell.h"

namespace game {

class LuckyDrawBag;

// Leads to a wheel; its price is the coins for a spin.
class ShopLuckyBagCell : public ShopCell {
public:
    std::shared_ptr<LuckyDrawBag> bag;

    void Init() override;
    void UpdatePriceColor() override;
    void CellOnClick() override;

    void Describe(Fields& f) override;
};

}  // namespace game
