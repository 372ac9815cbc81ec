// From the tap on a price to a grant that both copies of the save hold.
//
// The store keeps a purchase until it is confirmed, and the save keeps its transaction beside what it gave. Wherever the
// game is killed, the next start therefore either grants it or finds that it was granted, and only confirms it.
#include "game/shop/purchases/IAPManager.h"

#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/widgets/Deliberate.h"
#include "game/SingleInstance.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/events/records/LimitEvent.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/cells/ShopItemCell.h"
#include "game/shop/purchases/Sale.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "services/Services.h"

namespace game {

REGISTER(IAPManager);

namespace {
constexpr std::size_t KEPT_PURCHASES = 100;  // far more than are made while another copy of the save waits to go on
constexpr float LOG_UPLOAD_AFTER = 10;       // seconds

services::PurchaseStore& Store() { return *services::Get().store; }

std::string StoreId(ProductKey key) { return IAPManager::PRODUCT_KEY_PREFIX + IAPManager::ProductKeyStrings.Get(key); }

std::optional<ProductKey> KeyOfStoreId(const std::string& id) {
    for (const auto& [key, keyString] : IAPManager::ProductKeyStrings)
        if (keyString == id.substr(id.rfind('.') + 1)) return key;
    return std::nullopt;
}

std::string AboutProduct(const std::string& id) { return ", product: " + id + ", time: " + FirebaseUtility::GetDateTimeString(); }

bool IsPeriodPass(ProductKey key) { return std::ranges::count(IAPManager::PeriodPassKey, key) > 0; }
bool IsBattlePass(ProductKey key) { return key == ProductKey::BattlePassA || key == ProductKey::BattlePassB; }

// Events sell skins and collection draws too, but those aren't counted as theirs.
bool IsEventBundle(ProductKey key) {
    const std::string& name = NameOf(key);
    if (name.starts_with("RenBundle") || name.starts_with("AstridBundle")) return true;
    return IAPManager::LimitProductKeyStrings.contains(key) && !name.starts_with("Skin") && !name.ends_with("CollectionDraw");
}

// The save's entry of it, which is made when the store tells it first.
PlayerSaveData::Paid& EntryOf(const services::PurchaseStore::Purchase& purchase) {
    std::vector<PlayerSaveData::Paid>& all = Save().iap_purchases;
    const auto known = std::ranges::find(all, purchase.transaction, &PlayerSaveData::Paid::transaction);
    if (known != all.end()) return *known;
    const auto oldest = std::ranges::find(all, false, &PlayerSaveData::Paid::isOwed);
    if (all.size() >= KEPT_PURCHASES && oldest != all.end()) all.erase(oldest);
    return all.emplace_back(purchase.productId, purchase.transaction, purchase.payload);
}

// As many as the large pack has for its price.
std::int64_t GemsForPriceOf(ProductKey key) {
    const IAPManager::Product *product = Store().Find(StoreId(key)), *pack = Store().Find(StoreId(ProductKey::GemsL));
    if (!product || !pack) return 0;
    return std::llround(static_cast<double>(IAPManager::GEMS_PACK_AMOUNT[IAPManager::GemPackIndex(ProductKey::GemsL)]) * product->price /
                        pack->price);
}

bool IsEventThere(const std::string& eventKey) {
    return std::ranges::any_of(IAPManager::instance->eventBases, [&, now = FirebaseUtility::GetDateTime()](const auto& event) {
        return event->EventKey == eventKey && !event->IsDone(now);
    });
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

// At the start, and after each purchase whose end isn't known: the store may have taken the money all the same.
void IAPManager::InitializeStorePurchase() {
    const auto ask = [](services::Reply<std::vector<Purchase>> reply) {
        std::vector<std::string> ids;
        for (const auto& [key, keyString] : ProductKeyStrings) ids.push_back(StoreId(key));
        Store().Init(std::move(ids), std::move(reply));
    };
    const auto answered = [this](const services::Answer& answer, const std::vector<Purchase>& pending) {
        answer ? OnInitialized(pending) : OnInitializeFailed(answer);
    };
    UntilKnown<std::vector<Purchase>>(ask, {this, answered});
}

void IAPManager::OnInitialized(const std::vector<Purchase>& unconfirmed) {
    std::vector<Purchase> pending = unconfirmed;
    for (const PlayerSaveData::Paid& paid : Save().iap_purchases)
        if (paid.isOwed) pending.push_back({paid.product, paid.transaction, paid.payload});
    isStoreReady = true;
    Log::Info("IAP is initialized");
    const std::set<ProductKey> checked = std::exchange(beingChecked, {});
    for (const Purchase& purchase : pending) {
        const std::optional<ProductKey> key = KeyOfStoreId(purchase.productId);
        if (key && !IsGranted(purchase) && Sale::Read(purchase.payload).IsOwn()) beingChecked.insert(*key);
    }
    for (const ProductKey key : checked) ShopItemCell::ShowPriceOf(key);
    StopRoutine(delivery);
    delivery = StartRoutine(ProcessPendingPurchases(pending));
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

// The product as it is offered now.
Sale IAPManager::Offer(ProductKey key, const std::string& eventKey) const {
    Sale sale{.user = FirebaseLoginManager::userID,
              .player = Save().readable_id,
              .eventKey = eventKey,
              .day = FirebaseUtility::GetDateTime(),
              .contents = BundleContents.Get(key)};
    if (const int pack = GemPackIndex(key); pack >= 0) {
        if (IsGemsDouble(key)) sale.firstCharge = gemsFirstChargeIndex;
        const int gems = static_cast<int>(GEMS_PACK_AMOUNT.at(pack)) * (sale.firstCharge > 0 ? 2 : 1);
        sale.contents = {std::make_shared<BundleContent>(BundleContent::ContentType::Gem, gems)};
    }
    return sale;
}

void IAPManager::PurchaseItem(ProductKey key, std::function<void(const Product*)> callback, const std::string& eventKey) {
    failure = IsBeingChecked(key) ? "PurchaseBeingChecked" : "PurchaseFailed";
    const Sale sale = Offer(key, eventKey);
    // Nobody pays for what couldn't be given.
    const bool isBusy = isAsking || CurrentProcessingProduct || IsBeingChecked(key);
    if (isBusy || !GetProductLocalizedData(key) || !WhyNotGrantable(key, sale).empty()) return callback(nullptr);
    Deliberate::Expect("money");
    isAsking = true;
    ShowBlock(true);
    PurchaseComplete = std::move(callback);
    const auto answered = [this, key](const services::Answer& answer, const Purchase& purchase) {
        if (!isAsking) InitializeStorePurchase();  // after a log-out: it comes once the title knows whose game this is
        else if (answer) StartRoutine(ProcessWhenClockIsSet(purchase));
        else OnPurchaseFailed(key, answer);
    };
    Store().Buy(StoreId(key), sale.ToPayload(), {this, answered});
}

void IAPManager::OnPurchaseFailed(ProductKey key, const services::Answer& answer) {
    const bool isCancelled = answer.end == services::Answer::End::Cancelled;
    if (isCancelled) Log::Info("UserCancelled");
    else FirebaseUtility::ErrorMessageHandle("OnPurchaseFailed: " + answer.message + AboutProduct(StoreId(key)));
    failure = isCancelled ? "" : "PurchaseFailed";
    if (answer.NoConnection()) {  // no clear "no"
        failure = "PurchaseBeingChecked";
        beingChecked.insert(key);
        ShopItemCell::ShowPriceOf(key);
        InitializeStorePurchase();
    }
    EndPurchase(nullptr);  // who asked tells the player
}

void IAPManager::EndPurchase(const Product* product) {
    const std::int64_t gems = std::exchange(gemsInstead, 0);
    CurrentProcessingProduct.reset();
    isAsking = isLocalSaved = isServerSaved = hasSaveFailed = false;
    ShowBlock(false);
    if (PurchaseComplete) return std::exchange(PurchaseComplete, {})(product);
    if (!product) return;
    // It was paid for earlier: the player may not remember.
    ShopItemCell::ShowBought(KeyOfStoreId(product->id).value());
    if (ReferenceAssets::instance && isNewlyGranted)
        ReferenceAssets::instance->DisplayFailureMessageNoTranslate(
            Format(Translations::Get(gems > 0 ? "PurchasePaidBack" : "PurchaseArrived"), product->title, gems), /*isSuccess=*/true);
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
        const bool isRead = FirebaseUtility::IsClockSet() && IsInitialized() && passes && eventInited;
        return isAtTitle && isRead && !isAsking && !CurrentProcessingProduct;
    };
    for (const Purchase& purchase : pending) {
        while (!isReady()) co_await NextFrame();
        ProcessPurchase(purchase);
    }
}

void IAPManager::ProcessPurchase(const Purchase& purchase) {
    if (!Sale::Read(purchase.payload).IsOwn()) return EndPurchase(nullptr);  // it waits for the account that paid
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
    const bool isGranted = IsGranted(purchase);
    Sale sale = Sale::Read(purchase.payload);
    const DateTime paid = sale.day;
    if (key && sale.contents.empty()) sale = Offer(*key, sale.eventKey);  // paid for in an older game
    std::string problem = "PurchaseCompletedHandler Error: Key not found" + AboutProduct(purchase.productId);
    if (key) problem = isGranted ? "" : WhyNotGrantable(*key, sale);
    if (!problem.empty()) {
        FirebaseUtility::ErrorMessageHandle(problem);
        return EndPurchase(nullptr);  // it stays pending, and the next start tries again
    }

    Log::Info("PurchaseCompletedHandler: product key: " + NameOf(*key));
    CurrentProcessingProduct = purchase;
    beingChecked.erase(*key);
    isNewlyGranted = !isGranted;
    if (!isGranted) granted.push_back(purchase.transaction);
    const bool isFromOtherCopy = std::exchange(EntryOf(purchase).isOwed, false);
    SaveChanged(granted, Save().iap_purchases);
    if (FirebaseLoginManager::myUserDB.empty()) PurchaseSaveFailed(/*localSide=*/false);  // no batch will ever end
    FirebaseUtility::UploadPurchaseRecord(paid, purchase.transaction,
                                          Value(Value::Members{{"product", purchase.productId}, {"event", sale.eventKey}}).ToJson());
    if (isGranted) return;
    Grant(*key, sale, purchase.transaction);
    if (!isFromOtherCopy) TrackPurchase(*key, sale.eventKey, purchase);  // else that one has
}

bool IAPManager::IsGranted(const Purchase& purchase) {
    return std::ranges::count(Save().iap_grantedTransactions, purchase.transaction) > 0;
}

// Empty when it can be.
std::string IAPManager::WhyNotGrantable(ProductKey key, const Sale& sale) const {
    if (IsPeriodPass(key)) return passes && passes->contains(key) ? "" : "ProductKey to period pass not found: " + NameOf(key);
    // The record that can't be read may be its own.
    if (IsBattlePass(key))
        return isScheduleWhole || IsEventThere(sale.eventKey) ? "" : "It isn't known whether this runs: " + sale.eventKey;
    if (!sale.contents.empty()) return "";
    return "PurchaseBundleApply Error: Key not found, key: " + NameOf(key) + ", time: " + FirebaseUtility::GetDateTimeString();
}

void IAPManager::Grant(ProductKey key, const Sale& sale, const std::string& transaction) {
    PlayerSaveDataManager& save = *PlayerSaveDataManager::instance;
    if (IsPeriodPass(key)) return PurchasePass(key, transaction);
    // Two copies of the save had the track bought, or its event was over before it arrived.
    const bool isTrackUseless = IsBattlePass(key) && (save.CheckBundleReachBoughtLimit(key, sale.eventKey) || !IsEventThere(sale.eventKey));
    if (isTrackUseless) return save.UpdateGem(gemsInstead = GemsForPriceOf(key));
    if (GemPackIndex(key) < 0) save.SetBundleBought(key, sale.eventKey, sale.day);
    else if (sale.firstCharge > 0) save.SetBundleBought(key, ToText(sale.firstCharge), sale.day);
    if (IsBattlePass(key)) return RankingEventManager::PassBought(key == ProductKey::BattlePassA ? 1 : 2);
    PurchaseBundleApply(key, sale);
    if (IsEventBundle(key)) AfterEventPurchase(key);
}

// One reward that fails doesn't cost the player the others.
void IAPManager::PurchaseBundleApply(ProductKey key, const Sale& sale) {
    for (const std::shared_ptr<BundleContent>& reward : sale.contents)
        World::Try(NameOf(key), [&] { reward->Apply(/*displayNewLater=*/false, /*drawImmediately=*/true); });
}

void IAPManager::AfterEventPurchase(ProductKey key) {
    const ProductKey other = OtherPriceOf(key);
    const auto isIt = [&](const LimitIAPProduct& product) { return product.productEnum == key || product.productEnum == other; };
    for (const std::shared_ptr<LimitEventBase>& event : eventBases) {
        const auto sale = std::dynamic_pointer_cast<LimitEvent>(event);
        if (!sale || std::ranges::none_of(sale->Products, isIt)) continue;
        const bool isHero = other != key;  // he is sold once
        if (isHero && ShopViewController::instance) ShopViewController::instance->SetUpEventUI(/*isShow=*/false, sale, 0);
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
