#pragma once

#include "game/Prelude.h"
#include "game/run/levels/GameMode.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

class Character;
class HeroGroup;

// What all parts of a run ask of the managers around them.
struct RunState {
    using State = GameManager::GameState;

    static GameMode Mode();  // of the run that is played or prepared
    static bool IsTrial();
    static bool IsRaid();
    static bool IsRaidOrTrial();  // runs that give nothing and are never resumed
    static bool IsFirstRun();     // the one that teaches the player
    static bool Is(State state);
    static void Set(State state);

    static Ref<HeroGroup> Party();
    static Ref<Character> LivingLeader();  // none once the leading hero is falling
};

}  // namespace game
