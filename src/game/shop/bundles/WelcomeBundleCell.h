#pragma once

#include "game/shop/cells/ShopItemCell.h"

namespace game {

// What its film is about; the server names one for each.
enum class VideoEventType { none, equip, hero, minion, minionEquip };

// A bundle: sold once, a few times, or once in each period. Its name and its words follow from its product.
class WelcomeBundleCell : public ShopItemCell {
public:
    Ref<Text> FakePriceText;  // struck through; may be none
    float fakeMulti = 4;      // times the price
    Ref<Text> TimerText;      // only where it comes back
    Refresh refreshType = Refresh::Daily;
    VideoEventType VidEventType = VideoEventType::none;
    Ref<engine::VideoPlayer> VideoPlayer;
    Ref<Object> VideoObject;
    Ref<Object> AndriodBackupImage;  // stands there while no film is shown

    // "$4.99" four times is "$19.99", "150 ₽" is "600 ₽".
    static std::string StruckPrice(const std::string& priceText, double price, float multiple);
    std::string PromoTerm() const;
    void SetDisplayVideo(bool isDisplay);

    using ShopItemCell::Init;
    void Init() override;
    void UpdateRefreshTimer(double deltatime) override;
    void ResetRefreshTimer() override { remainSecond = 0; }
    void UpdateText() override;
    void Purchase() override;
    void StartApplyPurchase() override;
    bool TakeProduct(ProductKey key) override;
    Caption BuyCaption() const override { return Caption::Bundle; }
    std::string StruckPriceText() const override;
    void Explain(ConfirmToBuyController& box) override;

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    bool IsBoughtOut() const;
    bool IsSoldForLess() const;
    void AfterPurchase() override;
    void PurchasedBundleDisplay();
    void SetUpView();
    void ChangeVid();

    double remainSecond = 0;
    bool isViewInited = false;
};

}  // namespace game
