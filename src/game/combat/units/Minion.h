#pragma once

#include "game/combat/units/Hero.h"
#include "game/data/tables/MinionScriptData.h"

namespace game {

// A companion of the party: comes back some time after its death, and brings passives that grow with its level.
class Minion : public Hero {
public:
    static constexpr float BOSS_DAMAGE_REDUCTION_RATE = 0.8f;  // most of a boss's damage that it is spared

    std::vector<MinionPassive> minionPassives;     // with buffs of its own
    std::vector<std::string> AddedGroupBuffNames;  // by its shields; they go when it leaves

    void InitPassive(int level);

    Side OwnSide() const override { return Side::Minion; }
    void InitHpBar() override;
    float DamageCalculate(float damage, Side side, DamageKind type, float floatingRate, bool isCrit, bool defSuccess,
                          bool linkDamage) override;
    void CheckStateAfterDamaged(float damage, bool blocked) override;
    void Death(bool isFall) override;

protected:
    float CameraShakeRate() const override { return 0; }
    bool HidesFullHpBar() const override { return SPMax == 0; }

private:
    void ApplyPassiveLevel(MinionPassive& passive, int level);
    void RaiseSpecialAttack(float gain);
    void RaiseActiveBuff(const MinionPassive& passive, int level);
    void RaiseTotem(const MinionPassive& passive, int level);
    void RaiseReductionShield(float share);
};

// A follower to look at: takes no damage and no buffs.
class DecorationMinion : public Minion {
public:
    void Init() override;
    void CharacterUpdate() override {}
    void SetUpBuff(const BuffRef&, const Ref<CharactorAction>&, float, bool, bool) override {}
};

}  // namespace game
