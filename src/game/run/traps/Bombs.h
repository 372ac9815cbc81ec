#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/motion/Tween.h"
#include "game/combat/units/IDamagable.h"
#include "game/run/traps/Trap.h"

namespace game {

class PreviewAreaAnimation;

// A trap that the leading hero sets off: it counts down, bursts, sets off its neighbours, and is armed again later.
class BombTrap : public Trap {
public:
    Ref<Object> explodeParticlePrefab;  // template
    float explodeRange = 2;             // metres
    bool isExplodeByScale = false;      // times the model's scale
    int layerMask = 1 << 12;            // whom it reaches; for chains also the layer of the bombs
    Ref<PreviewAreaAnimation> previewArea;
    float ExploTime = 3;          // of the countdown; each kind has its own measure of it
    float RefreshTime = 15;       // seconds that it rests until it is armed again
    float damageInterval = 0.5f;  // seconds between the blasts of kinds that have several
    int damageCount = 1;

    Ref<Hero> triggerharacter;  // who set it off; may have died since

    virtual void Explosion() = 0;  // starts the countdown
    virtual void ExplosionDamage();

    void OnStart() override;
    void Describe(Fields& f) override;

protected:
    struct Blow {
        Side side;
        float damage, repel;
    };
    virtual std::optional<Blow> BlowAt(const Ref<Character>& unit) = 0;  // none: it is spared
    virtual void SetOffNeighbour(const Ref<Trap>& other) = 0;

    bool Ignite(const Ref<Hero>& hero);  // false: it is active already, or the game is not being played
    void ShowWarning(float seconds);
    void HideWarning();
    bool IsWarning() const;
    glm::vec3 GroundPlace() const;
    void StartSequence();  // `s`, in place of the one that runs
    void AppendBlasts();   // `damageCount` of them
    void AppendRefresh();

    glm::vec3 startScale{1};              // of the model
    float heroAttack = 0, heroMaxHP = 0;  // as it was set off
    std::vector<Ref<Character>> damagedCharacters;
    Sequence s;

private:
    void Hit(const Collider& collider);
};

// Swells and throws its needles at everybody.
class CactusBomb : public BombTrap {
public:
    float calExploTime = 3;  // of this arming

    void Init() override;
    using Trap::OnTrigger;
    void OnTrigger(const Ref<Hero>& character) override { SetOff(character, ExploTime); }
    void Explosion() override;

protected:
    std::optional<Blow> BlowAt(const Ref<Character>& unit) override;
    void SetOffNeighbour(const Ref<Trap>& other) override;

private:
    void SetOff(const Ref<Hero>& hero, float countdown);
};

// The hero kicks it among the enemies. It never hurts the party.
class PlantBomb : public BombTrap {
public:
    bool isRandomSize = true;
    Ref<Body> m_rigidbody;

    void CheckFalling();  // lets it fall when there is no ground around

    void Init() override;
    using Trap::OnTrigger;
    void OnTrigger(const Ref<Hero>& character) override;
    void Explosion() override;
    void ExplosionDamage() override;
    void OnStart() override;
    void OnPhysicsStep() override;
    void Describe(Fields& f) override;

protected:
    std::optional<Blow> BlowAt(const Ref<Character>& unit) override;
    void SetOffNeighbour(const Ref<Trap>& other) override;

private:
    void Regrow();

    glm::vec3 startPos{0};
    glm::quat startQuaternion{1, 0, 0, 0};
};

// Turns to the hero and throws its bomb that way.
class TreantBomb : public PlantBomb {
public:
    Ref<Animator> animator;
    float delay = 0;                             // seconds of the turn
    float bulletForwardSpeed = 0, bulletUp = 0;  // metres a second

    using Trap::OnTrigger;
    void OnTrigger(const Ref<Hero>& character) override;
    void Explosion() override;
    void ExplosionDamage() override;
    void Describe(Fields& f) override;

protected:
    std::optional<Blow> BlowAt(const Ref<Character>& unit) override;

private:
    void Throw();
};

// Its animator shows the countdown. It hurts both sides alike, and sets off traps of every kind.
class AnimatorBomb : public BombTrap {
public:
    Ref<Animator> animator;  // with the trigger "action"
    float calExploTime = 3;

    void Light();  // as if the leading hero had set it off

    void Init() override;
    using Trap::OnTrigger;
    void OnTrigger(const Ref<Hero>& character) override;
    void Explosion() override;
    void Describe(Fields& f) override;

protected:
    std::optional<Blow> BlowAt(const Ref<Character>& unit) override;
    void SetOffNeighbour(const Ref<Trap>& other) override;
};

// While the leading hero is near an armed bomb, its marker looks at them, and so shows where a kick would send it.
class BombDirectionPreview : public Component {
public:
    Ref<Object> PreviewCanvas;  // the marker
    Ref<PlantBomb> bomb;

    bool isActivated = false;  // the marker is shown
    bool isDetected = false;
    Ref<Object> triggeredCharacter;

    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnUpdate() override;
    void Describe(Fields& f) override;
};

// Marks an object; it does nothing.
class PlantBombRefresher : public Component {};

}  // namespace game
