#include "game/shop/bundles/WelcomeBundleCell.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/progression/draws/odds/ChestProbViewController.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/bundles/BundleSaleContainer.h"
#include "game/shop/confirm/ConfirmToBuyController.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

REGISTER(WelcomeBundleCell);

void WelcomeBundleCell::OnCreate() {
    ShopItemCell::OnCreate();
    object->SetActive(false);
}

bool WelcomeBundleCell::IsBoughtOut() const { return PlayerSaveDataManager::instance->CheckBundleReachBoughtLimit(productKey, EventKey); }

// The same goods don't stand on the page at two prices.
bool WelcomeBundleCell::IsSoldForLess() const {
    return std::ranges::any_of(IAPManager::EARLY_PRODUCTS, [this](const auto& entry) {
        return entry.second == productKey && IAPManager::instance->IsSoldByEvent(entry.first);
    });
}

void WelcomeBundleCell::Init() {
    object->SetActive(true);
    remainSecond = SecondsToRefresh(refreshType);
    if (IsBoughtOut() || IsSoldForLess()) return PurchasedBundleDisplay();
    SetUpView();
    if (isViewInited) ChangeVid();
}

void WelcomeBundleCell::PurchasedBundleDisplay() {
    if (SoldOutBlockObj) {
        SetUpView();
        ShowSoldOut(true);
        SetDisplayVideo(false);
        if (bundleContainer) bundleContainer->PurchasedCellPositionReset(this);
    } else if (bundleContainer) {
        bundleContainer->RemoveCell(this);
    } else {
        object->SetActive(false);
    }
}

void WelcomeBundleCell::SetUpView() {
    isDisplaying = true;
    ShowSoldOut(false);
    const Product* product = ShowPrice();
    if (!product) return;
    if (std::exchange(isViewInited, true)) return;
    Log::Info("BundleCell set up: " + NameOf(productKey));
    UpdateText();
    ProductValueText->SetTerm(PromoTerm());
    if (!FakePriceText) return;
    FakePriceText->text = StruckPrice(product->priceText, product->price, fakeMulti);
    if (IAPManager::EARLY_PRODUCTS.contains(productKey)) {
        const Product* later = IAPManager::instance->GetProductLocalizedData(IAPManager::EARLY_PRODUCTS.at(productKey));
        FakePriceText->text = later ? later->priceText : "";  // the store may not know it yet
    }
    FakePriceText->object->Parent()->SetActive(!FakePriceText->text.empty());
}

// The still picture stays until the film's first one is there, and where nothing is left to be sold.
void WelcomeBundleCell::SetDisplayVideo(bool isDisplay) {
    const bool plays = isDisplay && !IsSoldOut();
    VideoObject->SetActive(plays);
    AndriodBackupImage->SetActive(!plays || !VideoPlayer->picture);
}

void WelcomeBundleCell::ChangeVid() {
    if (VidEventType == VideoEventType::none) return;
    if (VideoPlayer->HasFilm()) return SetDisplayVideo(true);
    const std::string type = NameOf(VidEventType);
    Log::Info("start fetch vid for type " + type);
    const Ref<WelcomeBundleCell> self = this;
    const auto play = [self](const std::string& path) {
        if (path.empty() || !self || self->IsBoughtOut()) return;
        Log::Info("changed videoplayer url to path: " + path);
        self->VideoPlayer->Play(path);
        self->SetDisplayVideo(true);
    };
    FirebaseUtility::GetVideoRef(type, [self, type, play](const std::string& name) {
        if (!self || name == "none" || name.find_first_not_of(' ') == std::string::npos) return;
        Log::Info(type + " vidName got was " + name);
        FirebaseUtility::DownloadVideo(name, play);
    });
}

// What has no name of its own goes by the store's.
void WelcomeBundleCell::UpdateText() {
    if (!isViewInited) return;
    const std::string name = "Bundle_" + NameOf(productKey);
    if (Translations::Has(name)) NameText->SetTerm(name);
    else if (const Product* product = IAPManager::instance->GetProductLocalizedData(productKey)) NameText->text = product->title;
}

std::string WelcomeBundleCell::PromoTerm() const {
    const std::string ofEvent = Format("Bundle_{0}_{1}_Promo", EventKey, NameOf(productKey));
    const std::string ofProduct = Format("Bundle_{0}_Promo", NameOf(productKey));
    if (Translations::Has(ofEvent)) return ofEvent;
    if (Translations::Has(ofProduct)) return ofProduct;
    Log::Error("missing translation for " + ofEvent + " and " + ofProduct);
    return "BundlePromo";
}

std::string WelcomeBundleCell::StruckPrice(const std::string& priceText, double price, float multiple) {
    constexpr const char* DIGITS = "0123456789";
    const float fake = static_cast<float>(price) * multiple;
    std::string amount = price == std::trunc(price) ? ToText(static_cast<std::int64_t>(fake)) : ToText(fake, "0.00");

    const std::size_t first = priceText.find_first_of(DIGITS), end = priceText.find_last_of(DIGITS) + 1;
    if (first == std::string::npos) return "$" + amount;
    const bool isSignBehind = first == 0 && end < priceText.size();
    const std::string written = isSignBehind ? priceText.substr(0, end) : priceText;
    if (written.find('.') != std::string::npos && (written.ends_with("99") || written.ends_with("90") || written.ends_with("00")))
        amount = amount.substr(0, amount.find('.')) + "." + written.substr(written.size() - 2);
    if (isSignBehind) return amount + priceText.substr(end);
    return (first == 0 ? "$" : priceText.substr(0, first)) + amount;
}

// In a new period the save holds no purchase of it, so it is offered again.
void WelcomeBundleCell::UpdateRefreshTimer(double deltatime) {
    if (!isViewInited || !TimerText) return;
    if (remainSecond <= 0) bundleContainer ? bundleContainer->Refill() : Init();
    ShopViewController::ShowTimeLeft(TimerText, remainSecond);
    remainSecond -= deltatime;
}

void WelcomeBundleCell::Purchase() {
    if (IsBoughtOut()) ReferenceAssets::instance->DisplayFailureMessage("Shop_BundleBought", /*isSuccess=*/false);
    else ShopItemCell::Purchase();
}

void WelcomeBundleCell::StartApplyPurchase() {
    if (IsBoughtOut()) ReferenceAssets::instance->DisplayFailureMessage("PurchaseFailed", /*isSuccess=*/false);
    else ShopItemCell::StartApplyPurchase();
}

bool WelcomeBundleCell::TakeProduct(ProductKey key) {
    productKey = key;
    return true;
}

std::string WelcomeBundleCell::StruckPriceText() const { return FakePriceText ? FakePriceText->text : ""; }

void WelcomeBundleCell::Explain(ConfirmToBuyController& box) {
    box.ItemValueText->text = Translations::Get(PromoTerm());
    if (const int limit = IAPManager::instance->PurchaseLimit.Get(productKey); limit > 0) {
        const int bought = PlayerSaveDataManager::instance->GetBundleBoughtCount(productKey, EventKey);
        box.ItemValueText->text += "\n" + Format(Translations::Get("Bundle_BuyLimitCount"), bought, limit);
    }
    box.ItemImage->picture = ProductImage->picture;
    if (productKey == ProductKey::MinionCollectionDraw || productKey == ProductKey::EquipmentCollectionDraw) return;

    for (const std::shared_ptr<BundleContent>& content : IAPManager::BundleContents.Get(productKey)) {
        box.AddCard(*content);
        if (content->contentType != BundleContent::ContentType::SpecificPoolDraw) continue;
        box.OfferOdds([self = Ref<WelcomeBundleCell>(this), pool = ShopViewController::instance->DrawPool(content->firstValue)] {
            OpenPopUp<ChestProbViewController>("ChestProbView", self, [self, pool](ChestProbViewController& view) {
                float pickUps = 0;  // 1: there is nothing else in it
                for (const PickUpContent& entry : pool->pickUpData) pickUps += entry.percentage;
                view.Init(pool, self->NameText->text, /*skipRarityProb=*/pickUps > 0.999f);
            });
        });
    }
}

void WelcomeBundleCell::AfterPurchase() {
    if (isDisplaying && IsBoughtOut()) PurchasedBundleDisplay();
    if (productKey != ProductKey::SpecialBundleC || EventKey != "SkinSystemReleased") return;
    for (const Ref<WelcomeBundleCell>& cell : FindAll<WelcomeBundleCell>(/*inactiveToo=*/true)) {
        if (cell->productKey < ProductKey::SkinBundleA || cell->productKey > ProductKey::SkinBundleE) continue;
        if (cell->bundleContainer) cell->bundleContainer->Refill();
    }
}

void WelcomeBundleCell::Describe(Fields& f) {
    ShopItemCell::Describe(f);
    FIELDS(FakePriceText, fakeMulti, TimerText, refreshType, VidEventType, VideoPlayer, VideoObject, AndriodBackupImage);
    CALLS(SetDisplayVideo);
}

}  // namespace game
