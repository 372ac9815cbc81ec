#include "game/shop/confirm/BundleItemCard.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/rewards/RewardLook.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/roster/rules/Items.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/confirm/ConfirmToBuyController.h"
#include "game/shop/purchases/IAPManager.h"

namespace game {

REGISTER(BundleItemCard);

void BundleItemCard::Init(const BundleContent& content, const Ref<ConfirmToBuyController>& confirmPopUp) {
    using enum BundleContent::ContentType;
    constexpr std::array FRAMED{Hero, Minion, Equipment, Pose};
    const RewardLook look = LookOf(content);
    ContentImage->picture = look.heap;
    AmountText->text = look.amount.empty() ? "" : "x" + look.amount;
    if (look.frame && std::ranges::count(FRAMED, content.contentType)) BorderImage->color = *look.frame;
    if (look.ground) {
        BGImage->picture = look.ground;
        BGImage->color = look.groundColour;
        ContentImage->rect->SetMargin(glm::vec4(0));
    }
    if (content.contentType == Hero && Save().h_heroLevels.contains(content.firstValue)) ShowOwnedHero(content.firstValue, confirmPopUp);
    if (content.contentType == Equipment && IsOwnedSkin(content.firstValue)) {
        ShowRefund(IAPManager::SKIN_PRICE);
        if (confirmPopUp) confirmPopUp->ShowRefundNote("Msg_GainedSkinToGem");
    }
}

void BundleItemCard::ShowOwnedHero(int id, const Ref<ConfirmToBuyController>& confirmPopUp) {
    BorderImage->color = ReferenceAssets::instance->RareBorderColors.at(static_cast<int>(CharacterRarity::Legendary));
    ContentImage->color.a = 0.5f;
    BGImage->color.a = 0.4f;
    ShowRefund(static_cast<int>(PartyManager::instance->heroDatabase->datas[id]->unlockRequireAmount));
    if (confirmPopUp) confirmPopUp->ShowRefundNote("Shop_RepeatHero");
}

bool BundleItemCard::IsOwnedSkin(int id) {
    const auto item = PartyManager::instance->equipmentDatabase->data[id];
    return item && item->SkinOnly && Items::KeepsKind(id);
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
