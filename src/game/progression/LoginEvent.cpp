#include "game/progression/LoginEvent.h"

#include "game/NotBuilt.h"

namespace game {

void RewardSet::Describe(Fields&) {}

void LoginEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    f("DailyRewards", DailyRewards);
}

void LoginEvent::SetUpNewbieLoginEvent() { NotBuilt("LoginEvent.SetUpNewbieLoginEvent"); }
void LoginEvent::ShowRewardPopUp(bool) { NotBuilt("LoginEvent.ShowRewardPopUp"); }

} // namespace game
