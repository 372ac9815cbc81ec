#pragma once

#include <memory>

#include "game/Prelude.h"

// Small components that ride on projectiles. The projectile's events call their operations.
namespace game {

class ActionManager;
class ActionSituation;
class Projectile;

// Makes a companion cast one of its actions at a place.
class ActionCaller : public Component {
public:
    static constexpr int AMONG_MINIONS = 2;

    int findFrom = 0;  // nobody is found anywhere but AMONG_MINIONS
    int findId = 0;
    int callActionNumber = 0;
    Ref<Object> target;  // none: its own object

    void CastAction();
    Ref<ActionManager> FindActionManager() const;  // none when that unit isn't in the party

    void Describe(Fields& f) override;

private:
    Routine Answer(Ref<ActionManager> called, std::shared_ptr<ActionSituation> situation, Ref<Object> place);
};

// Casts an action of the projectile's owner where the projectile is.
class ProjectileCaster : public Component {
public:
    void Cast(int no);

    void Describe(Fields& f) override;
};

// Keeps a summoned projectile at its action or at the leader, and goes with them.
class ProjectileFollow : public Component {
public:
    bool isFollowLeader = false;
    Ref<Object> followTarget;

    void Init(const Ref<Projectile>& projectile);

    void OnUpdate() override;
    void Describe(Fields& f) override;
};

// Sends a lobbed shell steeply up, and draws it over the point that it was aimed at.
class ProjectileFollowTarget : public Component {
public:
    float speed = 1;  // fiftieths of the distance closed in each step
    glm::vec3 targetpos{0};

    void Init();

    void OnPhysicsStep() override;
    void Describe(Fields& f) override;

private:
    Ref<Projectile> projectile;  // from its launch on
};

// Marks the projectile at which some spells summon: the newest one.
class RedMageBullet : public Component {
public:
    static inline Ref<RedMageBullet> instance;

    void OnEnable() override { instance = this; }
};

// Holds its object's rotation in the world, whatever its parent does.
class TransformSetter : public Component {
public:
    glm::vec3 hardSetRotation{0};  // degrees

    void OnLateUpdate() override { object->SetEulerAngles(hardSetRotation); }
    void Describe(Fields& f) override;
};

}  // namespace game
