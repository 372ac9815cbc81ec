#include "game/control/input/ComboPanel.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"

namespace game {

REGISTER(ComboPanel);

void ComboPanel::OnCreate() {
    instance = this;
    ClearCombo();
}

void ComboPanel::AddComboBuff(std::size_t stage) {
    constexpr std::array BONUSES{0.2f, 0.5f, 1.f, 2.f};
    CurrBuffSPRate = BONUSES.at(stage);
}

std::string ComboPanel::BonusText() const { return Format(Translations::Get("Fight_Mana"), ToText(CurrBuffSPRate + 1, "0.0")); }

void ComboPanel::ClearCombo() {
    combo = 0;
    CurrBuffSPRate = 0;
}

}  // namespace game
