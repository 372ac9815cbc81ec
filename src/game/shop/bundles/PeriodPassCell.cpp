#include "game/shop/bundles/PeriodPassCell.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/shell/screens/Open.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/purchases/PeriodPass.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(PeriodPassCell);
REGISTER(PeriodPassReminderView);

void PeriodPassCell::Init(const std::string&) {
    if (!InitAfterLoading()) Log::Error("Period Pass not found: " + NameOf(productKey));
}

bool PeriodPassCell::InitAfterLoading() {
    pass = IAPManager::instance->passes->Get(productKey);
    isDisplaying = pass != nullptr;
    if (!pass) return false;
    SetRemainDay();
    ShopItemCell::Init();
    return true;
}

void PeriodPassCell::SetRemainDay() {
    constexpr int REMINDER_DAYS = 3;
    const bool isRunning = pass && pass->isActivated;
    BoughtDisplayObject->SetActive(isRunning);
    if (!isRunning) return;
    const int days = (pass->EndDate.Date() - FirebaseUtility::GetDateTime().Date()).Days() - 1;
    RemainDayText->SetTerm("RemainDay", {ToText(days)});
    if (days <= REMINDER_DAYS) Remind();
}

// Buying the pass again takes the mark away.
void PeriodPassCell::Remind() {
    const std::string mark = NameOf(productKey) + "_Reminder";
    if (NewPlayerPrefs::HasKey(mark)) return;
    NewPlayerPrefs::SetBool(mark, true);
    NewPlayerPrefs::Flush();
    const Ref<TitleViewMenuManager> title = TitleViewMenuManager::instance;
    title->AddPopUpEvent([title, key = NameOf(productKey) + "EndSoonPopUp"] {
        const auto fill = [](PeriodPassReminderView& view) { view.Init(); };
        OpenPopUp<PeriodPassReminderView>(key, title, fill, [title] { title->ClosePopUpEvent(); });
    });
}

void PeriodPassCell::Describe(Fields& f) {
    ShopItemCell::Describe(f);
    FIELDS(RemainDayText, BoughtDisplayObject);
}

void PeriodPassReminderView::Renew() {
    ClosePopUp();
    ShopViewController::instance->ShopSC(ShopViewController::PASSES);
}

void PeriodPassReminderView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    CALLS(Renew);
}

}  // namespace game
