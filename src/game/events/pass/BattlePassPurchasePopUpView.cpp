#include "game/events/pass/BattlePassPurchasePopUpView.h"

#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/rewards/RewardLook.h"
#include "game/events/records/RankingEventRewardScriptableObject.h"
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
    using enum BundleContent::ContentType;
    if (!SameKind<RedeemKind>(content.contentType)) return Destroy(object);  // it shows itself
    const RewardLook look = LookOf(content);
    const int cards = content.contentType == Minion ? content.secondValue : amount;
    const bool isCounted = content.contentType == Minion || content.contentType == Equipment;
    Icon->picture = look.picture;
    Description->text = (look.nameColour ? Translations::Get(look.term) + " x" : "x") + (isCounted ? ToText(cards) : look.amount);
    Description->color = look.nameColour.value_or(look.colour);
}

void BattlePassPurchaseRewardContentContainer::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(Icon, Description);
}

}  // namespace game
