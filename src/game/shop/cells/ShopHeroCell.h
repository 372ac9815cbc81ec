#pragma once

#include "game/shop/cells/ShopCell.h"

namespace game {

// A hero for gems.
class ShopHeroCell : public ShopCell {
public:
    int heroID = 0;
    bool autoSelfRemove = false;  // from the shop, when the hero is owned, hidden or not sold for gems

    void Init() override;
    void Init(const std::string&) override { Init(); }
    void Buy(int count) override;  // always one
    Caption BuyCaption() const override { return Caption::Recruit; }
    void Explain(ConfirmToBuyController& box) override;

    void Describe(Fields& f) override;

private:
    bool IsForSale() const;
};

}  // namespace game
