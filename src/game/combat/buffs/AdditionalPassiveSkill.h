#pragma once

#include <memory>
#include <string>

#include "game/Prelude.h"

namespace game {

class Buff;
class Character;
class CharactorAction;
class PotionItem;

// An extra effect that a unit's attacks and skills fire, or a standing condition of the unit.
// One record is shared by every unit and action that refers to it.
class AdditionalPassiveSkill : public Asset {
public:
    enum class Type {
        None = 0,
        SlideMove = 1,
        Adrenaline = 2,  // holds the buff while HP / MaxHP is at most `effectValue`
        Execute = 3,     // a hit kills who has less than `effectValue` of its HP left
        MoneyAttack = 4,
        ApplyDebuff = 5,
        Lightning = 6,
        UseSkill = 7,
        Stun = 8,
        inLove = 9,  // stuns, and draws the target towards the attacker
        GameObjectBuff = 10,
        TeamHeal = 11,
        Damage = 12,
        SPLargerApplyBuff = 13,  // holds the buff while SP / most SP is at least `effectValue`
        TeamHealByAtkValue = 14,
    };

    Type type = Type::None;
    float passivePercentage = 0;  // chance for each cast, 0 to 1
    float effectTime = 0;         // seconds of the buff given, and of a stun
    float effectValue = 0;
    float secondEffectValue = 0;         // lightning strikes; factor of the damage bonus
    bool referenceToHeroStatus = false;  // acts by the leading hero's HP or SP; the leader's own serves the whole group
    bool BossImmune = false;
    bool AdrenalineTeamBuff = false;           // the buff goes to the unit's group
    std::shared_ptr<Buff> appliedDebuff;       // for UseSkill, its name is that of the action to cast
    Ref<Object> gameObjectApply;               // template placed on the target
    Ref<CharactorAction> cachedTriggerAction;  // that fired this passive last, whoever's it is

    // Do attacks fire it when it stands in a unit's or a group's list?
    bool IsTriggerByAttack() const;

    virtual void Trigger(const Ref<Character>& from, const Ref<Character>& target, const Ref<CharactorAction>& action);
    virtual void Trigger(float attack, const Ref<Character>& target);  // by a trap
    virtual void EndTrigger();                                         // the action that fired it has ended
    virtual void ApplyPassiveEffect(const Ref<Character>& from, const Ref<Character>& target, const Ref<CharactorAction>& action);
    virtual void RemovePassiveEffect(const Ref<CharactorAction>& action);
    virtual void ItemApplyPassiveEffect(const Ref<PotionItem>& item, const Ref<Character>& target);
    // Strikes the target and its neighbours, nearest first.
    void Lightning(const Ref<Character>& from, const Ref<Character>& target, const Ref<CharactorAction>& action);

    // Acts by the leading hero's HP or SP instead of its bearer's.
    bool FollowsLeader() const { return referenceToHeroStatus && (type == Type::Adrenaline || type == Type::SPLargerApplyBuff); }

    // A copy with a buff of its own.
    virtual std::shared_ptr<AdditionalPassiveSkill> Clone() const;
    virtual void Describe(Fields& f);
    // A counter when it names the buff that it counts.
    static std::shared_ptr<AdditionalPassiveSkill> MakeFor(const Value& written);

protected:
    std::shared_ptr<AdditionalPassiveSkill> WithOwnBuff(std::shared_ptr<AdditionalPassiveSkill> copy) const;
};

// A passive whose second value is the number of stacks of a named buff, which the action then uses up.
class BuffCounterPassiveSkill : public AdditionalPassiveSkill {
public:
    enum class TargetType { Target = 0, Myself = 1, Ally = 2 };

    TargetType targetType = TargetType::Target;
    std::string targetBuff;  // name of the buff to count
    bool onlyIsSkill = false;
    Ref<Character> cachedTarget;  // whose stacks the running cast counted

    using AdditionalPassiveSkill::Trigger;
    void Trigger(const Ref<Character>& from, const Ref<Character>& target, const Ref<CharactorAction>& action) override;
    void EndTrigger() override;
    std::shared_ptr<AdditionalPassiveSkill> Clone() const override;
    void Describe(Fields& f) override;
};

}  // namespace game
