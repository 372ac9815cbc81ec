#include "game/events/minigame/MiniGameComboPanel.h"

#include "engine/text/Texts.h"
#include "engine/text/Translations.h"

namespace game {

REGISTER(MiniGameComboPanel);

void MiniGameComboPanel::AddComboBuff(std::size_t stage) {
    constexpr std::array BONUSES{0.1f, 0.15f, 0.3f, 0.5f};
    ComboIncreaseSPRate(BONUSES.at(stage));
}

std::string MiniGameComboPanel::BonusText() const { return Format(Translations::Get("MiniGame_Combo"), ToText(currBuffScoreRate, "F1")); }

void MiniGameComboPanel::ClearCombo() {
    combo = 0;
    currBuffScoreRate = 1;
}

}  // namespace game
