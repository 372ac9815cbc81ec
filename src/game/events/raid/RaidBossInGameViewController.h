#pragma once

#include "game/Prelude.h"

namespace game {

// The raid's display in a run. It exists only while a raid boss is fought.
class RaidBossInGameViewController : public Component {
public:
    static inline Ref<RaidBossInGameViewController> instance;

    std::int64_t damage = 0;  // of this run so far

    void StartTimer();
    void UpdateBossTakenDamage(float totalDamage);
    void SetUpFromRestartData(float _damage);
    void PauseGameMenuUpdate();
    void GameEnd();

    void OnCreate() override;
};

}  // namespace game
