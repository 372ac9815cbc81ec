#include "game/shop/icons/ProductIcon.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/progression/draws/LuckyDrawPool.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/shop/tokens/MPStoreProduct.h"

namespace game {

REGISTER(ProductIcon);

namespace {
constexpr int MINION_PICTURE = 0, ITEM_PICTURE = 1, GEM_PICTURE = 2;

// A negative ID stands for any one of a rarity: -100 is Normal, -101 Rare, …
int RarityOfAny(int id) { return -100 - id; }

std::string KeyByAmount(const char* prefix, std::initializer_list<std::int64_t> limits, std::int64_t amount) {
    return prefix + ToText(std::ranges::count_if(limits, [amount](std::int64_t limit) { return amount > limit; }));
}
}  // namespace

std::string ProductIcon::GemGetKeyByValue(std::int64_t value) { return KeyByAmount("Shop_GemImage", {50, 105, 220, 450, 950}, value); }

std::string ProductIcon::CoinGetKeyByValue(std::int64_t value) { return KeyByAmount("Shop_CoinImage", {5000, 40000}, value); }

glm::vec4 ProductIcon::SkinColor() {
    return EquipmentViewController::instance ? EquipmentViewController::instance->skinCellColor : glm::vec4(1);  // none outside the title
}

void ProductIcon::Init(const std::shared_ptr<MPStoreProduct>& product) {
    using Kind = MPStoreProduct::ProductType;
    cachedProduct = product;
    if (RandomEquipmentBG) RandomEquipmentBG->SetActive(false);
    const auto showPlain = [&](int picture, Equipment::Rare border) {
        SetBorder(ReferenceAssets::instance->EquipmentRareColors, static_cast<int>(border));
        return Show(picture);
    };
    const int id = product->ID, ownPicture = static_cast<int>(product->Type);
    switch (product->Type) {
        case Kind::Minion: return ShowMinion(id);
        case Kind::Equipment: return ShowItem(id, product->rareInt);
        case Kind::LuckyDrawPool: return ShowPool(id);
        case Kind::Gem: showPlain(ownPicture, Equipment::Rare::Legendary); return GemImageHandle(id);
        case Kind::Message: return showPlain(ITEM_PICTURE, Equipment::Rare::Legendary)->SetPicture(MPStoreProduct::MessageIconKey(id));
        case Kind::MinionUpgradeItem: showPlain(ownPicture, Equipment::Rare::Mythic); return;
        case Kind::EpicMinionUpgradeItem:
        case Kind::Emerald: showPlain(ownPicture, Equipment::Rare::Legendary); return;
        default: showPlain(ownPicture, Equipment::Rare::Rare); return;
    }
}

void ProductIcon::GemImageHandle(int amount) { Show(GEM_PICTURE)->SetPicture(GemGetKeyByValue(amount)); }

Ref<Image> ProductIcon::Show(int picture) {
    ShowOnly(ProductImageTrans, picture);
    return ProductImageTrans.at(static_cast<std::size_t>(picture))->GetComponent<Image>();
}

void ProductIcon::SetBorder(const std::vector<glm::vec4>& colors, int rarity) {
    if (rarity >= 0 && rarity < std::ssize(colors)) BorderImage->color = colors[static_cast<std::size_t>(rarity)];
}

void ProductIcon::ShowMinion(int id) {
    const std::vector<glm::vec4>& colors = ReferenceAssets::instance->RareBorderColors;
    ShowAnyMinion();
    if (id < 0) return SetBorder(colors, RarityOfAny(id));
    const auto minion = PartyManager::instance->minionDatabase->datas[id];
    if (!minion || minion->rare == CharacterRarity::NotAvailable) return;
    SetBorder(colors, static_cast<int>(minion->rare));
    const Ref<Image> ground = Show(MINION_PICTURE);
    ground->picture = minion->CellBGSprite;
    ground->color = minion->CellBGColor;
    const Ref<Object> face = ground->object->Child(0);
    face->SetLocalScale(1);
    face->GetComponent<Image>()->SetPicture("Icon_" + minion->Name);
}

void ProductIcon::ShowAnyMinion() {
    constexpr float ANY_SCALE = 0.8f;
    const Ref<Image> ground = Show(MINION_PICTURE);
    ground->picture = nullptr;
    ground->color = {1, 1, 1, 0};
    const Ref<Object> face = ground->object->Child(0);
    face->SetLocalScale(ANY_SCALE);
    face->GetComponent<Image>()->SetPicture("Icon_Minion");
}

void ProductIcon::ShowItem(int id, int rarity) {
    const std::vector<glm::vec4>& colors = ReferenceAssets::instance->EquipmentRareColors;
    ShowAnyItem();
    if (id < 0) return SetBorder(colors, RarityOfAny(id));
    const auto item = PartyManager::instance->equipmentDatabase->data[id];
    if (!item) return;
    Show(ITEM_PICTURE)->picture = item->Icon;
    if (item->SkinOnly) BorderImage->color = SkinColor();
    else SetBorder(colors, rarity);
}

void ProductIcon::ShowAnyItem() { Show(ITEM_PICTURE)->SetPicture("Icon_Equipment"); }

void ProductIcon::ShowPool(int index) {
    const bool hasItems = ShopViewController::KindOfPool(index) != LuckyDrawPool::Type::Minion;
    if (hasItems) ShowAnyItem();
    else ShowAnyMinion();
    if (RandomEquipmentBG) RandomEquipmentBG->SetActive(hasItems);
    const Ref<ShopViewController> shop = ShopViewController::instance;  // none outside the title
    if (!shop || index < 0 || index >= std::ssize(shop->BundleDrawPools)) return;
    const std::vector<float>& shares = shop->BundleDrawPools.at(index)->rarityProbabilities;
    const auto lowest = std::ranges::find_if(shares, [](float share) { return share > 0; });
    if (lowest != shares.end()) SetBorder(ReferenceAssets::instance->RareBorderColors, static_cast<int>(lowest - shares.begin()));
}

void ProductIcon::CellOnClick() {
    if (cachedProduct) cachedProduct->ShowDetail();
}

void ProductIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ProductImageTrans, RandomEquipmentBG, BorderImage);
    CALLS(CellOnClick);
}

}  // namespace game
