// When login events count a day. The save tells which was the last, so that none is lost or paid twice, whoever asks and whenever.
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/login/LoginEvent.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

void IAPManager::UpdateLoginEvent() {
    if (!loginEventWait) loginEventWait = StartRoutine(WaitForLoginEvents());
}

// Rewards reach into the title's screens, which are set up by the time that it has no pop-up to show.
Routine IAPManager::WaitForLoginEvents() {
    while (!eventInited || !TitleViewMenuManager::instance || TitleViewMenuManager::instance->IsPopUpShowing()) co_await NextFrame();
    CheckAutoPopUpForLoginEvents();
}

void IAPManager::CheckAutoPopUpForLoginEvents() {
    if (!eventInited) return UpdateLoginEvent();
    for (const std::shared_ptr<LimitEventBase>& event : std::vector(eventBases)) {
        const auto login = std::dynamic_pointer_cast<LoginEvent>(event);
        if (!login) continue;
        if (Save().de_owedSince.contains(login->EventKey)) FirebaseLoginManager::instance->CatchUp([login] { login->GiveOwedDays(); });
        if (!login->IsRunning()) continue;
        if (login->IsDayDue()) FirebaseLoginManager::instance->CatchUp([login] { login->DayCountUpdate(); });
        login->ShowRewardPopUp(/*isAuto=*/true);
    }
}

}  // namespace game
