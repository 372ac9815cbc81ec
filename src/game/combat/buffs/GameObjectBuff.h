#pragma once

#include "game/Prelude.h"

namespace game {

// Gives its effects to the leading hero, as soon as there is one.
class ParticleAddToPlayer : public Component {
public:
    void OnStart() override;

private:
    Routine AddToPlayer();
};

// Ends its object after some time. Of two on one object the older one lives on, anew.
class GameObjectBuff : public Component {
public:
    float time = 0;        // seconds
    double startTime = 0;  // game time

    void EndBuff();

    void OnStart() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    bool CheckRepeated();
};

// Trails behind a target, faster the farther it lags.
class GroupFollower : public Component {
public:
    Ref<Object> target;
    float followingDistance = 3;  // metres

    void OnUpdate() override;
    void Describe(Fields& f) override;
};

// Clears the trail of a projectile that is used again.
class BulletTail : public Component {
public:
    Ref<Trail> trailRenderer;

    void Init();

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
