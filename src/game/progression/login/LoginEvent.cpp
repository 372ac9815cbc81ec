#include "game/progression/login/LoginEvent.h"

#include "game/NotBuilt.h"
#include "game/data/save/BundleContent.h"
#include "game/shop/purchases/IAPManager.h"

namespace game {

void RewardSet::Describe(Fields& f) { FIELDS(rewards); }

void LoginEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    FIELDS(DailyRewards);
}

void IAPManager::UpdateLoginEvent() { NotBuilt("IAPManager.UpdateLoginEvent"); }
void IAPManager::CheckAutoPopUpForLoginEvents() { NotBuilt("IAPManager.CheckAutoPopUpForLoginEvents"); }
void LoginEvent::SetUpNewbieLoginEvent() { NotBuilt("LoginEvent.SetUpNewbieLoginEvent"); }
void LoginEvent::ShowRewardPopUp(bool) { NotBuilt("LoginEvent.ShowRewardPopUp"); }

}  // namespace game
