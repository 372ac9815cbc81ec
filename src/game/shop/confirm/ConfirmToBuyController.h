#pragma once

#include <cstdint>
#include <functional>

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class BundleItemCard;
class ConfirmShopButton;
class LuckyDrawData;
class ShopCell;
class ShopItemCell;
struct BundleContent;

// Asks before a purchase. The cell that sells says what that is (ShopCellBase::Explain).
class ConfirmToBuyController : public PopUpViewBase {
public:
    Ref<Text> ItemNameText;
    Ref<Text> ItemValueText;
    Ref<Image> ItemImage;
    Ref<Object> cards;            // in its place, for bundles and token stores
    Ref<BundleItemCard> card;     // a template
    Ref<Text> RepeatHeroTextObj;  // says that what is owned turns into gems
    Ref<Object> ProbButtonObj;    // the odds
    Ref<Object> DetailButtonObj;
    Ref<Object> PatioObj;  // the draws that count towards a pick-up
    Ref<Text> PatioCountText;
    Ref<Object> ProductCountObject;
    Ref<Text> ProductCountText;
    std::vector<Ref<ConfirmShopButton>> buyButtons;  // the main one; that of a single draw

    void Init() override;
    void Init(const Ref<ShopCell>& cell);
    void Init(const Ref<ShopItemCell>& cell);

    // --- For the cell ---
    void ShowAmount(const std::shared_ptr<Picture>& picture, const std::string& amount);
    void AddCard(const BundleContent& content);
    void ShowRefundNote(const std::string& term);
    void ShowPatioCount(const std::shared_ptr<LuckyDrawData>& pool);
    void OfferOdds(std::function<void()> show);
    void OfferDetail(std::function<void()> show);
    void OfferCount(bool isChosen);  // of a token store's product; false: one

    // --- For its buttons ---
    void PurchaseItem(int draws);  // as many as the player chose, where there is a choice
    void AddBuyProductCount(int add);
    void SetBuyProductCount(bool toMax);
    void ProbButtonOnClick() { showOdds(); }
    void ShowPickUpDetail() { showDetail(); }
    void ShowPatioPopView();

    void Describe(Fields& f) override;

private:
    void ChooseCount(std::int64_t count);

    Ref<ShopItemCell> cacheCell;  // this or the next
    Ref<ShopCell> cellCalledBy;
    std::function<void()> showOdds, showDetail;
    std::shared_ptr<LuckyDrawData> patioPool;
    int productCount = 0;  // none: the button tells
};

}  // namespace game
