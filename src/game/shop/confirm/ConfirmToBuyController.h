#pragma once

#include <cstdint>

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class BundleItemCard;
class ConfirmShopButton;
class LuckyDrawData;
class MPStoreCell;
class ShopCell;
class ShopDrawCell;
class ShopHeroCell;
class ShopItemCell;
class WelcomeBundleCell;
struct BundleContent;

// Describes a product, and asks before it is bought.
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
    void ShowRefundNote(const std::string& term);

    void PurchaseItem(int draws);  // to be paid for; all else is bought as often as the player chose
    void AddBuyProductCount(int add);
    void SetBuyProductCount(bool toMax);
    void ProbButtonOnClick();
    void ShowPickUpDetail();
    void ShowPatioPopView();

    void Describe(Fields& f) override;

private:
    void ShowAmount(const std::shared_ptr<Picture>& picture, const std::string& amount);
    void AddCard(const BundleContent& content);
    void ShowHero(const ShopHeroCell& cell);
    void ShowDraw();
    void ShowPatioCount(const LuckyDrawData& pool);
    void ShowTokenProduct();
    void ShowBundle(const WelcomeBundleCell& cell);
    void ChooseCount(std::int64_t count);

    Ref<ShopItemCell> cacheCell;  // this or the next
    Ref<ShopCell> cellCalledBy;
    Ref<ShopDrawCell> drawCell;  // the same, when it is of this kind
    Ref<MPStoreCell> tokenCell;
    std::shared_ptr<LuckyDrawData> bundleDrawData;
    int productCount = 1;
};

}  // namespace game
