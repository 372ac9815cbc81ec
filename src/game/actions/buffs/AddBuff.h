#pragma once

#include <memory>
#include <vector>

#include "game/actions/core/CharactorAction.h"

namespace game {

class Buff;
class BuffScriptableObject;
class SkillSystem;

// What the actions that give buffs share. The flags of a buff's row say who gets it; the target of the cast doesn't count.
class BuffAction : public CharactorAction {
public:
    float buffTime = 0;           // seconds; 0: until it is removed
    bool isTargetPlayer = false;  // to the party's leader, unless the row names the team

    void Describe(Fields& f) override;

protected:
    static void Prepare(const std::shared_ptr<BuffScriptableObject>& script);
    std::vector<Ref<Character>> Receivers(const BuffScriptableObject& script) const;
    void Give(const std::shared_ptr<Buff>& buff, const std::vector<Ref<Character>>& receivers);
};

// Gives a buff.
class AddBuff : public BuffAction {
public:
    std::shared_ptr<BuffScriptableObject> buffScriptObject;

    void EquipCast();  // for worn things: the party's leader casts it

    void Cast(const Ref<Character>& target) override;
    void OnCreate() override;
    void Describe(Fields& f) override;
};

// Gives several buffs to those whom a row names; not the row's own.
class AddMultipleBuff : public BuffAction {
public:
    std::shared_ptr<BuffScriptableObject> buffScriptObject;
    std::vector<std::shared_ptr<Buff>> BuffsToAdd;

    void Cast(const Ref<Character>& target) override;
    void OnCreate() override;
    void Describe(Fields& f) override;
};

struct RandomBuff {
    std::shared_ptr<BuffScriptableObject> buffScriptObject;
    float chance = 0;  // a weight
    Ref<Particles> castEffect;

    void Describe(Fields& f);
};

// Gives one of several buffs.
class AddRandomBuff : public BuffAction {
public:
    std::vector<RandomBuff> buffs;
    bool canRepeatPreviousResult = false;
    bool skipIfFullStack = false;  // leaves out what can't be stacked any higher
    bool skipIfAdded = false;      // leaves out what is held at all; not beside the one above

    void Cast(const Ref<Character>& target) override;
    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    bool IsCandidate(const RandomBuff& entry) const;
    const RandomBuff* Draw() const;

    const RandomBuff* previousResult = nullptr;  // in `buffs`; only ever compared
};

// Takes a buff off its own unit.
class StopBuff : public CharactorAction {
public:
    std::shared_ptr<BuffScriptableObject> buffScriptObject;

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

// Gives back SP of the running skill a second later, and its buff if it has one.
class SPRefundAction : public AddBuff {
public:
    float ratio = 1;               // share of what was spent
    Ref<SkillSystem> skillSystem;  // none: the nearest above

    void RecoverSP();

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

}  // namespace game
