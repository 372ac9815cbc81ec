#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/combat/units/IDamagable.h"

namespace game {

class Buff;
class BuffScriptableObject;
class CharacterGroup;

// Sits on a unit, or below it, and takes part in its hits and heals after the unit's own stats.
class DamageExtention : public Component {
public:
    Ref<Character> character;  // none: the one it sits on
    bool isSon = false;        // the unit had the same one before
    Event<> onSuccess;
    std::string ID;            // set by the first Init: the name of its object
    double activatedTime = 0;  // game time of the last Init
    int maxStackCount = 1;
    int currStackCount = 0;
    bool activateManually = false;
    bool activateEvenEvaded = false;

    virtual bool AddSelfToCharacter();  // false: another one took it over
    virtual void AddSelfAgain();
    virtual void RemoveSelfInCharacter();
    virtual void Init();  // again: one more stack
    virtual void CopyDataTo(DamageExtention& copy) const;
    // The damage, or heal, to pass on.
    virtual float DamageCalulate(const Ref<Character>& unit, float damage, DamageKind damageType, bool isBlocked);
    virtual void OnHealthChange() {}
    virtual float OnHeal(float amount, bool byPotion, bool displayText);
    bool CheckOtherDamageExtention() const;                   // of the same `ID`
    virtual int GetPriority() const { return 0; }             // lower ones act first
    virtual bool WorksOnEvadedHits() const { return false; }  // if `activateEvenEvaded`
    virtual bool IsLink() const { return false; }             // passes hits and heals on to another unit
    virtual float ShieldHealth() const { return 0; }          // what it can still absorb
    void SetUpID(const std::string& id);
    bool IsIDMatch(const std::string& id) const { return id == ID; }

    void OnCreate() override;
    void OnStart() override;
    void Describe(Fields& f) override;
};

// Lower priorities first, then those that were activated earlier.
struct DamageExtentionComparer {
    bool operator()(const Ref<DamageExtention>& a, const Ref<DamageExtention>& b) const;
};

// Gives the buff of a table to those whom its flags name, and takes it back from the same units.
class BuffHandOut {
public:
    // `asGroupBuff`: a team buff is given to the group as a whole. Without a time it is given once until it is taken
    // back; only one that stacks is given again.
    void Give(const BuffScriptableObject& script, const std::shared_ptr<Buff>& buff, const Ref<Character>& unit, float time,
              bool asGroupBuff);
    void TakeBack();
    bool IsGiven() const { return given != nullptr; }
    // "PREFIX" + the unit's name, for a buff without one.
    static void Name(Buff& buff, const std::string& prefix, const Ref<Character>& unit);

private:
    bool IsHeld() const;

    std::shared_ptr<Buff> given;
    Ref<CharacterGroup> group;  // that holds it as a group buff
    std::vector<Ref<Character>> receivers;
};

}  // namespace game
