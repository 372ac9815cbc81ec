#pragma once

#include <memory>

#include "game/combat/extentions/DamageExtention.h"

namespace game {

// Spends SP to weaken a heavy hit, then needs a while.
class SpBlock : public DamageExtention {
public:
    float ratio = 0;          // share of the most SP that it spends, and of the hit that is left
    float regenTime = 10;     // seconds
    float minHPRatio = 0.1f;  // least hit, as a share of MaxHP
    Ref<Particles> shieldParticle;
    std::shared_ptr<BuffScriptableObject> buffScriptObject;
    double regenTimer = 0;  // game time of the last use
    bool Shielded = false;  // armed

    void AddBuff();
    void SetUpShield() { Shielded = true; }
    void SetUpVisual() {}

    void Init() override;
    float DamageCalulate(const Ref<Character>& unit, float damage, DamageKind damageType, bool isBlocked) override;
    void OnUpdate() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    BuffHandOut handOut;
};

}  // namespace game
