#pragma once

#include <functional>
#include <vector>

namespace game {

// Keeps back the pop-ups that show what is new among rewards, until these themselves have been shown.
class RewardNews {
public:
    std::vector<std::function<void()>> popUpActions;

    void AddRewardPopUpEvent(std::function<void()> actionEvent) { popUpActions.push_back(std::move(actionEvent)); }
    void RunPopUpActions();  // one after another, and only once
};

}  // namespace game
