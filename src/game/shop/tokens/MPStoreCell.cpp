#include "game/shop/tokens/MPStoreCell.h"

#include <span>

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/rewards/RewardLook.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/rules/Items.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/confirm/ConfirmToBuyController.h"
#include "game/shop/icons/ProductIcon.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/shop/tokens/EventMPStoreView.h"

namespace game {

REGISTER(MPStoreCell);

namespace {
using Goods = MPStoreProduct::ProductType;
using Tender = MPStoreProduct::MPType;

// None for coins and events' tokens.
int* PurseOf(Tender tender) {
    switch (tender) {
        case Tender::Minion: return &Save().mp_minionMP;
        case Tender::Equipment: return &Save().mp_equipmentMP;
        case Tender::Emerald: return &Save().mp_emarald;
        default: return nullptr;
    }
}

const char* TooFewTerm(Tender tender) {
    switch (tender) {
        case Tender::Minion: return "NotEnoughAmethystMsg";
        case Tender::Equipment: return "NotEnoughRubyMsg";
        case Tender::Emerald: return "NotEnoughEmeraldMsg";
        case Tender::Event: return "NotEnoughEventToken";
        default: return "Msg_CoinNotEnough";
    }
}

std::shared_ptr<Picture> PictureOf(Tender tender) {
    if (tender == Tender::Event && EventMPStoreView::instance) return EventMPStoreView::instance->MPIconImage->picture;
    const auto& tokens = ReferenceAssets::instance->MPTokenSprites;
    switch (tender) {
        case Tender::Minion: return tokens.at(0);
        case Tender::Equipment: return tokens.at(1);
        case Tender::Emerald: return tokens.at(3);
        default: return LookOf(RedeemKind::Coin, 0).picture;
    }
}

// Nobody needs a second one.
bool IsLook(const MPStoreProduct& product) {
    return product.Type == Goods::Equipment && PartyManager::instance->equipmentDatabase->data[product.ID]->SkinOnly;
}

std::optional<int> ListedPrice(std::span<const int> prices, int rarity) {
    if (rarity < 0 || rarity >= std::ssize(prices)) return std::nullopt;
    return prices[static_cast<std::size_t>(rarity)];
}
}  // namespace

// Events' products are the operators' to write, so nothing about them is taken for granted.
std::optional<int> MPStoreCell::PriceOf(const MPStoreProduct& product) {
    const PartyManager& party = *PartyManager::instance;
    if (NameOf(product.Type).empty() || NameOf(product.mpType).empty() || product.ID < 0 || product.CustomPrice < 0) return std::nullopt;
    switch (product.Type) {
        case Goods::Minion:
            if (!product.ToBundleContent().HasDetail()) return std::nullopt;
            if (product.CustomPrice > 0) return product.CustomPrice;
            return ListedPrice(PRODUCT_PRICES_MINION, static_cast<int>(party.minionDatabase->datas[product.ID]->rare));
        case Goods::Equipment: {
            const std::optional<int> listed = ListedPrice(PRODUCT_PRICES_EQUIPMENT, product.rareInt);
            if (!listed || !party.equipmentDatabase->data.Has(product.ID)) return std::nullopt;
            return product.CustomPrice > 0 ? product.CustomPrice : *listed;
        }
        case Goods::Message:
            if (MPStoreProduct::MessageKey(product.ID).empty() || product.BuyLimit <= 0) return std::nullopt;
            return product.CustomPrice;
        case Goods::PlayerExp:
        case Goods::LuckyDrawPool: return std::nullopt;                                               // the store has no way to give them
        default: return product.CustomPrice > 0 ? std::optional(product.CustomPrice) : std::nullopt;  // or it would be free without end
    }
}

// --- Its look ---

void MPStoreCell::Init(const std::shared_ptr<MPStoreProduct>& product, const std::string& _eventKey) {
    Log::Info(Format("Shop - initing product: {0} ({1})", product->ID, NameOf(product->Type)));
    const std::optional<int> price = PriceOf(*product);
    mpProduct = price ? product : nullptr;
    eventKey = _eventKey;
    if (!price) {
        Log::Error("The token store can't sell " + product->ProductKey());
        return object->SetActive(false);
    }
    Price = *price;
    Icon->Init(product->ToBundleContent());
    RarityText->color = Icon->BorderImage->color;
    UpdateText();
    ShopCell::Init();
    CurrencyImage->picture = PictureOf(product->mpType);
}

void MPStoreCell::UpdateText() {
    if (!mpProduct) return;
    const PartyManager& party = *PartyManager::instance;
    RarityText->text.clear();
    GoodsText->SetTerm("");
    if (mpProduct->Type == Goods::Equipment) {
        const EquipmentDataTree& item = *party.equipmentDatabase->data[mpProduct->ID];
        RarityText->SetTerm(item.SkinOnly ? "Appearance" : "Rarity_" + NameOf(static_cast<Equipment::Rare>(mpProduct->rareInt)));
        NameText->SetTerm("EQ_" + item.Name);
    } else if (mpProduct->Type == Goods::Minion) {
        const MinionScriptData& minion = *party.minionDatabase->datas[mpProduct->ID];
        RarityText->SetTerm("Rarity_" + NameOf(minion.rare));
        NameText->SetTerm("C_" + minion.Name);
    } else {
        NameText->text = mpProduct->Type == Goods::Message ? GetMessageProductName() : mpProduct->Look().amount;
        GoodsText->SetTerm(mpProduct->Look().term);
    }
    UpdateRemainCount();
}

std::string MPStoreCell::GetMessageProductName() const {
    return Translations::Get("MessageProductItem_" + MPStoreProduct::MessageKey(mpProduct->ID));
}

void MPStoreCell::UpdateRemainCount() {
    constexpr glm::vec4 SOLD_OUT{0.8f, 0.23f, 0.2f, 1}, IN_STOCK{0.75f, 0.95f, 1, 1};
    const int remaining = RemainingCount();
    RemainCountObject->SetActive(mpProduct->BuyLimit > 0);
    NotAvailableBlock->SetActive(remaining == 0);
    RemainCountText->text = Translations::Get("Msg_RefreshRemainCountToday") + ToText(remaining);
    RemainCountText->color = remaining == 0 ? SOLD_OUT : IN_STOCK;
}

int MPStoreCell::RemainingCount() const {
    constexpr int MOST_AT_ONCE = 9999;
    const int left = mpProduct->BuyLimit > 0 ? std::max(mpProduct->BuyLimit - mpProduct->GetBoughtCount(eventKey), 0) : MOST_AT_ONCE;
    return IsLook(*mpProduct) ? std::min(left, Items::KeepsKind(mpProduct->ID) ? 0 : 1) : left;
}

void MPStoreCell::UpdatePriceColor() {
    if (!mpProduct) return;
    ShopCell::UpdatePriceColor();
    UpdateRemainCount();
}

std::shared_ptr<Picture> MPStoreCell::CurrencyPicture() const {
    return mpProduct->mpType == Tender::Event ? IAPManager::instance->currDropEventMPSprites.Get(eventKey) : nullptr;
}

ShopCellBase::Caption MPStoreCell::BuyCaption() const {
    switch (mpProduct->Type) {
        case Goods::Message: return Caption::Repair;
        case Goods::Equipment: return Caption::Forge;
        case Goods::Minion: return Caption::Recruit;
        default: return Caption::Buy;
    }
}

void MPStoreCell::Explain(ConfirmToBuyController& box) {
    if (const std::string term = mpProduct->Look().term; !term.empty()) box.ItemNameText->SetTerm(term);
    box.ItemValueText->object->SetActive(false);
    box.AddCard(mpProduct->ToBundleContent());
    box.OfferCount(/*isChosen=*/mpProduct->BuyLimit != 1);
    if (const BundleContent goods = mpProduct->ToBundleContent(); goods.HasDetail()) box.OfferDetail([goods] { goods.ShowDetail(); });
}

// --- Buying ---

void MPStoreCell::CellOnClick() { ShopViewController::instance->ShowConfirmToBuy(Ref<ShopCell>(this)); }

void MPStoreCell::BlockOnClick() { ReferenceAssets::instance->DisplayFailureMessage("ProductOutOfStoreMsg", /*isSuccess=*/false); }

std::string MPStoreCell::Written(std::int64_t price) const {
    return mpProduct->mpType == Tender::Coin ? PlayerSaveDataManager::LongToShortString(price) : ShopCell::Written(price);
}

std::int64_t MPStoreCell::Balance() const {
    if (const int* purse = PurseOf(mpProduct->mpType)) return *purse;
    return mpProduct->mpType == Tender::Event ? Save().mp_eventMPRecords.Get(eventKey) : Save().iap_coin;
}

void MPStoreCell::Buy(int count) {
    if (count > RemainingCount()) return BlockOnClick();
    if (!Pay(std::int64_t{count} * Price)) return;
    const std::string item = Grant(count);
    FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::MPStorePurchase,
                               {"MP-" + NameOf(mpProduct->mpType), NameOf(mpProduct->Type), item, count});
    const int firstNewPage = mpProduct->GetBoughtCount(eventKey);
    mpProduct->AddBoughtRecord(count, eventKey);
    ShopViewController::instance->UpdateMPCountText();
    if (const Ref<EventMPStoreView> store = EventMPStoreView::instance) {
        store->UpdateMPCountText();
        if (mpProduct->Type == Goods::Message) store->MessageDisplayAutoPopUp(firstNewPage);
    }
    ReferenceAssets::instance->DisplayFailureMessage("PurchaseSuccess", /*isSuccess=*/true);
}

bool MPStoreCell::Pay(std::int64_t amount) {
    if (!CheckEnoughCurrency(amount)) {
        ReferenceAssets::instance->DisplayFailureMessage(TooFewTerm(mpProduct->mpType), /*isSuccess=*/false);
        return false;
    }
    Deliberate::Expect("tokens");
    if (int* purse = PurseOf(mpProduct->mpType)) {
        SaveChanged(*purse -= static_cast<int>(amount));
    } else if (mpProduct->mpType == Tender::Event) {
        Save().mp_eventMPRecords[eventKey] -= static_cast<int>(amount);
        SaveChanged(Save().mp_eventMPRecords);
    } else {
        PlayerSaveDataManager::instance->UpdateCoin(amount, /*add=*/false);
    }
    return true;
}

std::string MPStoreCell::Grant(int count) {
    if (mpProduct->Type == Goods::Minion) return GrantMinion(count);
    if (mpProduct->Type == Goods::Equipment) return GrantEquipment(count);
    if (mpProduct->Type == Goods::Message) return eventKey;  // being counted as bought unlocks its page
    BundleContent reward = mpProduct->ToBundleContent();
    for (int i = 0; i < count; ++i) reward.Apply(/*displayNewLater=*/false, /*drawImmediately=*/false);
    return ToText(mpProduct->ID);
}

std::string MPStoreCell::GrantMinion(int count) {
    const std::shared_ptr<MinionScriptData> minion = PartyManager::instance->minionDatabase->datas[mpProduct->ID];
    FirebaseLoginManager::instance->ShowIAPBlock();
    const bool wasOwned = PartyManager::instance->AddMinionCards(minion->ID, count);
    PlayerSaveDataManager::instance->SaveMinionCardCount();
    FirebaseLoginManager::instance->HideIAPBlockAfterUpload();
    if (!wasOwned) ReferenceAssets::instance->DisplayNewCardView(minion, /*showNewLabel=*/true, /*level=*/0, /*playerLevel=*/-1);
    return minion->Name;
}

std::string MPStoreCell::GrantEquipment(int count) {
    PartyManager& party = *PartyManager::instance;
    const EquipmentDataTree& item = *party.equipmentDatabase->data[mpProduct->ID];
    if (item.SkinOnly) {
        mpProduct->ToBundleContent().Apply(/*displayNewLater=*/false, /*drawImmediately=*/false);
        return item.Name;
    }
    FirebaseLoginManager::instance->ShowIAPBlock();
    const int first = party.AddEquipment(item.ID, mpProduct->rareInt, "", /*level=*/0, count);
    if (party.IsEquipmentNew(first, /*isTreeID=*/false))
        ReferenceAssets::instance->DisplayNewEquipmentView(Save().eq_equipments.at(first), /*showNewLabel=*/true, /*myEquipment=*/true);
    EquipmentViewController::instance->Refresh();
    return item.Name;
}

void MPStoreCell::Describe(Fields& f) {
    ShopCell::Describe(f);
    FIELDS(Icon, RarityText, GoodsText, RemainCountObject, RemainCountText, NotAvailableBlock, CurrencyImage);
    CALLS(BlockOnClick);
}

}  // namespace game
