#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/combat/units/IDamagable.h"

namespace game {

class AdditionalPassiveSkill;
class Sound;

// A volume that an action hurts, with its share of the action's value.
struct DamageRange {
    Ref<Collider> damageCollider;  // a sphere or a box; it may be switched off
    float damageRate = 1;
    bool isTriggerByColliderSelf = false;  // hurts who enters it, instead of being searched

    void Describe(Fields& f);
    // Highest rate first: a unit is hit once in a cast, and so by the strongest volume that it stands in.
    static void SortByRate(std::vector<DamageRange>& ranges);
};

// Something that a unit does: an attack, a skill, a summon, a heal. Its unit's ActionManager casts it.
class CharactorAction : public Component {
public:
    enum class IsAttack { Default, Attack, NonAttack };
    enum class OnHitParticleEffect { None, Slash, Custom };
    static constexpr int PARTY_MASK = 1 << 8;
    static constexpr int ENEMY_MASK = 1 << 12;

    // --- Whose it is ---
    Ref<Character> character;
    Side actionBelongs = Side::Enemy;  // of its hits
    int layerMask = 0;                 // whom it may hit
    bool friendlyFire = false;
    void SetActionBelongs();  // side and layers, from its unit
    void SetActionBelongs(Side side);

    // --- Its strength ---
    float actionValue = 0;        // damage of a hit
    float hiddenActionValue = 1;  // factor on the next value alone; passives raise it
    float repelRate = 0;          // push, and what the SP gain starts from
    float critalRateMultiplier = 1;
    bool isCritical = false;  // this cast
    bool isSkill = false;     // SkillPower counts; once set it stays
    bool actionValueDebug = false;
    virtual void UpdateActionValue(bool needSP);
    virtual float HiddenActionValueCalculate();
    float RepelForce() const;  // `repelRate` times the unit's Repel

    // --- Where ---
    float actionRange = 5;  // metres
    Ref<Collider> actionRangeCollider;
    bool canTargetImmune = false;
    bool blockFromAOECenter = false;  // pushes away from the volume instead of the unit
    float forwardVectorRatio = 0;     // share of the unit's forward in the push
    std::vector<Ref<Collider>> GetInAttackRangeCollider() const;
    std::vector<Ref<Collider>> GetColliders(float radius, int mask) const;
    static std::vector<Ref<Collider>> GetColliders(const Ref<Collider>& inputCollider, int mask);  // in a sphere or a box
    static glm::vec3 RandomPointInDonut(float minRadius, float maxRadius);                         // level, around the origin

    // --- Its cast ---
    IsAttack isAttack = IsAttack::Default;
    std::vector<int> chainAction;                   // numbers of actions that follow it where it replaces another one
    std::vector<Ref<Character>> damagedCharacters;  // by this cast; its own unit first
    virtual void ActionBeforeCast();                // at the trigger
    virtual void Cast(const Ref<Character>& target);
    virtual void Cast(const glm::vec3& position);
    virtual void SetUpWhenCast();       // the first step of a cast: rolls, effects, value
    virtual void ActionAfterCast();     // after the trigger, and again after the cast
    virtual void ActionFinishHandle();  // ends what its passives did
    virtual void DaulDamageInRange(const DamageRange& damageRange);
    virtual bool CheckIsAttack() const;
    void CastAtCurrentTarget();  // past its manager: no cost, cooldown or chain

    Event<> onTrigger;
    Event<> onCast;
    Event<> onCastEnd;
    Event<const Ref<IDamagable>&> beforeDamagedAction;
    Event<const Ref<IDamagable>&, float> onDamagedAction;  // with the damage that was taken

    // --- Passives ---
    using PassiveRef = std::shared_ptr<AdditionalPassiveSkill>;
    PassiveRef passiveSkill;
    std::vector<PassiveRef> extraPassiveSkill;
    bool willTriggerPassive = false;   // those of its unit and group, too
    std::vector<PassiveRef> passives;  // that fire in this cast
    void CheckTriggeredPassive();
    void ApplyPassives(const Ref<Character>& target, std::vector<PassiveRef>& fired);  // takes out those that fire once in a cast

    // --- SP ---
    float spRate = 1;
    float ActionSpRate = 1;  // of DaulDamageInRange
    bool SPAddFixedAmount = false;
    bool StopAddSPDuringAction = false;

    // --- Looks and sound ---
    Ref<Object> actionAreaPreviewGO;  // shown from the trigger to the cast
    std::vector<Ref<Particles>> castEffects;
    std::vector<std::string> castEffectKeys;  // from the pool, when there are no `castEffects`
    OnHitParticleEffect onHitParticleEffect = OnHitParticleEffect::None;
    std::shared_ptr<Sound> sound;
    std::string soundName;  // that `sound` is played by; without `sound`, one that the AudioManager knows
    void PlayEffect();
    void OnHitEffectVisual(const glm::vec3& characterPosition);

    // --- For clips and events ---
    void CameraShake(float value);  // 0: as strong as its push
    void ClearAllCoroutine() { StopAllRoutines(); }
    void DebugTest(const std::string& debug);

    void Init();  // once, as soon as it has a unit
    void OnCreate() override;
    void OnStart() override;
    void Describe(Fields& f) override;

protected:
    void ActionValueCommonCalculate(bool needSP);
    static float SpeedFactor(Character& source);  // on the value, for a unit whose speed adds to its attack; at least 1
    Ref<Character> ValueSource() const;           // the summoner of a summoned unit
    void ForgetBossDamage();                      // a boss takes less and less from one cast; this begins a new one

    void StandForMove();  // a dash or a jump takes the unit over from its agent and from pushes

    // --- The steps of a hit ---
    // The unit behind a collider's damagable, once in a cast, with the hit effect and the passives; none: it isn't hit.
    Ref<Character> ClaimVictim(const Ref<IDamagable>& hit);
    virtual glm::vec3 PushOn(const Ref<Character>& victim, const Ref<Object>& origin) const;
    bool Execute(const Ref<Character>& victim, DamageKind damageKind, float spread);  // false: it has too many HP left
    float Hurt(const Ref<IDamagable>& hit, const glm::vec3& push, float rate, DamageKind damageKind);
    bool HitAllIn(const DamageRange& range, bool announcesHits);  // true: SP is due
    float DamageSpread() const;
    void GainSP(float rate);
    void CountCombo(bool withPulse);  // of a hero's hits alone

private:
    bool isInited = false;
};

// An action with a rate of its own.
class SingleActionRateAction : public CharactorAction {
public:
    float singleActionRate = 1;
    bool followSpecialAttackRate = false;  // takes the rate of the minion's special attack
    bool multiplySpecialAttackRate = false;

    void UpdateActionValue(bool needSP) override;
    void Describe(Fields& f) override;

protected:
    void UpdateSingleActionRate();  // from the minion's special attack

private:
    float _cachedsingleActionRate = 0;  // as it was authored
    bool backUpedSingleActionRate = false;
};

}  // namespace game
