#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/Prelude.h"
#include "game/events/records/LimitEventBase.h"

namespace game {

struct BundleContent;

// What one day of a login event gives.
struct RewardSet {
    std::vector<std::shared_ptr<BundleContent>> rewards;

    void Describe(Fields& f);
};

// Rewards for coming back, day after day.
class LoginEvent : public LimitEventBase {
public:
    static constexpr const char* NewbieLoginEventKey = "NewbieLoginEvent";

    std::vector<RewardSet> DailyRewards;

    void SetUpNewbieLoginEvent();
    void ShowRewardPopUp(bool isAuto);
    // Runs after the event's own pop-up.
    void AddRewardPopUpEvent(std::function<void()> actionEvent) { popUpActions.push_back(std::move(actionEvent)); }

    void Describe(Fields& f) override;

    std::vector<std::function<void()>> popUpActions;
};

}  // namespace game
