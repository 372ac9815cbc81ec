#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/actions/core/ActionSituation.h"
#include "game/actions/core/ActionUtility.h"
#include "game/combat/extentions/DamageExtention.h"

namespace game {

class SummonController;

// Casts actions when its unit is hit.
class ActionOnDamage : public DamageExtention {
public:
    float chance = 1;
    std::vector<Ref<CharactorAction>> actions;  // empty: all that lie below it
    std::string animatorBool;
    float addSkillsCDTime = 0;  // seconds
    ActionSituation::Condition addSkillsSituation = ActionSituation::Condition::None;
    double cdTime = 0;  // game time from which it acts again

    void Init() override;
    float DamageCalulate(const Ref<Character>& unit, float damage, DamageKind damageType, bool isBlocked) override;
    bool WorksOnEvadedHits() const override { return true; }
    void Describe(Fields& f) override;
};

// Gives a buff at every hit.
class DamageBuff : public DamageExtention {
public:
    std::shared_ptr<BuffScriptableObject> buffScriptObject;
    float buffTimer = 0;  // seconds

    void Init() override;
    float DamageCalulate(const Ref<Character>& unit, float damage, DamageKind damageType, bool isBlocked) override;
    bool WorksOnEvadedHits() const override { return true; }
    void Describe(Fields& f) override;

private:
    BuffHandOut handOut;
};

// Loses an item when its unit is hit.
class DropItemOnDamage : public DamageExtention {
public:
    float chance = 1;
    Direction ToDirection = Direction::None;
    float Radius = 0;    // degrees: the throw strays by up to half of them
    float Distance = 0;  // metres a second
    std::string itemKey;

    float DamageCalulate(const Ref<Character>& unit, float damage, DamageKind damageType, bool isBlocked) override;
    bool WorksOnEvadedHits() const override { return true; }
    void Describe(Fields& f) override;

private:
    void GenerateItem();
    glm::vec3 PlanThrow(const glm::vec3& from) const;
};

// Acts while the unit's share of HP lies above, or below, a threshold.
class HealthThreshold : public DamageExtention {
public:
    float hpPercent = 0;  // 0 to 1
    bool moreThan = false;
    bool currentStat = false;

    void OnHealthChange() override;
    void Describe(Fields& f) override;

protected:
    virtual void Begin() = 0;
    virtual void End() {}
};

// Holds a buff.
class HealthBuff : public HealthThreshold {
public:
    Ref<Particles> shieldParticle;
    std::shared_ptr<BuffScriptableObject> buffScriptObject;

    void Init() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

protected:
    void Begin() override;
    void End() override;

private:
    BuffHandOut handOut;
};

// Plays an action of the unit.
class HealthCallSkill : public HealthThreshold {
public:
    int actionNo = 0;

    void Describe(Fields& f) override;

protected:
    void Begin() override;
};

// Takes a dying unit off its summoner's list.
class SummonClear : public DamageExtention {
public:
    Ref<SummonController> summonController;

    int GetPriority() const override { return 100; }  // last: a shield or a link may take the hit
    float DamageCalulate(const Ref<Character>& unit, float damage, DamageKind damageType, bool isBlocked) override;
    void Describe(Fields& f) override;
};

// Its unit never falls. It takes no part in hits.
class UnfallableExtention : public DamageExtention {
public:
    void Init() override;
};

// Only stands in the list.
class DPSCalucalte : public DamageExtention {};

// No hit kills.
class FaithOnDamage : public DamageExtention {
public:
    bool OnlyOnce = true;  // leaves half a point; false: half of the HP

    float DamageCalulate(const Ref<Character>& unit, float damage, DamageKind damageType, bool isBlocked) override;
    int GetPriority() const override { return 50; }
    void Describe(Fields& f) override;
};

// Its unit's hits and heals go to the leader of its group.
class DamageLinkMinion : public DamageExtention {
public:
    float DamageLinkRate = 0.5f;  // of the hit that the leader takes
    Ref<Character> LinkMaster;

    bool AddSelfToCharacter() override;
    float DamageCalulate(const Ref<Character>& unit, float damage, DamageKind damageType, bool isBlocked) override;
    float OnHeal(float amount, bool byPotion, bool displayText) override;
    int GetPriority() const override { return 20; }
    bool IsLink() const override { return true; }
    void Describe(Fields& f) override;

private:
    bool FindMaster();
};

}  // namespace game
