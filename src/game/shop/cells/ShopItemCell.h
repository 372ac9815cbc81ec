#pragma once

#include "game/shop/cells/ShopCellBase.h"
#include "game/shop/purchases/ProductKey.h"
#include "services/PurchaseStore.h"

namespace game {

// A product that is sold for real money.
class ShopItemCell : public ShopCellBase {
public:
    using Product = services::PurchaseStore::Product;

    ProductKey productKey = ProductKey::GemsXS;
    std::string EventKey;  // that sells it; empty: none
    Ref<Text> ProductValueText;
    Ref<Text> NameText;
    Ref<Image> ProductImage;
    Ref<Object> FirstChargeDoubleObj;  // may be none
    bool UseInfoDetailView = false;    // asks with the pop-up of the passes

    // On all cells of that product.
    static void ShowBought(ProductKey key);
    static void ShowPriceOf(ProductKey key);

    void Init() override;  // shows the price, as soon as the store is ready
    void Init(const std::string& eventKey) override;
    virtual void Purchase();  // asks first, where there is a shop
    virtual void StartApplyPurchase();
    virtual void PurchaseSuccess(const Product* product);       // none: it failed
    virtual std::string StruckPriceText() const { return {}; }  // beside its own
    void Explain(ConfirmToBuyController& box) override;

    void Describe(Fields& f) override;

protected:
    const Product* ShowPrice();  // none: there is none yet
    virtual void AfterPurchase() { Init(); }

private:
    static void EndPurchase(ProductKey key, bool isBought);
};

}  // namespace game
