#pragma once

#include "game/actions/projectiles/Projectile.h"

namespace game {

// A peg in the ground with a rope to its owner, who may dash back to it. It stays until it is hidden.
class LauraMark : public Projectile {
public:
    Ref<Particles> InitFX;
    Ref<Particles> HideFX;
    float waitForAnimationEnd = 3;  // seconds from HideMark to the pool
    Ref<Line> RopeRenderer;         // in its object's space

    void Reposition(const glm::vec3& pos);
    void HideMark();

    void Init(const Ref<CharactorAction>& action) override;
    void OnUpdate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
