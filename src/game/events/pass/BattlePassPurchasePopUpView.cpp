#include "game/events/pass/BattlePassPurchasePopUpView.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/BundleContent.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/events/records/RankingEventRewardScriptableObject.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/cells/ShopItemCell.h"

namespace game {

REGISTER(BattlePassPurchasePopUpView);
REGISTER(BattlePassPurchaseRewardContentContainer);

void BattlePassPurchasePopUpView::Init(const std::string& eventKey, const RaidBossBattlePassScriptableObject& pass) {
    IAPCell->Init(eventKey);
    Init();
    for (const BundleContent& total : pass.GetSortedTotalReward())
        Instantiate(contentTemplate, RewardContentContainer)
            ->Init(total, total.contentType == BundleContent::ContentType::Equipment ? total.thirdValue : 1);
}

void BattlePassPurchasePopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(IAPCell, contentTemplate, RewardContentContainer);
}

void BattlePassPurchaseRewardContentContainer::Init(const BundleContent& content, int amount) {
    using Type = BundleContent::ContentType;
    constexpr glm::vec4 GOLD{1, 0.8f, 0.1f, 1}, BLUE{0.15f, 0.8f, 1, 1}, VIOLET{0.85f, 0.4f, 1, 1};
    Icon->picture = IconSprites.at(static_cast<std::size_t>(content.contentType));
    switch (content.contentType) {
        case Type::Coin: return Show({}, content.firstValue, GOLD);
        case Type::Gem: return Show({}, content.firstValue, BLUE);
        case Type::EnhancementStone:
        case Type::Ruby:
        case Type::Amethyst:
        case Type::Emerald: return Show({}, content.firstValue, Description->color);
        case Type::MinionUpgradeItem: return Show("MinionUpgradeItem", content.firstValue, GOLD);
        case Type::EpicMinionUpgradeItem: return Show("EpicMinionUpgradeItem", content.firstValue, VIOLET);
        case Type::Minion: {
            const std::shared_ptr<MinionScriptData> minion = PartyManager::instance->minionDatabase->datas[content.firstValue];
            Icon->SetPicture("Icon_" + minion->Name);
            return Show("C_" + minion->Name, content.secondValue,
                        ReferenceAssets::instance->RareBorderColors.at(static_cast<int>(minion->rare)));
        }
        case Type::Equipment: {
            const std::shared_ptr<EquipmentDataTree> item = PartyManager::instance->equipmentDatabase->data[content.firstValue];
            Icon->picture = item->Icon;
            return Show("EQ_" + item->Name, amount, ReferenceAssets::instance->EquipmentRareColors.at(content.secondValue));
        }
        default: return Destroy(object);
    }
}

void BattlePassPurchaseRewardContentContainer::Show(const std::string& nameTerm, int count, const glm::vec4& colour) {
    Description->text = (nameTerm.empty() ? "x" : Translations::Get(nameTerm) + " x") + ToText(count);
    Description->color = colour;
}

void BattlePassPurchaseRewardContentContainer::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(Icon, Description, IconSprites);
}

}  // namespace game
