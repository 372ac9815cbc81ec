#include "game/shop/cells/ShopDrawCell.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/cloud/database/BestKnownTime.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/progression/draws/odds/ChestProbViewController.h"
#include "game/shell/device/NotificationManager.h"
#include "game/shell/screens/Open.h"
#include "game/shop/adverts/AdsCell.h"
#include "game/shop/confirm/ConfirmShopButton.h"
#include "game/shop/confirm/ConfirmToBuyController.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

REGISTER(ShopDrawCell);

void ShopDrawCell::Init() {
    ShopCell::Init();
    if (FreeToOpenObj) adsCell = FreeToOpenObj->GetComponent<AdsCell>();
    if (adsCell) adsCell->drawCell = this;
    if (timerIndex >= 0) {
        UpdateRemainSecond();
        ShopViewController::instance->drawCells.push_back(this);
    }
    if (pool) {
        luckyDrawData = std::make_shared<LuckyDrawData>();
        luckyDrawData->InitScriptabltObject(pool);
    }
    ShowLoading(false);
}

void ShopDrawCell::CellOnClick() {
    if (!luckyDrawData || (LoadingObject && LoadingObject->ActiveSelf())) return;
    const bool isFree = timerIndex >= 0 && FreeToOpenObj->ActiveSelf();
    if (isFree && !adsCell) FreeChestDraw();
    else ShopViewController::instance->ShowConfirmToBuy(Ref<ShopCell>(this));  // the advert has its own button
}

void ShopDrawCell::Buy(int count) {
    if (!PayGems(count)) return;
    FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::SpendCurrency,
                               {"Gem", count * Price, "Shop", luckyDrawData->GetPoolName()});
    ShopViewController::instance->StartDrawingSetUp(luckyDrawData, count >= PAID_OF_TEN ? count + 1 : count, /*isFreeDraw=*/false);
}

void ShopDrawCell::ShowProbPopUp() {
    OpenPopUp<ChestProbViewController>("ChestProbView", this, [this](ChestProbViewController& view) {
        view.Init(luckyDrawData, NameText->text, /*skipRarityProb=*/false);
    });
}

static std::string PoolPromotion(const LuckyDrawData& pool) {
    const char* kind = pool.PoolType == LuckyDrawPool::Type::Equipment ? "Eq" : "Minion";
    for (const char* grade : {"Low", "High"})
        if (!pool.isServerData && pool.Name.find(grade) != std::string::npos)
            return Translations::Get(Format("Draw{0}Promo_{1}", kind, grade));
    return Format(Translations::Get(Format("Draw{0}Promo_PickUp", kind)), Translations::Get(ShopDrawCell::PickUpTerm(pool)));
}

ShopCellBase::Caption ShopDrawCell::BuyCaption() const {
    return luckyDrawData->PoolType == LuckyDrawPool::Type::Minion ? Caption::Recruit : Caption::Forge;
}

void ShopDrawCell::Explain(ConfirmToBuyController& box) {
    const Ref<ShopDrawCell> self = this;
    box.ItemImage->picture = luckyDrawData->subIDs.empty() ? CellItemImage->picture : ShopViewController::instance->DrawPickUpDateSprite;
    box.ItemValueText->text = PoolPromotion(*luckyDrawData);
    box.buyButtons.at(0)->Init(self, "x10");
    box.buyButtons.at(1)->Init(self, "x1");
    box.buyButtons.at(1)->object->SetActive(true);
    box.OfferOdds([self] { self->ShowProbPopUp(); });
    if (luckyDrawData->pickUpData.empty()) return;
    box.OfferDetail([self] { ShopViewController::instance->ShowPickUpItemDetail(*self->luckyDrawData); });
    if (!luckyDrawData->NoPatio) box.ShowPatioCount(luckyDrawData);
}

// --- The free chest ---

void ShopDrawCell::UpdateRemainSecond() {
    if (timerIndex < 0) return;
    const DateTime ready = DateTime::FromMilliseconds(Save().iap_chestTimersMS.at(timerIndex));
    remainSecond = std::max((ready - FirebaseUtility::GetDateTime()).TotalSeconds(), 0.0);
}

void ShopDrawCell::UpdateChestText(double deltaTime) {
    remainSecond -= deltaTime;
    if (remainSecond <= 0) return ShowFree(true);
    const int whole = static_cast<int>(std::min<double>(remainSecond, std::numeric_limits<int>::max()));  // an unset clock may read year 1
    TimerText->SetTerm("Shop_GetForFreeIn", {ShopViewController::SecondToDateString(whole, /*shortForm=*/false)});
}

void ShopDrawCell::ShowFree(bool isFree) {
    ShopViewController& shop = *ShopViewController::instance;
    TimerText->object->SetActive(!isFree);
    PriceObj->SetActive(!isFree);
    FreeToOpenObj->SetActive(isFree);
    if (isFree) std::erase(shop.drawCells, Ref<ShopDrawCell>(this));
    else shop.drawCells.push_back(this);
    shop.UpdateNotiIcon(isFree ? 1 : -1);
    if (!adsCell) return;
    if (isFree) adsCell->SceneAllowToClick(/*resetForcePlay=*/false);
    else adsCell->SceneBlockToClick();
}

static void StartChestTimer(int timerIndex) {
    const DateTime free = BestKnownTime().AddSeconds(ShopViewController::chestFreeTime.at(timerIndex));
    Save().iap_chestTimersMS.at(timerIndex) = free.Milliseconds();
    SaveChanged(Save().iap_chestTimersMS);
}

void ShopDrawCell::FreeChestDraw() {
    using Notice = NotificationManager::NotificationType;
    if (!FreeToOpenObj->ActiveSelf()) return;
    StartChestTimer(timerIndex);
    remainSecond = ShopViewController::chestFreeTime.at(timerIndex);
    ShowFree(false);
    const bool hasMinions = luckyDrawData->PoolType == LuckyDrawPool::Type::Minion;
    if (!adsCell) NotificationManager::instance->SetNotification(hasMinions ? Notice::FreeDrawMinion : Notice::FreeDrawEq);
    ShopViewController::instance->StartDrawingSetUp(luckyDrawData, 1, /*isFreeDraw=*/true);
}

std::function<void()> ShopDrawCell::FreeDrawElsewhere() const {
    const auto& pools = ShopViewController::instance->BundleDrawPools;
    const auto index = static_cast<int>(std::ranges::find(pools, pool) - pools.begin());
    return [timer = timerIndex, draw = BundleContent(BundleContent::ContentType::SpecificPoolDraw, index, 1)]() mutable {
        if (DateTime::FromMilliseconds(Save().iap_chestTimersMS.at(timer)) > BestKnownTime()) return;
        if (const Ref<ShopViewController> shop = ShopViewController::instance)
            for (const Ref<ShopDrawCell>& chest : shop->object->GetComponentsInChildren<ShopDrawCell>())
                if (chest->timerIndex == timer && chest->FreeToOpenObj->ActiveSelf()) return chest->FreeChestDraw();
        StartChestTimer(timer);
        draw.Apply(nullptr);
    };
}

// --- A pick-up pool ---

std::string ShopDrawCell::PickUpTerm(const LuckyDrawData& pool) {
    if (pool.pickUpData.empty() || pool.PoolType == LuckyDrawPool::Type::EquipmentSet) return {};
    return (pool.PoolType == LuckyDrawPool::Type::Minion ? "C_" : "EQ_") + pool.PickUpName(pool.pickUpData.front().ID);
}

void ShopDrawCell::SetUpServerPickUp(const std::shared_ptr<LuckyDrawData>& data) {
    constexpr float BANNER_PATIENCE = 3;  // seconds; then it sells without one
    luckyDrawData = data;
    ShowPrice();
    ShowLoading(true);
    NameText->SetTerm(data->PoolType == LuckyDrawPool::Type::Minion ? "Shop_PickUpMinion" : "Shop_PickUpEquipment");
    if (LimitPickUpObject) LimitPickUpObject->SetActive(data->EventLimit);
    UpdateText();
    const bool isMinion = data->PoolType == LuckyDrawPool::Type::Minion;
    CellItemImage->SetPicture(isMinion ? "Icon_" + data->PickUpName(data->pickUpData.at(0).ID)
                                       : "EQIcon_" + ToText(data->pickUpData.at(0).ID));
    data->LoadImageData([self = Ref<ShopDrawCell>(this)] {
        if (self) self->UpdatePickUpView();
    });
    CallLater(BANNER_PATIENCE, [this] { ShowLoading(false); });
}

void ShopDrawCell::UpdatePickUpView() {
    ++ShopViewController::instance->pickUpPoolLoadedImageCount[luckyDrawData->PoolType];
    CellBG->picture = luckyDrawData->previewInfoImage;
    CellItemImage->object->SetActive(luckyDrawData->PoolType != LuckyDrawPool::Type::Minion);  // a minion is on its banner
    ShowLoading(false);
}

void ShopDrawCell::ShowLoading(bool isLoading) {
    if (!LoadingObject) return;
    LoadingObject->SetActive(isLoading);
    ContentObject->SetActive(!isLoading);
}

void ShopDrawCell::UpdateText() {
    const std::string term = PickUpTitle && luckyDrawData ? PickUpTerm(*luckyDrawData) : "";
    if (!term.empty()) PickUpTitle->SetTerm(term);
}

void ShopDrawCell::Describe(Fields& f) {
    ShopCell::Describe(f);
    FIELDS(TimerText, PriceObj, pool, timerIndex, FreeToOpenObj, LoadingObject, ContentObject, CellBG, CellItemImage, PickUpTitle,
           LimitPickUpObject);
}

}  // namespace game
