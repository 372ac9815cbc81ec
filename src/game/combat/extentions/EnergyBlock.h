#pragma once

#include <memory>

#include "game/combat/extentions/DamageExtention.h"

namespace game {

// A shield worth a share of the unit's MaxHP. It breaks, and comes back after a while.
class EnergyBlock : public DamageExtention {
public:
    float hpPercent = 0;              // share of MaxHP for each stack
    float levelRelatedHPPercent = 0;  // more for each level of the unit
    float regenTime = 10;             // seconds; 0: a broken one stays off
    Ref<Particles> shieldParticle;
    bool clearWhenStop = false;
    float health = 0;
    float regenTimer = 0;  // seconds left
    Event<> OnSetUp;
    Event<> OnBreak;

    // --- A buff that is held while it stands ---
    std::shared_ptr<BuffScriptableObject> buffScriptObject;
    bool AmountChangeWithShieldHealth = false;
    float minBuffAmount = 0;  // of an empty shield
    float maxBuffAmount = 0;  // of a full one
    float maxHealth = 0;      // when it was last built
    float currHealthPercentage = 1;
    std::shared_ptr<Buff> buff;

    void SetUpNewBuff();
    void SetUpShield();
    void SetUpVisual() {}
    void AddBuff();
    void RemoveShieldBuff();

    void Init() override;
    void CopyDataTo(DamageExtention& copy) const override;
    float DamageCalulate(const Ref<Character>& unit, float damage, DamageKind damageType, bool isBlocked) override;
    int GetPriority() const override { return 10; }
    float ShieldHealth() const override { return std::max(health, 0.f); }
    void OnUpdate() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    void Break();

    BuffHandOut handOut;
};

// Drains away instead of coming back.
class DegenerateShield : public EnergyBlock {
public:
    void OnUpdate() override;
};

}  // namespace game
