#include "game/shop/confirm/BundleItemCard.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/confirm/ConfirmToBuyController.h"
#include "game/shop/icons/ProductIcon.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

REGISTER(BundleItemCard);

void BundleItemCard::Init(const BundleContent& content, const Ref<ConfirmToBuyController>& confirmPopUp) {
    using Kind = BundleContent::ContentType;
    constexpr int SHARED_POSE = 1000;
    const ReferenceAssets& assets = *ReferenceAssets::instance;
    const int value = content.firstValue;
    const std::string amount = ToText(value);
    switch (content.contentType) {
        case Kind::Coin:
            return ShowAmount(Picture::Named(ProductIcon::CoinGetKeyByValue(value)), PlayerSaveDataManager::LongToShortString(value));
        case Kind::Gem: return ShowAmount(Picture::Named(ProductIcon::GemGetKeyByValue(value)), amount);
        case Kind::Amethyst: return ShowAmount(assets.MPTokenSprites.at(0), amount);
        case Kind::Ruby: return ShowAmount(assets.MPTokenSprites.at(1), amount);
        case Kind::EnhancementStone: return ShowAmount(assets.MPTokenSprites.at(2), amount);
        case Kind::Emerald: return ShowAmount(assets.MPTokenSprites.at(3), amount);
        case Kind::MinionUpgradeItem: return ShowAmount(assets.MinionUpgradeItemSprite.at(0), amount);
        case Kind::EpicMinionUpgradeItem: return ShowAmount(assets.MinionUpgradeItemSprite.at(1), amount);
        case Kind::SpecificPoolDraw: return ShowDraws(value, content.secondValue);
        case Kind::Message: AmountText->text = "x1"; return ContentImage->SetPicture(MPStoreProduct::MessageIconKey(value));
        case Kind::Pose:
            BorderImage->color = ProductIcon::SkinColor();
            return ContentImage->SetPicture("BundlePose_" + ToText(value == SHARED_POSE ? 0 : value));
        case Kind::Hero:
        case Kind::Minion:
            if (ShowUnit(content.contentType == Kind::Hero, value) && confirmPopUp) confirmPopUp->ShowRefundNote("Shop_RepeatHero");
            return;
        case Kind::Equipment:
            if (ShowItem(content) && confirmPopUp) confirmPopUp->ShowRefundNote("Msg_GainedSkinToGem");
            return;
    }
}

void BundleItemCard::ShowAmount(const std::shared_ptr<Picture>& picture, const std::string& amount) {
    ContentImage->picture = picture;
    AmountText->text = "x" + amount;
}

bool BundleItemCard::ShowUnit(bool isHero, int id) {
    const PartyManager& party = *PartyManager::instance;
    const HeroScriptData* unit = isHero ? party.heroDatabase->datas[id].get() : party.minionDatabase->datas[id].get();
    if (!unit) return false;
    const bool isOwnedHero = isHero && Save().h_heroLevels.contains(id);
    const CharacterRarity border = !isHero ? unit->rare : isOwnedHero ? CharacterRarity::Legendary : CharacterRarity::Heroic;
    if (border != CharacterRarity::NotAvailable)
        BorderImage->color = ReferenceAssets::instance->RareBorderColors.at(static_cast<int>(border));
    BGImage->picture = unit->CellBGSprite;
    BGImage->color = unit->CellBGColor;
    ShowAmount(Picture::Named("Icon_" + unit->Name), "1");
    ContentImage->rect->SetMargin(glm::vec4(0));
    if (!isOwnedHero) return false;
    ContentImage->color.a = 0.5f;
    BGImage->color.a = 0.4f;
    ShowRefund(static_cast<int>(unit->unlockRequireAmount));
    return true;
}

bool BundleItemCard::ShowItem(const BundleContent& content) {
    const auto item = PartyManager::instance->equipmentDatabase->data[content.firstValue];
    if (!item) return false;
    const int rarity = std::clamp(content.secondValue, 0, Equipment::RARE_COUNT - 1);
    BorderImage->color = item->SkinOnly ? ProductIcon::SkinColor() : ReferenceAssets::instance->EquipmentRareColors.at(rarity);
    ShowAmount(item->Icon, ToText(item->SkinOnly ? 1 : std::max(content.thirdValue, 1)));
    const auto isThis = [&](const auto& owned) { return owned.second->dataTreeID == item->ID; };
    if (!item->SkinOnly || std::ranges::none_of(Save().eq_equipments, isThis)) return false;
    ShowRefund(IAPManager::SKIN_PRICE);
    return true;
}

void BundleItemCard::ShowDraws(int pool, int count) {
    const bool hasItems = ShopViewController::KindOfPool(pool) != LuckyDrawPool::Type::Minion;
    ShowAmount(Picture::Named(hasItems ? "Shop_ChestEquipmentHigh" : "Shop_ChestMinionHigh"), ToText(count));
}

void BundleItemCard::ShowRefund(int gems) {
    EnhancementStoneIcon->object->SetActive(true);
    AmountText->text = "x" + ToText(gems);
}

void BundleItemCard::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(BorderImage, BGImage, ContentImage, AmountText, EnhancementStoneIcon);
}

}  // namespace game
