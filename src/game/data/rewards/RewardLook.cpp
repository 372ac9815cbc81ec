#include "game/data/rewards/RewardLook.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/rewards/RewardRow.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/rules/Expressions.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/icons/ProductIcon.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/shop/tokens/MPStoreProduct.h"

namespace game {

using Shape = RewardLook::Shape;

void RewardRow::Describe(Fields& f) { FIELDS(picture, frame, colour, nameColour, term, isShort); }

namespace {
std::optional<glm::vec4> ColourAt(const std::vector<glm::vec4>& colours, int rarity) {
    if (rarity < 0 || rarity >= std::ssize(colours)) return std::nullopt;
    return colours[static_cast<std::size_t>(rarity)];
}

// A negative ID stands for any one of a rarity: -100 is Normal, -101 Rare, …
int RarityOfAny(int id) { return -100 - id; }

glm::vec4 SkinColour() {
    return EquipmentViewController::instance ? EquipmentViewController::instance->skinCellColor : glm::vec4(1);  // none outside the title
}

void SetCount(RewardLook& look, int count) {
    look.amount = ToText(std::max(count, 1));
    if (count > 1) look.caption = "x" + look.amount;
}

RewardLook LookOfKind(const std::string& kind, int amount) {
    RewardLook look;
    const std::shared_ptr<RewardRow> row = Tables::Find<RewardRow>(kind);
    if (!row) return look;
    look.picture = look.heap = row->picture;
    look.frame = ColourAt(ReferenceAssets::instance->EquipmentRareColors, static_cast<int>(row->frame));
    look.colour = row->colour;
    look.nameColour = row->nameColour;
    look.term = row->term;
    look.amount = look.caption = row->isShort ? PlayerSaveDataManager::LongToShortString(amount) : ToText(amount);
    return look;
}

RewardLook LookOfAny(const char* kind, Shape shape, std::optional<glm::vec4> frame) {
    RewardLook look;
    look.shape = shape;
    look.picture = look.heap = Tables::Find<RewardRow>(kind)->picture;
    look.frame = frame;
    SetCount(look, 1);
    return look;
}

RewardLook LookOfUnit(const HeroScriptData& unit, CharacterRarity rarity) {
    RewardLook look;
    look.shape = Shape::Unit;
    look.picture = look.heap = Picture::Named("Icon_" + unit.Name);
    look.ground = unit.CellBGSprite;
    look.groundColour = unit.CellBGColor;
    if (rarity != CharacterRarity::NotAvailable)
        look.frame = look.nameColour = ColourAt(ReferenceAssets::instance->RareBorderColors, static_cast<int>(rarity));
    look.term = "C_" + unit.Name;
    SetCount(look, 1);
    return look;
}

RewardLook LookOfMinion(int id) {
    const auto minion = id < 0 ? nullptr : PartyManager::instance->minionDatabase->datas[id];
    if (minion) return LookOfUnit(*minion, minion->rare);
    return LookOfAny("Minion", Shape::Unit, ColourAt(ReferenceAssets::instance->RareBorderColors, RarityOfAny(id)));
}

RewardLook LookOfItem(int id, int rarity, int count) {
    const std::vector<glm::vec4>& colours = ReferenceAssets::instance->EquipmentRareColors;
    RewardLook look = LookOfAny("Equipment", Shape::Item, ColourAt(colours, RarityOfAny(id)));
    const auto item = id < 0 ? nullptr : PartyManager::instance->equipmentDatabase->data[id];
    if (!item) return look;
    look.picture = look.heap = item->Icon;
    look.nameColour = ColourAt(colours, rarity);
    look.frame = item->SkinOnly ? SkinColour() : look.nameColour;
    look.term = "EQ_" + item->Name;
    SetCount(look, item->SkinOnly ? 1 : count);
    return look;
}

// The frame is that of the lowest rarity that can be drawn.
RewardLook LookOfDraws(int pool, int count) {
    const bool hasItems = ShopViewController::KindOfPool(pool) != LuckyDrawPool::Type::Minion;
    std::optional<glm::vec4> frame;
    const Ref<ShopViewController> shop = ShopViewController::instance;  // none outside the title
    if (shop && pool >= 0 && pool < std::ssize(shop->BundleDrawPools)) {
        const std::vector<float>& shares = shop->BundleDrawPools.at(pool)->rarityProbabilities;
        const auto lowest = std::ranges::find_if(shares, [](float share) { return share > 0; });
        frame = ColourAt(ReferenceAssets::instance->RareBorderColors, static_cast<int>(lowest - shares.begin()));
    }
    RewardLook look = hasItems ? LookOfAny("Equipment", Shape::Item, frame) : LookOfAny("Minion", Shape::Unit, frame);
    look.heap = Picture::Named(hasItems ? "Shop_ChestEquipmentHigh" : "Shop_ChestMinionHigh");
    look.amount = ToText(count);
    look.caption = "x" + look.amount;
    return look;
}

RewardLook LookOfMessage(int id) {
    RewardLook look = LookOfKind("Message", 1);
    look.shape = Shape::Item;
    const std::string icon = MPStoreProduct::MessageIconKey(id);
    if (!icon.empty()) look.picture = look.heap = Picture::Named(icon);
    look.caption.clear();
    return look;
}

RewardLook LookOfPose(int pose) {
    constexpr const char* NAMES[]{"Stand", "Wave", "Cheer", "Sit", "Bow", "Flex"};
    const bool isSpecial = pose == Expressions::SPECIAL_POSE_KEY;
    RewardLook look;
    look.shape = Shape::Item;
    look.frame = SkinColour();
    look.picture = look.heap = Picture::Named("BundlePose_" + ToText(isSpecial ? 0 : pose));
    if (isSpecial || (pose >= 0 && pose < std::ssize(NAMES)))
        look.caption = Translations::Get(std::string("Pose_") + (isSpecial ? "Jig" : NAMES[pose]));
    return look;
}
}  // namespace

RewardLook LookOf(const BundleContent& content) {
    using Kind = BundleContent::ContentType;
    const int value = content.firstValue;
    switch (content.contentType) {
        case Kind::Minion: return LookOfMinion(value);
        case Kind::Equipment: return LookOfItem(value, content.secondValue, content.thirdValue);
        case Kind::SpecificPoolDraw: return LookOfDraws(value, content.secondValue);
        case Kind::Message: return LookOfMessage(value);
        case Kind::Pose: return LookOfPose(value);
        case Kind::Hero:
            if (const auto hero = PartyManager::instance->heroDatabase->datas[value]) return LookOfUnit(*hero, CharacterRarity::Heroic);
            return {};
        default: break;
    }
    RewardLook look = LookOfKind(NameOf(content.contentType), value);
    if (content.contentType == Kind::Coin) look.heap = Picture::Named(ProductIcon::CoinGetKeyByValue(value));
    if (content.contentType == Kind::Gem) look.heap = Picture::Named(ProductIcon::GemGetKeyByValue(value));
    return look;
}

RewardLook LookOf(RedeemKind kind, int amount) { return LookOfKind(NameOf(kind), amount); }

}  // namespace game
