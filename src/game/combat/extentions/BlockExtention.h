#pragma once

#include "game/combat/units/IDamagable.h"

namespace game {

class SkillSystem;

// Takes part in a unit's guard.
class BlockExtention : public Component {
public:
    Ref<Character> character;  // none: the one it sits on

    virtual void Init() {}
    // May this hit be blocked?
    virtual bool SuccessChance(float damage, DamageKind damageType, Side actionBelongs);
    // The damage that a blocked or evaded hit passes on.
    virtual float DamageCalulate(const Ref<Character>& unit, float damage, DamageKind damageType);

    void OnStart() override;
    void Describe(Fields& f) override;
};

// Guards nearly all around.
class ArroundBlock : public BlockExtention {
public:
    int newAngle = 15;  // degrees, see Character::shieldAngle

    void Init() override;
    void Describe(Fields& f) override;
};

// A blocked hit, and an execution, doesn't kill.
class FaithBlock : public BlockExtention {
public:
    bool OnlyOnce = true;  // leaves half a point; false: half of the HP

    float DamageCalulate(const Ref<Character>& unit, float damage, DamageKind damageType) override;
    void Describe(Fields& f) override;
};

// Blocks friendly fire alone.
class FriendlyBlock : public BlockExtention {
public:
    bool SuccessChance(float damage, DamageKind damageType, Side actionBelongs) override;
};

class MeleeBlock : public BlockExtention {
public:
    float chance = 0.5f;  // that a melee hit is not blocked; others never are

    bool SuccessChance(float damage, DamageKind damageType, Side actionBelongs) override;
    void Describe(Fields& f) override;
};

class RangeBlock : public BlockExtention {
public:
    float chance = 0.5f;  // the same for ranged hits

    bool SuccessChance(float damage, DamageKind damageType, Side actionBelongs) override;
    void Describe(Fields& f) override;
};

// Opens a short window in which a block is perfect.
class PrefectBlock : public BlockExtention {
public:
    int castEffects = 16;                  // number of the action that goes with it
    static constexpr float WINDOW = 0.5f;  // seconds

    void SetPrefectBlock();
    void Describe(Fields& f) override;

private:
    Routine PrefectBlockSetter();
    Routine window;
};

// A block gives SP.
class SpRecoverBlock : public BlockExtention {
public:
    Ref<SkillSystem> skillSystem;
    float addNumber = 0;
    Ref<Particles> particle;

    float DamageCalulate(const Ref<Character>& unit, float damage, DamageKind damageType) override;
    void Describe(Fields& f) override;
};

// Keeps a unit from evading.
class UndodgableExtention : public BlockExtention {
public:
    bool SuccessChance(float damage, DamageKind damageType, Side actionBelongs) override;
};

}  // namespace game
