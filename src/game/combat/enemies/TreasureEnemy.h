#pragma once

#include "game/combat/enemies/Enemy.h"

namespace game {

// A rare monster whose death opens a reward wheel at the end of the room.
class TreasureEnemy : public Enemy {
public:
    static constexpr int MAX_COUNT_PER_DAY = 3;
    static constexpr int EVENT_MAX_COUNT_PER_DAY = 1;
    static constexpr const char* DEFAULT_LUCKY_DRAW_WHEEL_KEY = "TreasureLuckyDrawWheel";
    static constexpr const char* EVENT_LUCKY_DRAW_WHEEL_KEY = "EventTreasureLuckyDrawWheel";

    float appearProbability = 0.18f;  // in a sub-level
    bool isForceRemoved = false;      // its death opens no wheel
    bool isEventSpecial = false;
    bool luckyDrawWhenCommitSuicide = true;

    TreasureEnemy() { cannotElite = true; }
    bool CheckAvailable();  // false: it may not stay, and is gone
    // At the end of the room the run opens this wheel, also after a kill.
    static void OweWheel(const std::string& key);

    void Death(bool isFall) override;
    void Describe(Fields& f) override;
};

// On the boss of the first tutorial: reports its end.
class TutorialBoss : public Component {
public:
    void OnDestroy() override;
};

}  // namespace game
