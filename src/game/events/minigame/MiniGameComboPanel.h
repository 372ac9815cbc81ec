#pragma once

#include "game/control/input/ComboCounter.h"

namespace game {

// Counts the mini-game's kills until a mistake. Long combos raise their points.
class MiniGameComboPanel : public ComboCounter {
public:
    float currBuffScoreRate = 1;

    void ClearCombo() override;
    void ComboIncreaseSPRate(float rate) { currBuffScoreRate = rate + 1; }

private:
    StageCounts Stages() const override { return {11, 25, 50, 100}; }
    void AddComboBuff(std::size_t stage) override;
    std::string BonusText() const override;
};

}  // namespace game
