#pragma once

#include "game/Prelude.h"

namespace game {

// On the root of an effect from the pool: sends it back when it is over.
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

// Grows, rises and spins its object from when it is switched on.
class IncreaseSizeByTime : public Component {
public:
    float basicSize = 1;
    float scaleIncreaseRate = 0.02f;  // in each physics step; so for all
    float yIncreaseRate = 0.013f;     // metres
    glm::vec3 rotate{0};              // degrees
    Ref<Object> rotateTransform;      // what spins; may be none

    void OnEnable() override;
    void OnPhysicsStep() override;
    void Describe(Fields& f) override;

private:
    float scale = 1;
};

}  // namespace game
