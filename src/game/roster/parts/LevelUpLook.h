#pragma once

#include "game/Prelude.h"

namespace game {

// What the hero's and the minions' level-ups look like.
struct LevelUpLook {
    static void ShowPrice(const Ref<Text>& text, std::int64_t coins);  // red when the player can't pay it
    static void ShowNoPrice(const Ref<Text>& text);                    // at the highest level
    static void Tint(const Ref<Button>& button, bool isPossible);
    static void Punch(const Ref<Text>& levelLine);
};

}  // namespace game
