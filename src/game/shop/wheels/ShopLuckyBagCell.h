#pragma once

#include "game/shop/cells/ShopCell.h"

namespace game {

class LuckyDrawBag;

// Leads to a wheel; its price is the coins for a spin.
class ShopLuckyBagCell : public ShopCell {
public:
    std::shared_ptr<LuckyDrawBag> bag;

    void CellOnClick() override;
    std::int64_t Balance() const override;
    std::string Written(std::int64_t price) const override;

    void Describe(Fields& f) override;
};

}  // namespace game
