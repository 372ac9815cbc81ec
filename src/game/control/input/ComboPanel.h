#pragma once

#include "game/Prelude.h"

namespace game {

// Counts the party's hits. Long combos raise the SP of attacks.
class ComboPanel : public Component {
public:
    static inline Ref<ComboPanel> instance;
    static inline float CurrBuffSPRate = 0;  // bonus that the whole party shares

    int combo = 0;
    void AddCombo();
    void StopCombo();

    void OnCreate() override;
};

}  // namespace game
