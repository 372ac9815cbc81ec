#pragma once

#include <array>
#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "game/combat/buffs/PropertyContainer.h"

namespace game {

class AdditionalPassiveSkill;
class Character;
struct MinionPassive;

// The older layout of a buff, in which every stat had a field of its own.
struct BuffPerStatFields {
    float armourBuff = 0, attackBuff = 0, critBuff = 0, critDamageBuff = 0, defenseBuff = 0, hpBuff = 0;
    bool isChangeRepelType = false, isEliteRepel = false;
    float repelBuff = 0, repelResistBuff = 0, repelReduceBuff = 0;
    float actionSpeedBuff = 0, movingSpeedBuff = 0, agentSpeedBuff = 0;
    float meleeAttackReceiveRateBuff = 0, rangeAttackReceiveRateBuff = 0;
    float gainSPRateBuff = 0, keepGainingSPPercentageBuff = 0, skillPowerBuff = 0, immuneDuration = 0;
    float potionEffectBuff = 0, killingHealPercentage = 0, attackRestorePercentage = 0, comboSPBuff = 0;
    float periodApplyBuffCoolDown = 0, nonAttackApplyBuffWaitTime = 0, keepAttackApplyBuffDuration = 0;
    float movingSpeedAttackMultiplier = 0;
    float healHPPercentageBuff = 0;

    void DescribePerStat(Fields& f);
};

// A named stat sheet with its rules: how a unit shows, stacks and times it, and what it does besides.
// One record is shared by all units that hold it; none of them changes its amounts.
class Buff : public PropertyContainer, public BuffPerStatFields {
public:
    enum class StackDropType { Constant = 0, Addictive = 1, Multiplicative = 2 };

    std::string buffName;
    std::string buffIcon;  // content key of a picture

    // --- Look ---
    bool useBuffNameFindParticle = false;   // plays the unit's own particles that bear the buff's name
    bool particleOnlyWhenStacking = false;  // shown only below the most stacks
    bool particleStopWithoutRemove = false;
    std::vector<std::string> buffParticuleName;
    BuffVisualEffect visualEffect = BuffVisualEffect::None;
    std::string visualEffectAdditionalKey;                      // empty: the kind's own effect
    BuffVisualEffect subVisualEffect = BuffVisualEffect::None;  // for bosses
    std::string subVisualEffectAdditionalKey;
    std::shared_ptr<Material> MaterialFX;  // laid over the model; loaded by Init
    std::string MaterialFXKey;

    // --- Stacking ---
    bool neverStack = false;       // removes others of its name, and lets none come while it is held
    bool forceStack = false;       // applied again it adds a stack
    int maxStackCount = 0;         // 0: no limit
    int stackRemoveOnceCount = 0;  // above 0: a removal takes this many stacks
    float maxBuffAmount = 0;       // limit of the first amount times the stacks; 0: none
    std::string maxStackFXKey;
    StackDropType stackDropType = StackDropType::Constant;
    bool stackTimerSeparated = false;       // each stack is a copy with its own end
    bool stackWithDistance = false;         // stacks come from walking
    float stackWithDistanceDecayDelay = 0;  // seconds after an attack
    float stackWithDistanceDecayTime = 0;   // seconds for each stack lost; 0: all at once

    bool equipmentBuff = false;
    bool rotateImmediatedly = false;
    std::vector<std::string> removeBuffNames;  // removed and refused while this one is held

    // --- Periodic effects ---
    float healHPPeriod = 0;            // seconds
    bool isHealByHPPercentage = true;  // false: a share of the caster's attack
    bool isHealHideText = false;
    bool ignoreImmune = false;
    float healHPActualValue = 0;    // for each period, as of the last ReInitWhenApply
    float keepGainingSPPeriod = 0;  // seconds
    float immuneCoolDown = 0;       // seconds from one start to the next

    std::shared_ptr<AdditionalPassiveSkill> passiveSkill;
    std::vector<BuffType> typesInitWhenApply;  // amounts fixed when it is applied
    BuffMultiplier buffMultiplier = BuffMultiplier::None;
    float minDefense = -std::numeric_limits<float>::infinity();
    float maxDefense = std::numeric_limits<float>::infinity();
    std::vector<BuffType> types;
    Ref<Character> fromCharacter;  // whose action applied it last

    using PropertyContainer::PropertyContainer;

    // Indexes the amounts, prepares the passive's buff, and loads the material.
    void Init() override;
    void ConvertToNewDataStructure() override;
    // Scales the amounts of a minion's passive for its level.
    void Init(const MinionPassive& data, int level);
    // Fixes the amounts that depend on who applies it.
    void ReInitWhenApply(const Ref<Character>& from);
    void ReInitWhenApply(float attack);

    // Independent of the source, with its own passive, without icon and material.
    static std::shared_ptr<Buff> DeepCopyBuff(const Buff& source);

    float PeriodOf(BuffType type);  // seconds from one act of an effect to the next
    bool ShouldApplyBuffMultiplier() const { return buffMultiplier > BuffMultiplier::Independent; }
    bool FeedsMultipliers() const {
        return buffMultiplier != BuffMultiplier::SecondaryBuffCalculater_DontSelect && buffMultiplier != BuffMultiplier::Independent;
    }
    static float GetMultiplierConvention(BuffMultiplier kind);
    float GetMultiplierConvention() const { return GetMultiplierConvention(buffMultiplier); }
    static BuffType MultiplierToBuffType(BuffMultiplier kind);  // the stat that a kind draws on
    static BuffMultiplier BuffTypeToMultiplier(BuffType type);

    // "ApplyDebuff_OWNER_STAT_AMOUNT", when it has no name but an amount.
    void NameAfter(const std::string& owner);

    float GetMinionAbilityValue(const MinionPassive& data);  // the amount shown for a minion's passive
    int GetStackingDropCount(int triggeredCount) const;      // after so many drops already

    static constexpr std::array<float, 11> MultiplierConvention = {1, 1, 1, 0.6f, 0.6f, 0.12f, 1, 0.1f, 0.2f, 0.6f, 1};

    void Describe(Fields& f) override;

private:
    void ScalePassive(const MinionPassive& data, int level);
};

}  // namespace game
