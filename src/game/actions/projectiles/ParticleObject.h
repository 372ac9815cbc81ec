#pragma once

#include "game/Prelude.h"

namespace game {

// On an effect from the pool: sends it back when it is over.
class ParticleObject : public Component {
public:
    float time = 0;  // seconds; 0: as long as its particles last

    void StopTimer();  // somebody else takes it back

    void OnEnable() override;
    void Describe(Fields& f) override;

private:
    Routine ReturnLater();
    Routine timer;
};

}  // namespace game
