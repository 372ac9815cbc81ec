#include "game/progression/LoginEvent.h"

#include "game/NotBuilt.h"
#include "game/data/BundleContent.h"

namespace game {

void RewardSet::Describe(Fields& f) { f("rewards", rewards); }

void LoginEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    f("DailyRewards", DailyRewards);
}

void LoginEvent::SetUpNewbieLoginEvent() { NotBuilt("LoginEvent.SetUpNewbieLoginEvent"); }
void LoginEvent::ShowRewardPopUp(bool) { NotBuilt("LoginEvent.ShowRewardPopUp"); }

} // namespace game
