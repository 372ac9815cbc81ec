#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/Prelude.h"

namespace engine {
class Collider;
class Particles;
}  // namespace engine

namespace game {

class AdditionalPassiveSkill;
class Character;
class IDamagable;

// A volume that an action hurts, with its share of the action's value.
struct DamageRange {
    Ref<Collider> damageCollider;  // a sphere or a box
    float damageRate = 1;
    bool isTriggerByColliderSelf = false;

    void Describe(Fields& f);
};

// Something that a unit does: an attack, a skill, a summon, a heal. Its unit's ActionManager casts it.
class CharactorAction : public Component {
public:
    enum class IsAttack { Default, Attack, NonAttack };
    enum class OnHitParticleEffect { None, Slash, Custom };

    Ref<Character> character;  // whose it is
    int actionBelongs = 0;     // Side of its hits
    int layerMask = 0;         // whom it may hit
    static constexpr int PARTY_MASK = 1 << 8;
    static constexpr int ENEMY_MASK = 1 << 12;

    // --- Its strength ---
    float actionValue = 0;        // damage of a hit
    float hiddenActionValue = 1;  // factor on the next value; passives raise it
    float repelRate = 0;          // push, and what the SP gain starts from
    float repelForceRate = 0;     // the same times the unit's Repel
    float critalRateMultiplier = 1;
    bool isCritical = false;  // of this cast
    bool isSkill = false;
    IsAttack isAttack = IsAttack::Default;
    bool friendlyFire = false;
    virtual void UpdateActionValue(bool isSkill);
    virtual float HiddenActionValueCalculate();
    void UpdateRepelValue();
    void SetActionBelongs();  // side and layers, from its unit
    void SetActionBelongs(int side);

    // --- Where ---
    float actionRange = 5;  // metres
    bool canTargetImmune = false;
    Ref<Collider> actionRangeCollider;
    bool blockFromAOECenter = false;  // pushes away from the volume instead of the unit
    float forwardVectorRatio = 0;     // share of the unit's forward in the push

    // --- Its cast ---
    virtual void Cast(const Ref<Character>& target);
    virtual void Cast(const glm::vec3& position);
    virtual void SetUpWhenCast();
    virtual void ActionBeforeCast();
    virtual void ActionAfterCast();
    virtual void ActionFinishHandle();  // ends what its passives did
    virtual void DaulDamageInRange(const DamageRange& damageRange);
    virtual bool CheckIsAttack() const;
    std::vector<int> chainAction;                   // places of actions that follow it where it replaces another one
    std::vector<Ref<Character>> damagedCharacters;  // by this cast; its own unit first
    std::function<void(const Ref<IDamagable>& target, float damage)> onDamagedAction;
    std::function<void(const Ref<IDamagable>& target)> beforeDamagedAction;
    Event<> onTrigger;
    Event<> onCast;
    Event<> onCastEnd;

    // --- Passives ---
    using PassiveRef = std::shared_ptr<AdditionalPassiveSkill>;
    PassiveRef passiveSkill;
    std::vector<PassiveRef> extraPassiveSkill;
    bool willTriggerPassive = false;   // those of its unit and group, too
    std::vector<PassiveRef> passives;  // that fire in this cast
    void CheckTriggeredPassive();
    void ApplyPassives(const Ref<Character>& target, std::vector<PassiveRef>& fired);

    // --- SP ---
    float spRate = 1;
    float ActionSpRate = 1;  // of DaulDamageInRange
    bool SPAddFixedAmount = false;
    bool StopAddSPDuringAction = false;

    // --- Looks ---
    Ref<Object> actionAreaPreviewGO;
    std::vector<Ref<Particles>> castEffects;
    std::vector<std::string> castEffectKeys;
    OnHitParticleEffect onHitParticleEffect = OnHitParticleEffect::None;
    std::string soundName;
    void PlayEffect();

    void Init();  // once
    void OnCreate() override;
    void Describe(Fields& f) override;

protected:
    void ActionValueCommonCalculate(bool needSP);
    bool HitOne(const Ref<IDamagable>& hit, const DamageRange& range);  // once in a cast
    Ref<Character> ValueSource() const;                                 // the summoner of a summoned unit

private:
    bool isInited = false;
};

// An action with a rate of its own.
class SingleActionRateAction : public CharactorAction {
public:
    float singleActionRate = 1;
    bool followSpecialAttackRate = false;  // takes the rate of the minion's special attack
    bool multiplySpecialAttackRate = false;

    void UpdateActionValue(bool isSkill) override;
    void Describe(Fields& f) override;

private:
    float _cachedsingleActionRate = 0;
    bool backUpedSingleActionRate = false;
};

}  // namespace game
