#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/motion/Tween.h"
#include "game/combat/buffs/BuffHolder.h"
#include "game/combat/units/IDamagable.h"

namespace game {

class ActionManager;
class AdditionalPassiveSkill;
class BlockExtention;
class Buff;
class CharacterGroup;
class CharacterStateEffectControl;
class DamageExtention;
class DamageReductionShield;
class HpBar;
class Projectile;
class SkillSystem;
class Totem;

// A fighting unit: its stats, hit points, buffs, what defends it, how it is pushed, and its bar.
//
// It has no update of its own: its group calls CharacterUpdate in every frame while a run is playing.
// Other parts of the game read stats from `selfFinalBuff`. Times are game seconds.
class Character : public IDamagable, public BuffHolder {
public:
    // --- Who it is ---
    int ID = 0;  // in its table of heroes, minions or enemies
    int level = 0;
    Ref<CharacterGroup> group;
    bool isLeader = false;
    bool isSummoned = false;  // during the run
    Ref<Character> summonedBy;
    bool isReady = true;                                 // can be hit and can act
    virtual Side OwnSide() const { return Side::Hero; }  // of its hits
    bool IsEnemy() const { return OwnSide() <= Side::Enemy; }
    bool IsBoss() const { return OwnSide() == Side::Boss; }
    Side OpposingSide() const { return IsEnemy() ? Side::Minion : Side::Enemy; }

    // --- Its parts ---
    Ref<Object> modelTrans;  // child "ModelContainer", turned towards targets
    Ref<ActionManager> actionManager;
    Ref<SkillSystem> skillSystem;  // none for most
    Ref<CharacterStateEffectControl> stateEffectControl;
    Ref<Animator> charAnim;
    Ref<Agent> agent;
    Ref<Body> rb;
    Ref<Character> currTarget;
    Ref<Object> spawnParticlePrefab;  // templates: effects of its spawn and its death
    Ref<Object> overrideDeathEffect;
    std::vector<Ref<Totem>> totems;             // that it placed
    std::vector<Ref<Object>> dontDestroyTrans;  // children that stay when it is destroyed

    // --- Stat sheets ---
    PropertyContainer selfBaseProperties;
    PropertyContainer selfPrimaryBuff;    // sum of its additive buffs
    PropertyContainer selfSecondaryBuff;  // what its multiplier buffs amount to now
    PropertyContainer selfIndependentBuff;
    PropertyContainer selfFinalBuff;

    virtual void InitProperty(BuffType type, float value);  // sets a base stat
    // A stat of the chosen layers; without the base it starts from 1.
    float CalculatePropertyValue(BuffType type, bool baseProperty, bool primaryBuff, bool secondaryBuff);
    float Final(BuffType type) { return selfFinalBuff.GetTypeValue(type); }

    // --- Life ---
    virtual void Init();  // after it was spawned
    virtual void CharacterUpdate();
    virtual void BasicUpdate();
    virtual void DataUpdate();
    virtual void CheckSpecialState();  // immunity and stun run down
    virtual void Death(bool isFall);
    virtual Routine DeathIEnumerator(float time);
    virtual void Destroy();

    // --- Hits ---
    float TakeHit(const Hit& hit) override;
    bool readyToHit() const override;
    Ref<Character> _character() const override;

    float HP = 100;
    bool isDying = false;         // no hits, heals or buffs from then on
    float immuneTimer = 0;        // seconds left
    bool isAlwaysImmune = false;  // the immunity doesn't run down
    float deathAnimationTime = 0.7f;
    float damagedImmuneTime = 0;  // seconds after a hit

    // The damage that is left after all that protects the unit. `linkDamage`: may be passed on to a linked unit.
    virtual float DamageCalculate(float damage, Side side, DamageKind type, float floatingRate, bool isCrit, bool defSuccess,
                                  bool linkDamage);
    virtual void ReduceHPByDamage(float damage);
    virtual void CheckStateAfterDamaged(float damage, bool blocked);
    virtual void CheckStateAfterDamagedCore();
    void TakeLinkDamage(float damage);                                       // passed on by a unit that is linked to this one
    void HandleAfterDealDamage(const Ref<Character>& target, float damage);  // on the attacker
    virtual bool IsExecutedBy(const Ref<Character>& executer);
    void Executed(const Ref<CharactorAction>& from, DamageKind damageType, float floatingRate, bool showText, bool showParticle);
    void Executed();  // for events: dies at once
    void Damage();    // for events: a hit of 1
    virtual void Heal(float amount, bool byPotion, bool displayText, bool healLink, bool triggerOnHealAction);

    virtual void DisplayDamageText(Side side, float damage, const glm::vec3& position, bool isHeal, bool isCrit, bool reduceDamage);
    void DisplayEffectMessageText(const std::string& message);
    void ShakeCamera(const glm::vec3& force, float time);
    bool hideHealingText = false;

    // --- Guard: a frontal hit is weakened until the capacity is used up, then blocked; with `shieldRadio` 0 evaded ---
    bool isShieldOn = false;
    bool ShieldWorldDisplay = true;  // results are shown as words
    float shieldOnRadius = 0;        // of the collider while guarding; 0: unchanged
    int shieldAngle = 135;           // least degrees between the push and the unit's forward
    float shieldRadio = 0;           // factor on a guarded hit
    float shieldMaxCapacity = 0;     // share of MaxHP
    float shieldCapacity = 0;
    float shieldForce = 0;  // factor on the push of a blocked hit
    bool canPrefectBlock = false;
    bool prefectBlock = false;  // the window is open
    Ref<CapsuleCollider> characterCollider;
    float originalColliderRadius = 0;
    void SetShield(bool isOn);
    void SetPrefectBlock();

    // --- What defends it ---
    std::vector<Ref<BlockExtention>> blockExtention;
    std::vector<Ref<DamageReductionShield>> damageReductionShield;
    std::vector<Ref<DamageReductionShield>> damageReductionShieldOrigin;  // that it gives, also to itself
    std::vector<Ref<DamageExtention>> damageExtention;                    // by priority
    void AddDamageExtention(const Ref<DamageExtention>& extension);

    // --- Buffs ---
    bool ignoreBuff = false;
    OrderedMap<std::string, std::vector<BuffRef>> ignoreBuffNames;  // blocked names, each with those that block it

    // `time` of 0 or less: until it is removed. `forceStack` is read from the buff itself.
    virtual void SetUpBuff(const BuffRef& buff, const Ref<CharactorAction>& from, float time, bool forceStack, bool skipBasicRecalculate);
    void SetUpBuffCore(const BuffRef& buff, const Ref<CharactorAction>& from, bool skipBasicRecalculate);
    virtual void RemoveBuff(const BuffRef& buff, bool skipVisualRemove);
    void RemoveBuff(const std::string& buffName);  // all of that name
    void RemoveStackBuff(const BuffRef& buff, int stack, bool removeAllStack);
    int GetBuffStackCountByBuffName(const std::string& buffName) const;
    void RemoveBuffStackCountByBuffName(const std::string& buffName, int stackCount);
    void RemoveExistedSameBuff(const BuffRef& buff);
    void IgnoreBuffNameHandle(const BuffRef& buff);
    void RemoveIgnoreBuffNameHandle(const BuffRef& buff);

    // --- Their amounts. `isPuppet`: a summoned unit takes the amounts alone. ---
    virtual void AddBuffProperties(const BuffRef& buff, const Ref<CharactorAction>& from, bool skipBasicRecalculate, bool isPuppet);
    void RemoveBuffProperties(const BuffRef& buff);  // one stack
    virtual void TakeOff(const BuffRef& buff, int stacks);
    virtual void ReCalculateBuff(BuffType type);
    void BuffMultipliersCalculate();
    virtual void BuffMultipliersCalculateApply(const std::vector<BuffType>& types);
    // What a summoned unit takes over from its summoner: the base value, and all that its buffs hold of the stat.
    void CopyStatFrom(const Ref<Character>& from, BuffType type, float factor);

    // --- Their looks ---
    virtual void CheckBuffVisualEffect(const BuffRef& buff, bool isAdd, bool subVisualEffect);
    void SetParticuleByName(const std::string& name, bool isAdd);
    void ReloadVisualEffect();
    std::vector<Ref<Particles>> visualEffectList;

    // --- Their periodic effects ---
    float movedDistanceBeforeAttack = 0;  // metres since the last attack
    bool antiHealing = false;             // no periodic heals and damage
    bool antiPositiveHealing = false;     // no periodic heals
    void CheckHealPeriod();
    void UpdateNonAttackTimer(bool isSkill);  // the unit attacks or casts

    // --- Passives ---
    std::vector<PassiveRef> adrenalines;
    std::vector<PassiveRef> SPLargerApplyBuffs;
    std::vector<std::pair<float, bool>> executeList;  // threshold, and whether bosses are spared
    float executeRate = 0;                            // share of the victim's MaxHP
    float bossExecuteRate = 0;
    bool isHealByKilling = false;
    bool isAttackRestoring = false;
    void ApplyPassiveSkillEffect(const PassiveRef& skill, bool isAdd) override;
    void CheckAdrenalines();  // after every change of HP
    void AttackAddSP(float rate, bool fixedAmount);

    // --- Pushes and falls ---
    glm::vec3 externalForce{0};  // metres a frame
    Routine RepelCoroutine;
    bool isRepelDisable = false;  // by dashes and jumps
    bool isRepeling = false;
    float repelFlyingMin = 0;   // metres a frame below which a push ends
    bool isEliteRepel = false;  // pushed by the share of HP that it has lost
    bool isFalling = false;
    bool unFallable = false;
    bool isJumping = false;
    bool flying = false;  // ground traps ignore it
    bool shouldCachedRepelPosition = true;
    glm::vec3 cachedAvailablePosition{0};  // the last safe place of a push; zero: none
    Tween shakeAnim;
    glm::vec3 OScale{1};  // of the model

    // From a source to a target, or straight ahead without one. `forwardVectorRatio`: share of the attacker's own direction.
    static glm::vec3 DamageForce(const Ref<Object>& from, const Ref<Object>& to, float repelRate);
    static glm::vec3 DamageForce(const Ref<Object>& from, const Ref<Object>& to, const Ref<Object>& character, float repelRate,
                                 float forwardVectorRatio);
    static glm::vec3 DamageForce(const Ref<Object>& from, const Ref<Object>& to, const Ref<Projectile>& projectile);
    static glm::vec3 DamageForce(const Ref<Projectile>& projectile, const Ref<Object>& to);
    void AddExternalForce(glm::vec3 push);
    virtual void ExternalForceApply();  // each frame
    void UpdateCachedPosition();
    void ForceStopRepel();
    bool WouldFallAt(const glm::vec3& place) const;
    void CheckFalling();

    // --- Moving ---
    int isAgentDisable = 0;  // holds on the agent; DEAD_HOLD once dead
    static constexpr int DEAD_HOLD = 999;
    bool isAgentActivePause = false;  // an action holds it
    // With `activeTrigger` an action pauses or resumes the agent, otherwise a hold is added or released.
    virtual void TryToSetAgent(bool isEnable, bool activeTrigger);
    float stunTimer = 0;            // seconds left
    std::optional<glm::vec3> lure;  // where it walks meanwhile; none: it stands
    void ApplyStun(float time, const std::optional<glm::vec3>& towards = {});
    virtual void FaceTarget(const glm::vec3& position);
    virtual void FaceTarget(const Ref<Object>& target);
    virtual void FaceMovingDirection();  // 15 degrees a call
    void TeleportToPosition(const glm::vec3& position);
    bool HasObstruction(const Ref<Object>& target) const;

    float finalMovingSpeed = 0;     // metres a second
    float moveToDirMultiplier = 2;  // metres that steering puts its group ahead of it
    bool cannotMove = false;
    bool rotateImmediatedly = false;  // turns towards the steering direction, not along its way
    bool isActionFreezing = false;    // the animator keeps its speed

    // --- Following the party ---
    Ref<Object> followingPoint;
    bool isAutoFollowing = false;
    bool isForceBacking = false;
    bool autoMoveStartTrigger = false;
    bool isForceMoving = false;  // the player steers
    bool allowForceBacking = true;
    bool allowForceMoving = true;
    bool ignoreFollowingPoint = false;
    bool ignoreFollowingPointWhenBattle = false;

    // --- HP bar ---
    Ref<HpBar> HPBar;
    Ref<Rect> HPBarRect;
    Ref<Image> HPBarFill;
    Ref<Image> HPBarShieldFill;
    Ref<Image> HPBarBaseImage;
    float HPBarYOffset = 0;  // units
    bool HideHPBar = false;
    std::vector<Tween> hpBarFadeOutTweeners;
    virtual void InitHpBar();
    void InitHpBarGeneral();
    virtual void SetHPBarPosition(bool forceSet);
    void HPBarFadeOutTween();
    void CalculateShieldBar();

    Event<> onInitHPBar;
    Event<> onTeleportedEvent;

    void OnCreate() override;
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

protected:
    // --- Steps of the above that kinds share or change ---
    bool OwnsHpBar() const;
    void ShowHpBar();  // in full colours, after a fade
    void ReleaseHpBar();
    bool MoveByForce(const glm::vec3& rayStart);   // false: nothing pushes
    void SetWalkAnimation();                       // the animator's "WalkSpeed", from the agent
    void PlayDeathEffect(const std::string& key);  // then Destroy
    virtual void RefreshStat(BuffType type);       // the final value, and what depends on it
    virtual bool RefusesHit(float damage, bool ignoreImmune, bool showWord);
    virtual float DefenceWeight() const { return 1; }
    virtual float CameraShakeRate() const { return 1; }  // of the hits that it takes
    virtual bool HidesFullHpBar() const { return false; }
    virtual bool IsPartOfBoss() const { return false; }

private:
    // --- Hits ---
    struct GuardResult {
        bool blocked = false;
        bool evaded = false;
    };
    float Suffer(const Hit& hit);
    GuardResult MeetGuard(float& damage, glm::vec3& extForce, DamageKind damageType, Side side);
    void EvadeHit(float damage, DamageKind damageType);
    float PassReductionShields(float damage, DamageKind type);
    float PassExtensions(float damage, DamageKind type, bool defSuccess, bool linkDamage);

    // --- Buffs ---
    void ApplyTimedBuff(const BuffRef& buff, const Ref<CharactorAction>& from, float time, bool skipBasicRecalculate);
    void ApplyUntimedBuff(const BuffRef& buff, const Ref<CharactorAction>& from, bool skipBasicRecalculate);
    std::vector<BuffRef> StackedByWalking() const;
    void ApplySeparateStack(const BuffRef& buff, const Ref<CharactorAction>& from, float time, bool skipBasicRecalculate);
    void AddUntimedStack(const BuffRef& buff, const Ref<CharactorAction>& from, bool skipBasicRecalculate);
    void SetUpWithRotation(const BuffRef& buff, const Ref<CharactorAction>& from, bool skipBasicRecalculate);
    void SaveBuffData(const BuffRef& buff);
    void RemoveBuffCore(const BuffRef& buff, bool skipVisualRemove);
    void HideVisuals(const BuffRef& buff);
    bool DropStacks(const BuffRef& buff);
    void RemoveAllStacks(const BuffRef& buff);
    void BlockName(const std::string& name, const BuffRef& buff, bool removesItself);
    bool UnblockName(const std::string& name, const BuffRef& buff);
    void RemoveNamed(const std::string& buffName, const BuffRef& except);
    void CheckBuffExpire();

    // --- Their amounts ---
    void AddAmount(const BuffRef& buff, BuffType type, float amount, const Ref<CharactorAction>& from, bool isPuppet);
    const std::string& HolderName() const override { return object->name; }
    PropertyContainer& Sheet(bool isIndependent) override { return isIndependent ? selfIndependentBuff : selfPrimaryBuff; }
    void SwitchOn(BuffType type, float amount) override;
    void SwitchOff(const BuffRef& buff, BuffType type) override;
    void FollowLeader(const BuffRef& buff, bool isOn) override;
    bool TakesSpeed(const Ref<CharactorAction>& from) const;
    bool ShowsSubEffect(const Buff& buff, const Ref<CharactorAction>& from) const;
    float MultiplierBase(BuffMultiplier kind);
    float MultiplierBonus(const std::vector<BuffRef>& multipliers, BuffType type);

    // --- Periodic effects ---
    void HealPeriodically();
    void GainSPPeriodically();
    void BecomeImmunePeriodically();
    void ShowImmunity(const Buff& buff, bool isOn);
    void ApplyBuffsPeriodically();
    void StackByWalking();
    void ApplyNonAttackBuffs();
    void EndAttackStreaks();
    void UpdateExecuteRates();
    void CheckAlwaysStatus();

    void GiveBack();  // what others lent it, and its place in its group

    // --- Pushes ---
    void ShakeModel();
    Routine SwitchOffAgentTemp();
    Routine FallingLoop();
    void SwitchAgent(bool on);
    void ReturnToSafePlace();
    bool IsSafePlace(const glm::vec3& place, float radius) const;

    // What the multipliers of its summoner gave a stat when it was copied. In a group it has the group's by itself.
    struct CopiedBonus {
        float whole = 0;
        float own = 0;  // without the group's
    };
    OrderedMap<BuffType, CopiedBonus> copiedBonuses;
    bool eliteRepelBefore = false;    // before a buff set it
    bool isCheckingPassives = false;  // their buffs change its HP, which would check them again
    bool hasShake = false;            // `shakeAnim` was made, and only needs a restart
    bool hasLostHpBar = false;        // given back when it was full; the next hit takes a new one
};

}  // namespace game
