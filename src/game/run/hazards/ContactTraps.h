#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/motion/Tween.h"
#include "game/actions/core/CharactorAction.h"
#include "game/run/traps/Trap.h"

// Traps that work on whoever touches them while they are active.
namespace game {

class Minion;

// A jet of flame: a second of warning, then two and a half of fire.
class FireTrap : public Trap {
public:
    Ref<Object> spike;  // the flame's volume, which is stretched along x
    Ref<Particles> preFireParticleSystem, fireParticleSystem;

    using Trap::OnTrigger;
    void OnTrigger() override;
    void OnTriggerEnter(Collider& other) override { Burn(other, /*reachesFliers=*/true); }
    void OnCollisionEnter(Collider& other) override { Burn(other, /*reachesFliers=*/false); }
    void Describe(Fields& f) override;

private:
    Tween Stretch(float length, float seconds) const;
    void Burn(const Collider& other, bool reachesFliers);

    Sequence s;
};

// Spikes from the ground: they chip the party, and are the end of any other unit.
class SpikeTrap : public Trap {
public:
    Ref<Object> spike;
    Ref<NavigationObstacle> navMeshObstacle;  // switched on while they are up

    using Trap::OnTrigger;
    void OnTrigger() override;
    void OnTriggerEnter(Collider& other) override;
    void OnCollisionEnter(Collider& other) override;
    void Describe(Fields& f) override;

private:
    Tween MoveSpikes(float height, float seconds) const;

    Sequence s;
};

// A zone that each trigger switches on or off. It hurts those who come in.
class DamageTrap : public Trap {
public:
    bool disappearEnemy = false;  // kills at once, without the motion of dying
    bool KillFlying = false;
    float repelRate = 0.4f;  // of that kill
    CharactorAction::OnHitParticleEffect onHitParticleEffect{};
    Ref<ClipPlayer> trapAnimation;  // plays while it is active; may be none
    std::vector<int> affectLayer{0, 8, 12, 21};

    void Init() override;
    using Trap::OnTrigger;
    void OnTrigger() override;
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f) override;

private:
    void Switch(bool on);
};

// A zone that is always active, and hurts all in it at every interval.
class ContinueDamageTrap : public Trap {
public:
    Ref<Collider> m_Collider;
    float damageInterval = 1;  // seconds
    Ref<Animator> animator;    // may be none
    std::string animTrigger;
    float restartTime = 10;  // seconds between two of them

    void Init() override;
    void Describe(Fields& f) override;

private:
    Routine KeepHurting();
    void SendAway(const Minion& minion) const;

    Routine KeepDueDamageCourtine;
    Sequence s;
};

// Draws units to its middle.
class SandTrap : public Trap {
public:
    bool BossImmune = false;
    bool PlayerGroupImmune = false;
    bool RepelResistRelated = false;  // who is hard to push is hard to draw
    float suckingPower = 1;
    float suckingPowerDecay = 1;  // for each metre; nothing is left after 9 of it

    void Init() override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDisable() override;
    void Describe(Fields& f) override;

private:
    bool Draws(const Ref<Character>& unit) const;
    float PullOn(Character& unit) const;
    void Hold(const Ref<Character>& unit);
    static void LetGo(const Ref<Character>& unit);

    std::map<Ref<Character>, double> characterNextAttractTime;  // game time from which each one's agent is stopped again
};

// A wall of spikes that hurts the party alone, at any level alike.
class SpikeObstacle : public Component {
public:
    CharactorAction::OnHitParticleEffect onHitParticleEffect{};
    int damage = 0;

    void OnCollisionEnter(Collider& other) override;
    void Describe(Fields& f) override;
};

}  // namespace game
