#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/combat/buffs/BuffLedger.h"
#include "game/combat/buffs/PropertyContainer.h"

namespace game {

class AdditionalPassiveSkill;
class Buff;
class CharactorAction;

constexpr float NEVER = std::numeric_limits<float>::max();  // a time that doesn't come; also "always immune"

// What a buff does from time to time. Times are game seconds.
struct BuffEffect {
    double next = NEVER;          // when it acts next
    double ends = NEVER;          // when what it gave runs out; below 0: that waits for an attack
    int gained = 0;               // stacks that a streak of attacks gave
    Ref<CharactorAction> action;  // that applied it; may be none
    float value = 0;              // of a heal by value
};

// What is remembered of a buff that ends by itself, stacks, or acts from time to time.
struct HeldBuff {
    double ends = NEVER;
    std::optional<int> stacks;  // none: it doesn't stack, or has an end and came only once
    int drops = 0;              // partial drops so far
    OrderedMap<BuffType, BuffEffect> effects;
};

// The buffs that a unit or a group holds.
class BuffHolder {
public:
    using BuffRef = std::shared_ptr<Buff>;
    using PassiveRef = std::shared_ptr<AdditionalPassiveSkill>;

    std::vector<BuffRef> buffs;  // additive ones
    std::vector<BuffRef> independentBuffs;
    std::vector<BuffRef> buffsMultipliers;
    OrderedMap<BuffRef, HeldBuff> held;
    std::vector<PassiveRef> passiveSkills;

    bool CheckContainBuff(const BuffRef& buff) const;  // in its list
    bool IsTimed(const BuffRef& buff) const;
    std::optional<int> StacksOf(const BuffRef& buff) const;
    float AttackRestore(bool byHP);  // share of MaxHP, or of the damage, for each hit dealt

protected:
    void ForgetBuffs();

    // --- Their amounts go on and off in one way ---
    void PutAmount(const BuffRef& buff, BuffType type, float amount, const Ref<CharactorAction>& from);
    std::vector<BuffType> TakeAmounts(const BuffRef& buff, int times);  // the latest ones; the types that have changed

    virtual const std::string& HolderName() const = 0;
    virtual PropertyContainer& Sheet(bool isIndependent) = 0;
    virtual void SwitchOn(BuffType type, float amount) = 0;          // before it is put on: what else comes with it
    virtual void SwitchOff(const BuffRef& buff, BuffType type) = 0;  // its last amount of a type has gone
    virtual void FollowLeader(const BuffRef& buff, bool isOn) = 0;   // its passive acts by the leader's HP or SP
    virtual void ApplyPassiveSkillEffect(const PassiveRef& skill, bool isAdd) = 0;

    std::vector<BuffRef>& ListFor(const Buff& buff);
    std::vector<BuffRef> TimedOut() const;
    void StartEffect(const BuffRef& buff, BuffType type, const Ref<CharactorAction>& from);  // again: heals and SP wait anew
    void EndEffect(const BuffRef& buff, BuffType type);
    // With each effect of a kind that is due. The call may take buffs off, and sets when it is due again.
    void EachDue(BuffType type, const std::function<void(const BuffRef&, BuffEffect&)>& call);
    void Settle(const BuffRef& buff);  // forgets one for which nothing runs any more

    BuffLedger ledger;

private:
    void PutPassive(const BuffRef& buff);
    void TakePassive(const BuffRef& buff);

    PropertyContainer restoreByDamage, restoreByHP;  // AttackRestore of its buffs
};

}  // namespace game
