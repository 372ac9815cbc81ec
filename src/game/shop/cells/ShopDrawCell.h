#pragma once

#include "game/shop/cells/ShopCell.h"

namespace game {

class AdsCell;
class LuckyDrawData;
class LuckyDrawPool;

// Sells draws: a chest, which is free from time to time, or a week's pick-up pool.
class ShopDrawCell : public ShopCell {
public:
    static constexpr int PAID_OF_TEN = 9;  // the tenth is free

    Ref<Text> TimerText;
    Ref<Object> PriceObj;
    std::shared_ptr<LuckyDrawData> luckyDrawData;  // none until it is set up

    // --- A chest ---
    std::shared_ptr<LuckyDrawPool> pool;
    int timerIndex = -1;        // in the save's iap_chestTimersMS; below 0: it is never free
    Ref<Object> FreeToOpenObj;  // with an AdsCell, the free draw costs an advert
    Ref<AdsCell> adsCell;

    // --- A pick-up pool ---
    Ref<Object> LoadingObject;  // until its picture is there
    Ref<Object> ContentObject;
    Ref<Image> CellBG;
    Ref<Image> CellItemImage;
    Ref<Text> PickUpTitle;
    Ref<Object> LimitPickUpObject;

    static std::string PickUpTerm(const LuckyDrawData& pool);  // the name of its main pick-up; empty: it has none

    void Init() override;
    void CellOnClick() override;
    void Buy(int count) override;
    void UpdateText() override;
    Caption BuyCaption() const override;
    void Explain(ConfirmToBuyController& box) override;
    void ShowProbPopUp();

    void UpdateRemainSecond();
    void UpdateChestText(double deltaTime);
    void FreeChestDraw();
    std::function<void()> FreeDrawElsewhere() const;  // the same when this cell has gone

    void SetUpServerPickUp(const std::shared_ptr<LuckyDrawData>& data);

    void Describe(Fields& f) override;

private:
    void ShowFree(bool isFree);
    void UpdatePickUpView();
    void ShowLoading(bool isLoading);

    double remainSecond = 0;  // until the chest is free
};

}  // namespace game
