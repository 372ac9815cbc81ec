#include "game/progression/login/LoginEvent.h"

#include "game/NotBuilt.h"
#include "game/data/save/BundleContent.h"

namespace game {

void RewardSet::Describe(Fields& f) { FIELDS(rewards); }

void LoginEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    FIELDS(DailyRewards);
}

void LoginEvent::SetUpNewbieLoginEvent() { NotBuilt("LoginEvent.SetUpNewbieLoginEvent"); }
void LoginEvent::ShowRewardPopUp(bool) { NotBuilt("LoginEvent.ShowRewardPopUp"); }

}  // namespace game
