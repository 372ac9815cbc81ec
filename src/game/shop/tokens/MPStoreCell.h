#pragma once

#include <array>
#include <optional>

#include "game/shop/cells/ShopCell.h"
#include "game/shop/tokens/MPStoreProduct.h"

namespace game {

class ProductIcon;

// A product of a token store: the week's, or an event's.
class MPStoreCell : public ShopCell {
public:
    static constexpr std::array PRODUCT_PRICES_MINION{20, 60, 150, 1000};  // this and the next by rarity
    static constexpr std::array PRODUCT_PRICES_EQUIPMENT{5, 15, 45, 135, 405};

    Ref<ProductIcon> Icon;
    Ref<Text> RarityText;
    Ref<Text> GoodsText;  // what a number of them is called
    Ref<Object> RemainCountObject;
    Ref<Text> RemainCountText;
    Ref<Object> NotAvailableBlock;  // when it is sold out
    Ref<Image> CurrencyImage;
    std::shared_ptr<MPStoreProduct> mpProduct;  // none: it sells nothing
    std::string eventKey;                       // empty in the week's store

    static std::optional<int> PriceOf(const MPStoreProduct& product);  // none: it can't be sold

    using ShopCell::Init;
    void Init(const std::shared_ptr<MPStoreProduct>& product, const std::string& _eventKey);
    std::string Written(std::int64_t price) const override;
    std::int64_t Balance() const override;
    int RemainingCount() const override;
    int CurrencyIcon() const override { return 1 + static_cast<int>(mpProduct->mpType); }
    std::shared_ptr<Picture> CurrencyPicture() const override;
    Caption BuyCaption() const override;
    void Explain(ConfirmToBuyController& box) override;

    void UpdatePriceColor() override;
    void UpdateText() override;
    void CellOnClick() override;
    void BlockOnClick();
    void Buy(int count) override;

    void Describe(Fields& f) override;

private:
    void UpdateRemainCount();
    std::string GetMessageProductName() const;
    bool Pay(std::int64_t amount);
    std::string Grant(int count);  // answers what analytics calls it
    std::string GrantMinion(int count);
    std::string GrantEquipment(int count);
};

}  // namespace game
