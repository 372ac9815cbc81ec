#pragma once

#include <vector>

#include "game/actions/core/CharactorAction.h"

namespace game {

// The number is sent as the DamageKind: RangeAttack is therefore one that no receive rate changes.
enum class DamageType { RangeAttack, MeleeAttack };

// Hits everybody who is in its volumes during a short while after the cast, each once. A hero's motion stands still for a moment at
// the first hit.
class MeleeAOEAttack : public SingleActionRateAction {
public:
    static constexpr float HIT_FREEZE_TIME = 0.15f;  // seconds

    std::vector<DamageRange> damageRanges;
    DamageType damageType = DamageType::MeleeAttack;
    float damageTime = 0;  // seconds of that while; 0: a tenth
    bool NoFreezeTime = false;

    bool DualDamageToIDamagable(const Ref<IDamagable>& damagable, const DamageRange& damageRange);  // true: SP is due
    void SPChargeHandle();

    void Cast(const Ref<Character>& target) override;
    void DaulDamageInRange(const DamageRange& damageRange) override;
    bool CheckIsAttack() const override { return isAttack != IsAttack::NonAttack; }
    void OnCreate() override;
    void OnDisable() override;
    void UpdateActionValue(bool needSP) override;
    void Describe(Fields& f) override;

protected:
    float charge = 1;  // factor on the value of the cast under way

private:
    Routine DamageWindow();
    void SwitchTriggerShapes(bool on);
    void Freeze();
    void EndFreeze();

    Routine window;
    double endTime = 0;      // game time at which the window closes
    double freezeTimer = 0;  // game time at which the freeze ends; 0: none
    bool isFreezeTriggered = false;
    bool SPGained = false;
};

// Hits the harder, the higher its animator has counted "Count" while winding up.
class MeleeAOEAttackWithCount : public MeleeAOEAttack {
public:
    float baseDamage = 0;  // factor on the value without any count
    float countRatio = 0;  // more for each count
    float maxCount = 10;

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

// Beside a trigger volume of an area attack: hurts who enters it. Such hits give neither SP nor combo.
class MeleeAOEColliderOnTrigger : public Component {
public:
    void Init(const Ref<MeleeAOEAttack>& aoeAction, const DamageRange& damageRange);

    void OnTriggerEnter(Collider& other) override;

private:
    Ref<MeleeAOEAttack> _aoeAction;
    DamageRange _damageRange;
};

}  // namespace game
