#include "game/progression/login/LoginEvent.h"

#include "engine/content/Content.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/login/LoginEventPopUpView.h"
#include "game/shell/screens/Open.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

// --- The record ---

void RewardSet::Describe(Fields& f) {
    FIELDS(rewards);
    const auto isLost = [](const std::shared_ptr<BundleContent>& reward) { return !reward || !reward->CanBeGiven(); };
    if (f.Reading() && std::erase_if(rewards, isLost)) Log::Error("A login event names a reward that can't be given");
}

void LoginEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    FIELDS(DailyRewards);
}

void LoginEvent::SetUpNewbieLoginEvent() {
    Content::ReadTable("newbie_login_event", *this);
    EventKey = NewbieLoginEventKey;
    StartDate = FirebaseUtility::GetDateTime().Date();
    EndDate = StartDate.AddDays(static_cast<double>(DailyRewards.size()));
}

void LoginEvent::TakeNewbieWeekAlong() {
    const std::string key = NewbieLoginEventKey;
    if (!Save().de_dailyEventRecord.contains(key)) return;
    LoginEvent week;
    week.SetUpNewbieLoginEvent();
    const int daysBefore = Save().de_lastGrantDays.Get(key) - Save().de_dailyEventRecord.Get(key);
    week.StartDate = DateTime(1970, 1, 1).AddDays(daysBefore);
    week.EndDate = week.StartDate.AddDays(static_cast<double>(week.DailyRewards.size()));
    if (week.IsRunning()) FirebaseUtility::UploadPersonalEvent(week);
}

// --- Days ---

static int DaysSince1970() { return (FirebaseUtility::GetDateTime() - DateTime(1970, 1, 1)).Days(); }

bool LoginEvent::IsRunning() const {
    const DateTime now = FirebaseUtility::GetDateTime();
    return StartDate <= now && now < EndDate;
}

bool LoginEvent::IsDayDue() const {
    const int last = Save().de_lastGrantDays.Get(EventKey), today = DaysSince1970();
    const bool wasClockWrong = last > today + 1;  // then: it would stop the calendar until that day
    return IsRunning() && (last < today || wasClockWrong);
}

bool LoginEvent::IsDone(const DateTime& now) const { return LimitEventBase::IsDone(now) && !Save().de_owedSince.contains(EventKey); }

void LoginEvent::GiveOwedDays() {
    const int first = Save().de_owedSince.Get(EventKey), days = static_cast<int>(DailyRewards.size());
    Save().de_owedSince.erase(EventKey);
    SaveEntryChanged(Save().de_owedSince, EventKey);
    SaveEntryChanged(Save().de_dailyEventRecord, EventKey);  // the online copy doesn't count these days yet
    SaveEntryChanged(Save().de_lastGrantDays, EventKey);
    const int latest = Save().de_dailyEventRecord.Get(EventKey);
    for (int day = std::max(first, 0); day < std::min(days, latest + 1); ++day) RewardContentApply(day);
    const bool showsByItself = IsRunning() && latest + (IsDayDue() ? 1 : 0) < days;
    if (showsByItself) NewPlayerPrefs::DeleteKey(ShownKey());  // once more where the player has seen today's
    else ShowRewardPopUp(/*isAuto=*/false);
}

void LoginEvent::DayCountUpdate() {
    if (!IsRunning()) return;
    if (IsDayDue()) NewPlayerPrefs::DeleteKey(ShownKey());  // the device may have shown it to another account
    PlayerSaveData& save = Save();
    const int day = std::max(save.de_dailyEventRecord.Get(EventKey, -1) + 1, 0);
    save.de_dailyEventRecord[EventKey] = day;
    save.de_lastGrantDays[EventKey] = DaysSince1970();
    SaveEntryChanged(save.de_dailyEventRecord, EventKey);
    SaveEntryChanged(save.de_lastGrantDays, EventKey);
    if (day >= std::ssize(DailyRewards)) return;
    RewardContentApply(day);
    ShowRewardPopUp(/*isAuto=*/true);
}

// Each is given as a copy: a reward keeps its event, which would keep the reward.
void LoginEvent::RewardContentApply(int day) {
    for (const std::shared_ptr<BundleContent>& reward : DailyRewards.at(day).rewards)
        World::Try(EventKey, [&] { BundleContent(*reward).Apply(shared_from_this()); });
}

// --- The pop-up ---

void LoginEvent::ShowRewardPopUp(bool isAuto) {
    if (!Save().de_dailyEventRecord.contains(EventKey)) return DayCountUpdate();
    if (isAuto) {
        if (Save().de_dailyEventRecord.at(EventKey) >= std::ssize(DailyRewards)) return;  // nothing was given
        const std::string today = FirebaseUtility::GetDateTime().Format("yyyy-MM-dd");
        if (NewPlayerPrefs::GetString(ShownKey()) == today) return;
        NewPlayerPrefs::SetString(ShownKey(), today);
    }
    if (TitleViewMenuManager::instance)
        TitleViewMenuManager::instance->AddPopUpEvent([self = shared_from_this(), isAuto] { self->LoadPopUp(isAuto); });
}

void LoginEvent::LoadPopUp(bool isAuto) {
    const auto self = shared_from_this();
    const auto fill = [self, isAuto](LoginEventPopUpView& view) { view.Init(self, isAuto); };
    const auto goOnWithout = [self] {
        self->RunPopUpActions();
        TitleViewMenuManager::instance->ClosePopUpEvent();
    };
    const std::string own = "LoginEvent_PopUpView_" + EventKey;
    const std::string key = Content::Exists(own) ? own : "LoginEvent_PopUpView_LoginEvent";
    if (!OpenPopUp<LoginEventPopUpView>(key, TitleViewMenuManager::instance, fill, goOnWithout)) goOnWithout();
}

}  // namespace game
