#pragma once

#include <vector>

#include "game/Prelude.h"
#include "game/actions/core/CharactorAction.h"

namespace game {

class Character;
class IDamagable;

// Whatever an action launches or places: it comes from the pool, flies, hits, pays its owner SP, and goes back.
//
// Who spawns it places and turns it, then calls Init. Every way back into the pool leads through Hide. It may outlive its
// owner, who stays readable.
class Projectile : public Component {
public:
    using OnHitParticleEffect = CharactorAction::OnHitParticleEffect;
    static constexpr float DEFAULT_HIDE_TIME = 10;  // seconds

    // --- Authored. A launch that changes one sets it each time: the next may be somebody else's ---
    float speed = 0;                   // metres a second, forwards
    float ySpeed = 0;                  // upwards; without any, the ground doesn't stop it
    float ySpeedRandomness = 0;        // share by which `ySpeed` strays from one launch to the next
    float overrideHideTime = 0;        // seconds that it lives; 0: DEFAULT_HIDE_TIME
    bool NeverHide = false;            // lives until it is hidden, and raises no `onUpdate`
    float bulletSingleActionRate = 1;  // factor on the damage of each hit
    float SPRate = 1;
    bool SPAddFixedAmount = false;
    OnHitParticleEffect onHitParticleEffect = OnHitParticleEffect::None;
    Ref<Object> CustomOnHitEffect;    // template
    bool effectOnScale = false;       // the hit effect is as large as the projectile
    bool damageTextOnTarget = false;  // instead of between the two
    Event<> onInit;
    Event<> onUpdate;  // at the launch, then every `onUpdateTime` seconds
    Event<> onHit;
    float onUpdateTime = 0.1f;

    // --- Of this launch ---
    Ref<CharactorAction> characterAction;  // its `passives` are those of the hits
    float damage = 0;
    float floatingRate = 0;
    bool isCritical = false;
    float criticalDamage = 1;  // factor
    Side actionBelongs = Side::Enemy;
    int layerMask = 0;    // whom its blasts and bounces look for
    int detectLayer = 0;  // whom it hits by touch
    float repelForceRate = 0;
    float forwardVectorRatio = 0;  // share of `forwardVector` in the push
    glm::vec3 forwardVector{0, 0, 1};
    float SPChargeRate = 0;      // paid at the first hit, and again for each tick of a blast
    int bounceTime = 0;          // bounces left; a bouncing attack sets this and the next after Init
    float bounceAttackRate = 0;  // share of the damage that each bounce loses; 0: doesn't bounce
    std::vector<Ref<Character>> damagedUnits;
    Routine hideCoroutine;
    Ref<Body> rb;  // none for what doesn't move

    virtual void Init(const Ref<CharactorAction>& action);
    virtual Routine HideSelf();  // its lifetime
    virtual void Hide();
    virtual void Destory();  // shows its hit effect, and hides

    // `repelFrom`: what the push leads away from; none: the projectile.
    virtual void OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool applyPassive);
    virtual void OnHitWall(const Ref<Object>& wall);
    void OnHitOpponentGeneral(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool applyPassive);
    void OnHitWallGeneral();
    void OnHitEffectVisual(const glm::vec3& pos);
    void BounceAttack(const Ref<Character>& currTarget);
    void ClearDamagedUnit();  // all can be hit again

    bool IsLobbed() const;  // so the ground stops it
    const Ref<Character>& Owner() const { return characterAction->character; }
    // Whoever keeps a projectile asks this before touching it: it may be in the pool, or somebody else's by now.
    bool IsOutFor(const Ref<Character>& owner) const;

    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f) override;

protected:
    void TakeNumbers(const Ref<CharactorAction>& action);  // the part of a launch that placed things share
    float HideTime() const { return overrideHideTime > 0 ? overrideHideTime : DEFAULT_HIDE_TIME; }
    Routine HideAfter(float seconds);
    void Halt();  // stays where it is, even against gravity

    // Passives, then an execution or the damage with its push, then the SP.
    void Strike(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, const glm::vec3& textPos, float rate, bool applyPassive);
    glm::vec3 PointTowards(const Ref<Object>& target) const;  // where a hit on it shows
    // Hits all units behind these colliders. With `met`, only those that aren't listed there get the passives, and join it.
    void HitAll(const std::vector<Ref<Collider>>& colliders, const Ref<Object>& repelFrom, std::vector<Ref<Character>>* met = nullptr);
    void ChargeOwner();  // with SP, if it has a bar

    // --- Seeking the owner's target, if it has one at the launch ---
    void StartSeeking(bool followTarget);
    void Seek();  // a physics step: turns to the target, or gives it up once it lies behind. The damage grows meanwhile.
    bool isSeeking = false;
    void FaceLevel(const glm::vec3& point);

    Routine updateCoroutine;
    bool AddedSP = false;  // this launch has paid

private:
    Ref<Object> target;  // that it seeks
    Routine RaiseUpdates();
    void PayOwner();
    bool IsWall(int layer) const;
    Ref<Character> NextBounceTarget(const Ref<Character>& currTarget, float range) const;
};

}  // namespace game
