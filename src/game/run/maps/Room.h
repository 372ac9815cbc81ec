#pragma once

#include "game/Prelude.h"

namespace game {

// A part of a map that wakes when the hero walks in.
class Room : public Component {
public:
    bool isTriggered = false;

    virtual void Init();
    virtual void TriggerRoom();
    virtual void CheckRoomClear();
    virtual void RoomClear();
};

// Holds the party until its enemies are dead.
class EnemySpawnRoom : public Room {
public:
    bool IsLastWave() const { return currWave + 1 >= waveCount; }
    bool IsAllClear() const { return allClear; }
    bool IsTreasureEnemyTrigger() const { return isTreasureEnemyTrigger; }

    int currWave = 0;
    int waveCount = 1;
    bool isTreasureEnemyTrigger = false;
    bool allClear = false;
};

}  // namespace game
