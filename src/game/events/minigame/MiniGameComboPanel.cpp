#include "game/events/minigame/MiniGameComboPanel.h"

#include "engine/text/Numbers.h"

namespace game {

REGISTER(MiniGameComboPanel);

void MiniGameComboPanel::AddComboBuff(std::size_t stage) {
    constexpr std::array BONUSES{0.1f, 0.15f, 0.3f, 0.5f};
    ComboIncreaseSPRate(BONUSES.at(stage));
}

std::string MiniGameComboPanel::BonusText() const { return "Score x" + ToText(currBuffScoreRate, "F1"); }

void MiniGameComboPanel::ClearCombo() {
    combo = 0;
    currBuffScoreRate = 1;
}

}  // namespace game
