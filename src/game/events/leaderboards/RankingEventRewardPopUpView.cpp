#include "game/events/leaderboards/RankingEventRewardPopUpView.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/data/rewards/BundleContent.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/shop/icons/ExpeditionItemIcon.h"

namespace game {

REGISTER(RankingEventRewardCell);
REGISTER(RankingEventRewardPopUpView);

void RankingEventRewardCell::Init(const RankingRewardData& data) {
    const char* form = data.RankLowerBound == data.RankUpperBound ? "{0}" : data.RankLowerBound < 0 ? "{0}+" : "{0} - {1}";
    RankingText->text = Format(form, data.RankUpperBound + 1, data.RankLowerBound + 1);
    for (const std::shared_ptr<BundleContent>& reward : data.RewardContents)
        if (reward) Instantiate(iconTemplate, RewardIconContainer)->Init(*reward);
}

void RankingEventRewardCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(RankingText, iconTemplate, RewardIconContainer);
}

void RankingEventRewardPopUpView::Init() {
    PopUpViewBase::Init();
    for (const RankingRewardData& band : RankingEventManager::currLoadedEvent->RankingRewardDatas)
        Instantiate(cellTemplate, RankCellContainer)->Init(band);
}

void RankingEventRewardPopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(RankCellContainer, cellTemplate);
}

}  // namespace game
