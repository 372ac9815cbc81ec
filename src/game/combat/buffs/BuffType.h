#pragma once

#include <string_view>

namespace game {

// What a number on a stat sheet means. Stored by number, so the numbers are fixed.
enum class BuffType {
    None = 0,
    Attack = 1,
    Defense = 2,  // incoming damage is divided by 1 + this; for heroes and minions, by 1 + twice this
    Armour = 3,   // taken off incoming damage before the defence
    MaxHP = 4,
    Repel = 5,        // strength of the knock-back that the unit's attacks give
    RepelResist = 6,  // factor on knock-back received; 0: never knocked back
    ActionSpeed = 7,
    MovingSpeed = 8,  // metres a second
    PeriodHeal = 9,   // share of MaxHP (or of the caster's attack) for each period; below 0 it hurts
    PassiveSkill = 10,
    RepelReduce = 11,  // taken off the strength of each knock-back
    SPRate = 12,
    KeepGainingSP = 13,  // share of the most SP for each period
    SkillPower = 14,
    Immune = 15,  // seconds
    PotionEffect = 16,
    HealByKilling = 17,  // share of MaxHP
    ComboSPBuff = 18,
    PeriodApplyBuffCooldownDuration = 19,  // seconds
    NonAttackApplyBuffDuration = 20,       // seconds
    KeepAttackApplyBuffDuration = 21,      // seconds
    Crit = 22,                             // chance, 0 to 1
    CritDamage = 23,
    MeleeAttackReceiveRate = 24,
    RangeAttackReceiveRate = 25,
    MovingSpeedMultiplyAttack = 26,
    AttackRestore = 27,
    RepelType = 28,  // above 0: knock-back grows with the HP lost
    AgentSpeed = 29,
    RecoverOnBeingHit = 30,
};
constexpr int BUFF_TYPE_COUNT = 31;

// What an amount of a type is to whoever holds it.
enum class BuffKind {
    Nothing,
    Stat,     // on a stat sheet, and in the final value
    Restore,  // HP for each hit dealt
    Passive,
    Effect,  // acts from time to time
    Push,    // how the unit is knocked back: the latest one counts
};

constexpr BuffKind KindOf(BuffType type) {
    switch (type) {
        case BuffType::None:
        case BuffType::RecoverOnBeingHit: return BuffKind::Nothing;
        case BuffType::AttackRestore: return BuffKind::Restore;
        case BuffType::PassiveSkill: return BuffKind::Passive;
        case BuffType::PeriodHeal:
        case BuffType::KeepGainingSP:
        case BuffType::Immune:
        case BuffType::PeriodApplyBuffCooldownDuration:
        case BuffType::NonAttackApplyBuffDuration:
        case BuffType::KeepAttackApplyBuffDuration: return BuffKind::Effect;
        case BuffType::RepelType: return BuffKind::Push;
        default: return BuffKind::Stat;
    }
}

// The kind of a buff: the layer of stats that it feeds, or the stat that its amounts grow with.
enum class BuffMultiplier {
    None = 0,
    SecondaryBuffCalculater_DontSelect = 1,
    Independent = 2,
    MaxHealth = 3,  // this and all below: amounts are scaled by the unit's bonus of that stat
    Defense = 4,
    SpRate = 5,
    ActionSpeed = 6,
    SkillPower = 7,
    Attack = 8,
    MovingSpeed = 9,
    OverCrit = 10,
};

// The kinds of state effect that a unit can show.
enum class BuffVisualEffect {
    None = 0,  // under an enemy: the target ring
    SlowDown = 1,
    Posion = 2,
    DefenseDown = 3,
    AttackUp = 4,
    OnFlame = 5,
    ImmuneBuff = 6,
    Charge = 7,
    AttackStack = 8,
    DefDownArea = 9,
};
constexpr int BUFF_VISUAL_EFFECT_COUNT = 10;

}  // namespace game
