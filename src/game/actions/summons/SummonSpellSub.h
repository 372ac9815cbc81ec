#pragma once

#include <string>

#include "game/actions/summons/SummonSpell.h"

namespace game {

// Something that a projectile does, with a share of its action's value. The projectile's events call it.
class ProjectileAction : public Component {
public:
    Ref<Projectile> projectile;  // none: the one that it sits on
    float actionRadio = 1;       // that share
    int actionRange = 0;         // metres
    float actionValue = 0;

    virtual void Init() { UpdateActionValue(); }
    virtual void UpdateActionValue();
    virtual void Cast() { UpdateActionValue(); }

    void OnCreate() override;
    void Describe(Fields& f) override;
};

// Summons around the projectile: plain objects, totems or further projectiles, but no units.
class SummonSpellSub : public ProjectileAction {
public:
    enum class SummonPosition { Target, Forward, Nearby, FarAround, FollowSelf, RedMageBullet, NearbyThis };

    Ref<Object> summonTargetPrefab;
    std::string summonTargetKey;  // with FollowSelf: summoned instead of the template
    int summonCount = 1;
    float summonChance = 1;
    bool eachCountRollChance = false;  // the first miss ends the cast
    SummonPosition summonPositionType = SummonPosition::Target;
    float errorRadius = 3;  // metres
    bool ignoreNavMeshChecking = false;
    bool summonOnlyOnNavMesh = false;  // a place without ground ends the cast, instead of another being tried
    bool ForceYToZero = false;
    bool followRotation = false;
    Ref<SummonController> summonController;

    void Cast() override;
    void Describe(Fields& f) override;

private:
    glm::vec3 DrawPosition() const;
    bool SummonOne(const glm::vec3& place);  // false: no more in this cast
};

}  // namespace game
