#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"
#include "game/data/rewards/RewardNews.h"
#include "game/events/records/LimitEventBase.h"

namespace game {

struct BundleContent;

// What one day of a login event gives.
struct RewardSet {
    std::vector<std::shared_ptr<BundleContent>> rewards;

    void Describe(Fields& f);
};

// Rewards for coming back: one set on each day that the game is played while the event runs.
class LoginEvent : public LimitEventBase, public RewardNews, public std::enable_shared_from_this<LoginEvent> {
public:
    static constexpr const char* NewbieLoginEventKey = "NewbieLoginEvent";

    std::vector<RewardSet> DailyRewards;

    void SetUpNewbieLoginEvent();       // a new player's week, from today
    static void TakeNewbieWeekAlong();  // to another account: it goes on after the days that the save has had
    bool IsRunning() const;
    bool IsDayDue() const;                            // it runs, and today is not counted yet
    bool IsDone(const DateTime& now) const override;  // not while it owes gifts
    void GiveOwedDays();
    void DayCountUpdate();  // grants the next day, at every call
    void RewardContentApply(int day);
    void ShowRewardPopUp(bool isAuto);  // among the title's pop-ups; by itself only once a day

    void Describe(Fields& f) override;

private:
    std::string ShownKey() const { return EventKey + "_LoginEventPopUpLastDate"; }  // a preference
    void LoadPopUp(bool isAuto);
};

}  // namespace game
