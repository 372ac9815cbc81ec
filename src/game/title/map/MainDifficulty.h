#pragma once

#include "game/data/save/PlayerSaveData.h"
#include "game/progression/missions/Mission.h"
#include "game/run/levels/GameMode.h"

namespace game {

// One of the four difficulties that the acts are played on.
struct MainDifficulty {
    enum Index { NORMAL, NIGHTMARE, HELL, WORLD_END };  // as MapLevelSetting::displayingModeIndex

    GameMode mode;
    int PlayerSaveData::* reachedLevel;
    Mission::MissionType mission;  // that a clear counts for
    int staminaFactor;

    static const MainDifficulty* Displayed();        // none when the stored choice is out of range
    static const MainDifficulty* Of(GameMode mode);  // none for the modes without acts

    int Number() const;    // an Index
    int& Reached() const;  // the level number in the player's save
};

// The acts of a difficulty end before the first one that doesn't have it.
int LastOpenAct(int difficulty);

// The level number that clears an act.
int ActEnd(int act);

}  // namespace game
