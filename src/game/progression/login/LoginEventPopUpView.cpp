#include "game/progression/login/LoginEventPopUpView.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/login/LoginEvent.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/parts/LastDay.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/icons/ProductIcon.h"

namespace game {

REGISTER(LoginEventPopUpView);
REGISTER(LoginEventCell);

void LoginEventPopUpView::Init(const std::shared_ptr<LoginEvent>& event, bool isAuto) {
    const int record = Save().de_dailyEventRecord.Get(event->EventKey), days = static_cast<int>(event->DailyRewards.size());
    for (int day = 0; day < days; ++day)
        Instantiate(cellTemplate, CellContainer->content->object)
            ->Init(day, event->DailyRewards[day], record >= day, isAuto && day == record);
    SetUpScrollPosition(record, days);
    DateText->SetTerm("EventDatePeriod", {event->StartDate.Format(Translations::Get("ShortDateForm")), LastDayBefore(event->EndDate)});

    isTitlePopUpEvent = true;
    Init();
    NewPlayerPrefs::Flush();
    StartRoutine(ShowRewardsLater(event));
}

// The latest day is the second of the three or more that are seen.
void LoginEventPopUpView::SetUpScrollPosition(int record, int days) {
    constexpr int ROWS_SEEN = 3;
    const int rows = std::min(record - 1, days - ROWS_SEEN);
    if (rows <= 0) return;
    GetComponent<Rect>()->LayOut();
    const Ref<Rect> list = CellContainer->content;
    const float scrolled = list->object->Child(0)->LocalPosition().y - list->object->Child(rows)->LocalPosition().y;
    const float range = list->Size().y - CellContainer->GetComponent<Rect>()->Size().y;
    if (range > 0) CellContainer->SetNormalizedPosition({0, std::max(1 - scrolled / range, 0.f)});
}

// The player sees the day being ticked off, and can't close the calendar before what is new among its rewards has come.
Routine LoginEventPopUpView::ShowRewardsLater(std::shared_ptr<LoginEvent> event) {
    const std::shared_ptr<UIHold> hold = ReferenceAssets::instance->HoldUI(this);
    co_await Seconds(1.3);
    event->RunPopUpActions();
    hold->Release();
}

void LoginEventPopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(DateText, CellContainer, cellTemplate);
}

void LoginEventCell::Init(int dayCount, const RewardSet& rewards, bool isFinished, bool playFinishAnim) {
    DayCountText->text = ToText(dayCount + 1);
    FinishedBlock->SetActive(isFinished);
    if (playFinishAnim) {
        JustFinishAnim->Play("LoginDayDone");
        AudioManager::Play("GetReward");
    }
    for (const std::shared_ptr<BundleContent>& reward : rewards.rewards) Instantiate(iconTemplate, ItemContainer)->Init(*reward);
}

void LoginEventCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(DayCountText, ItemContainer, iconTemplate, FinishedBlock, JustFinishAnim);
}

}  // namespace game
