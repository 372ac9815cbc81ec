#pragma once

#include "game/control/input/ComboCounter.h"

namespace game {

// Counts the hits of the leading hero and his puppet until he is hurt. Long combos raise the SP of attacks.
class ComboPanel : public ComboCounter {
public:
    static inline Ref<ComboPanel> instance;
    static inline float CurrBuffSPRate = 0;  // bonus that the whole party shares

    void ClearCombo() override;
    void ComboIncreaseSPRate(float rate) { CurrBuffSPRate = rate; }

    void OnCreate() override;

private:
    StageCounts Stages() const override { return {11, 100, 200, 500}; }
    void AddComboBuff(std::size_t stage) override;
    std::string BonusText() const override;
};

}  // namespace game
