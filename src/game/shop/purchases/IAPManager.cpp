// From the tap on a price to a grant that both copies of the save hold.
//
// The store keeps a purchase until it is confirmed, and the save keeps its transaction beside what it gave. Wherever the
// game is killed, the next start therefore either grants it or finds that it was granted, and only confirms it.
#include "game/shop/purchases/IAPManager.h"

#include "engine/text/Texts.h"
#include "game/SingleInstance.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/save/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/events/records/LimitEvent.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/cells/ShopItemCell.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "services/Services.h"

namespace game {

REGISTER(IAPManager);

namespace {
constexpr std::size_t KEPT_TRANSACTIONS = 32;  // far more than can be pending at once
constexpr float LOG_UPLOAD_AFTER = 10;         // seconds

services::PurchaseStore& Store() { return *services::Get().store; }

std::string StoreId(ProductKey key) { return IAPManager::PRODUCT_KEY_PREFIX + IAPManager::ProductKeyStrings.Get(key); }

std::optional<ProductKey> KeyOfStoreId(const std::string& id) {
    for (const auto& [key, keyString] : IAPManager::ProductKeyStrings)
        if (keyString == id.substr(id.rfind('.') + 1)) return key;
    return std::nullopt;
}

// A purchase carries whose it is and for which event, since it may be delivered after a restart.
std::string Payload(const std::string& eventKey) { return FirebaseLoginManager::userID + "|" + eventKey; }
bool IsOwnPayload(const std::string& payload) { return payload.starts_with(Payload("")); }
std::string EventOfPayload(const std::string& payload) { return payload.substr(payload.find('|') + 1); }

std::string AboutProduct(const std::string& id) { return ", product: " + id + ", time: " + FirebaseUtility::GetDateTimeString(); }

bool IsPeriodPass(ProductKey key) { return std::ranges::count(IAPManager::PeriodPassKey, key) > 0; }
bool IsBattlePass(ProductKey key) { return key == ProductKey::BattlePassA || key == ProductKey::BattlePassB; }

// Events sell skins and collection draws too, but those aren't counted as theirs.
bool IsEventBundle(ProductKey key) {
    const std::string& name = NameOf(key);
    if (name.starts_with("RenBundle") || name.starts_with("AstridBundle")) return true;
    return IAPManager::LimitProductKeyStrings.contains(key) && !name.starts_with("Skin") && !name.ends_with("CollectionDraw");
}

void TrackPurchase(ProductKey key, const std::string& eventKey, const services::PurchaseStore::Purchase& purchase) {
    FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::Purchase, {NameOf(key)});
    const IAPManager::Product* product = Store().Find(purchase.productId);
    if (!product) return;
    const std::string keyString = IAPManager::ProductKeyStrings.at(key), contentId = eventKey.empty() ? "general" : eventKey;
    FacebookLogEvent::LogPurchasedEvent(1, keyString, contentId, product->currency, product->price);
    FacebookLogEvent::LogCustomPurchaseEvent(1, keyString, contentId, product->currency, product->price, purchase.transaction);
}
}  // namespace

void IAPManager::OnCreate() {
    if (BecomeOnlyInstance(*this)) BundleContents.clear();
}

// --- The store ---

void IAPManager::InitializeStorePurchase() {
    std::vector<std::string> ids;
    for (const auto& [key, keyString] : ProductKeyStrings) ids.push_back(StoreId(key));
    Store().Init(std::move(ids), {this, [this](const services::Answer& answer, const std::vector<Purchase>& pending) {
                                      answer ? OnInitialized(pending) : OnInitializeFailed(answer);
                                  }});
}

void IAPManager::OnInitialized(std::vector<Purchase> pending) {
    isStoreReady = true;
    Log::Info("IAP is initialized");
    StartRoutine(ProcessPendingPurchases(std::move(pending)));
}

void IAPManager::OnInitializeFailed(const services::Answer& answer) {
    Log::Error("IAP init error: " + answer.message);
    FirebaseUtility::ErrorMessageHandle("InAppPurchase OnInitializeFailed: " + answer.message);
}

const IAPManager::Product* IAPManager::GetProductLocalizedData(ProductKey key) const {
    if (IsInitialized()) return Store().Find(StoreId(key));
    Log::Info("Couldn't get product localized data: In-App Purchasing is not initialized.");
    return nullptr;
}

bool IAPManager::IsGemsDouble(ProductKey key) const {
    if (gemsFirstChargeIndex <= 0) return false;
    return std::ranges::count(Save().iap_boughtLimitSale, ProductKeyStrings.Get(key) + "|" + ToText(gemsFirstChargeIndex)) == 0;
}

// --- Asking ---

void IAPManager::ShowBlock(bool isShown) {
    const Ref<ReferenceAssets> assets = ReferenceAssets::instance;  // none between two scenes
    block = isShown && assets ? assets->HoldUI(this, ReferenceAssets::Cover::Waiting) : nullptr;
}

void IAPManager::PurchaseItem(ProductKey key, std::function<void(const Product*)> callback, const std::string& eventKey) {
    // Nobody pays for what couldn't be given.
    if (isAsking || CurrentProcessingProduct || !GetProductLocalizedData(key) || !WhyNotGrantable(key).empty()) return callback(nullptr);
    isAsking = true;
    ShowBlock(true);
    PurchaseComplete = std::move(callback);
    const auto answered = [this, key](const services::Answer& answer, const Purchase& purchase) {
        if (answer) StartRoutine(ProcessWhenClockIsSet(purchase));
        else OnPurchaseFailed(StoreId(key), answer);
    };
    Store().Buy(StoreId(key), Payload(eventKey), {this, answered});
}

void IAPManager::OnPurchaseFailed(const std::string& productId, const services::Answer& answer) {
    const bool isCancelled = answer.end == services::Answer::End::Cancelled;
    if (isCancelled) Log::Info("UserCancelled");
    else FirebaseUtility::ErrorMessageHandle("OnPurchaseFailed: " + answer.message + AboutProduct(productId));
    EndPurchase(nullptr);  // who asked tells the player
}

void IAPManager::EndPurchase(const Product* product) {
    CurrentProcessingProduct.reset();
    isAsking = isLocalSaved = isServerSaved = hasSaveFailed = false;
    ShowBlock(false);
    if (PurchaseComplete) std::exchange(PurchaseComplete, {})(product);
    else if (product) ShopItemCell::ShowBought(KeyOfStoreId(product->id).value());  // an earlier start has paid for it
}

// --- Granting ---

// A pass and a periodic bundle count from today, and the connection may have gone while the store's sheet was open.
Routine IAPManager::ProcessWhenClockIsSet(Purchase purchase) {
    if (!FirebaseUtility::IsClockSet()) {
        ShowBlock(false);  // it would cover the box that asks to connect again
        while (!FirebaseUtility::IsClockSet()) co_await NextFrame();
        ShowBlock(static_cast<bool>(PurchaseComplete));
    }
    ProcessPurchase(purchase);
}

// What an earlier start left pending waits for the title, which can show it.
Routine IAPManager::ProcessPendingPurchases(std::vector<Purchase> pending) {
    const auto isReady = [this] {
        const bool isAtTitle = TitleViewMenuManager::instance && !SceneController::instance->IsChangingScene();
        return isAtTitle && FirebaseUtility::IsClockSet() && IsInitialized() && passes && !isAsking && !CurrentProcessingProduct;
    };
    for (const Purchase& purchase : pending) {
        while (!isReady()) co_await NextFrame();
        ProcessPurchase(purchase);
    }
}

void IAPManager::ProcessPurchase(const Purchase& purchase) {
    if (!IsOwnPayload(purchase.payload)) return EndPurchase(nullptr);  // it waits for the account that paid
    CallLater(LOG_UPLOAD_AFTER, [] { DebugLogDisplayer::instance->UpdateLog("IAPLog/", /*hide=*/true, /*completePath=*/false); });
    try {
        PurchaseCompletedHandler(purchase);
    } catch (const std::exception& error) {
        FirebaseUtility::ErrorMessageHandle(std::string("ProcessPurchase catch Exception: ") + error.what() +
                                            AboutProduct(purchase.productId));
        if (!CurrentProcessingProduct) EndPurchase(nullptr);  // else the grant has begun, and is saved as far as it came
    }
}

void IAPManager::PurchaseCompletedHandler(const Purchase& purchase) {
    Log::Info("PurchaseCompletedHandler: on call");
    const std::optional<ProductKey> key = KeyOfStoreId(purchase.productId);
    std::vector<std::string>& granted = Save().iap_grantedTransactions;
    const bool isGranted = std::ranges::count(granted, purchase.transaction) > 0;
    std::string problem = "PurchaseCompletedHandler Error: Key not found" + AboutProduct(purchase.productId);
    if (key) problem = isGranted ? "" : WhyNotGrantable(*key);
    if (!problem.empty()) {
        FirebaseUtility::ErrorMessageHandle(problem);
        return EndPurchase(nullptr);  // it stays pending, and the next start tries again
    }

    Log::Info("PurchaseCompletedHandler: product key: " + NameOf(*key));
    CurrentProcessingProduct = purchase;
    if (!isGranted) granted.push_back(purchase.transaction);
    if (granted.size() > KEPT_TRANSACTIONS) granted.erase(granted.begin());
    SaveChanged(granted);
    if (FirebaseLoginManager::myUserDB.empty()) PurchaseSaveFailed(/*localSide=*/false);  // no batch will ever end
    if (isGranted) return;
    Grant(*key, EventOfPayload(purchase.payload), purchase.transaction);
    TrackPurchase(*key, EventOfPayload(purchase.payload), purchase);
}

// Empty when it can be.
std::string IAPManager::WhyNotGrantable(ProductKey key) const {
    if (IsPeriodPass(key)) return passes && passes->contains(key) ? "" : "ProductKey to period pass not found: " + NameOf(key);
    if (GemPackIndex(key) >= 0 || IsBattlePass(key) || !BundleContents.Get(key).empty()) return "";
    return "PurchaseBundleApply Error: Key not found, key: " + NameOf(key) + ", time: " + FirebaseUtility::GetDateTimeString();
}

void IAPManager::Grant(ProductKey key, const std::string& eventKey, const std::string& transaction) {
    if (GemPackIndex(key) >= 0) return GrantGems(key);
    if (IsPeriodPass(key)) return PurchasePass(key, transaction);
    PlayerSaveDataManager::instance->SetBundleBought(key, eventKey);
    if (IsBattlePass(key)) return RankingEventManager::PassBought(key == ProductKey::BattlePassA ? 1 : 2);
    PurchaseBundleApply(key);
    if (IsEventBundle(key)) AfterEventPurchase(key);
}

void IAPManager::GrantGems(ProductKey key) {
    const bool isDouble = IsGemsDouble(key);
    PlayerSaveDataManager::instance->UpdateGem(GEMS_PACK_AMOUNT.at(GemPackIndex(key)) * (isDouble ? 2 : 1));
    if (isDouble) PlayerSaveDataManager::instance->SetBundleBought(key, ToText(gemsFirstChargeIndex));
}

// One reward that fails doesn't cost the player the others.
void IAPManager::PurchaseBundleApply(ProductKey key) {
    for (const std::shared_ptr<BundleContent>& reward : BundleContents.Get(key))
        World::Try(NameOf(key), [&] { reward->Apply(/*displayNewLater=*/false, /*drawImmediately=*/true); });
}

void IAPManager::AfterEventPurchase(ProductKey key) {
    for (const std::shared_ptr<LimitEventBase>& event : eventBases) {
        const auto sale = std::dynamic_pointer_cast<LimitEvent>(event);
        if (!sale || std::ranges::count(sale->Products, key, &LimitIAPProduct::productEnum) == 0) continue;
        const bool isSoldOut = key == ProductKey::AstridBundle || key == ProductKey::RenBundle;
        if (isSoldOut && ShopViewController::instance) ShopViewController::instance->SetUpEventUI(/*isShow=*/false, sale, 0);
        return FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::BundlePurchase, {NameOf(key), Value::Shared(sale)});
    }
}

// --- Saving ---

void IAPManager::PurchaseSaveFinish(bool localSide) {
    if (!CurrentProcessingProduct) return;
    (localSide ? isLocalSaved : isServerSaved) = true;
    if (!isLocalSaved || !isServerSaved) return;
    if (!hasSaveFailed) {
        Log::Info("PurchaseCompletedHandler: ConfirmPendingPurchase");
        Store().Confirm(CurrentProcessingProduct->transaction);
    }
    EndPurchase(Store().Find(CurrentProcessingProduct->productId));
}

void IAPManager::PurchaseSaveFailed(bool localSide) {
    if (!CurrentProcessingProduct || (localSide ? isLocalSaved : isServerSaved)) return;
    hasSaveFailed = true;
    PurchaseSaveFinish(localSide);
}

}  // namespace game
