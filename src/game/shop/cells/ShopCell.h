#pragma once

#include <cstdint>
#include <memory>

#include "game/shop/cells/ShopCellBase.h"

namespace game {

// Something that is sold for a currency of the game: for gems, unless its kind says otherwise.
class ShopCell : public ShopCellBase {
public:
    int Price = 0;  // of one
    Ref<Text> NameText;

    using ShopCellBase::Init;
    void Init() override;
    virtual void UpdatePriceColor();
    virtual void CellOnClick();
    virtual void Buy(int count) { PayGems(count); }  // called by the pop-up that asks

    // --- What it costs ---
    virtual std::int64_t Balance() const;  // of its currency
    virtual std::string Written(std::int64_t price) const;
    bool CheckEnoughCurrency(std::int64_t price) const { return Balance() >= price; }
    virtual int RemainingCount() const { return 1; }                         // that one purchase may take
    virtual int CurrencyIcon() const { return 0; }                           // of the button that buys
    virtual std::shared_ptr<Picture> CurrencyPicture() const { return {}; }  // none: that icon's own

    void Describe(Fields& f) override;

protected:
    void ShowPrice();
    bool HasGemsFor(int count) const;  // else it offers more
    bool PayGems(int count);           // false: they are too few, and nothing was taken
};

}  // namespace game
