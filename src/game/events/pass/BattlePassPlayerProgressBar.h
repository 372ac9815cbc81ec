#pragma once

#include "game/events/leaderboards/RankingEventManager.h"

namespace game {

// The level of a pass, and the way to the next one.
class BattlePassPlayerProgressBar : public Component {
public:
    Ref<Image> ProgressBarImage;
    Ref<Text> CurrProgressText;
    Ref<Text> CurrStarAccLevelText;
    int currLevel = 0;  // without the event's starting level
    bool isReachMax = false;

    void Init(const RankingEvent& _event, const RankingEventManager::Record& record = nullptr);
    void Init(const BattlePassPlayerProgressBar& copyFrom);

    void Describe(Fields& f) override;
};

}  // namespace game
