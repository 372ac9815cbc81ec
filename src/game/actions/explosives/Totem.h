#pragma once

#include <memory>
#include <vector>

#include "game/actions/projectiles/Projectile.h"

namespace game {

class Buff;

// A placed zone whose buff the units inside it hold. It ends by its time, whatever becomes of its owner.
class Totem : public Projectile {
public:
    float remainTime = 10;       // seconds
    bool activeForever = false;  // for as long as its owner is there
    std::shared_ptr<Buff> buff;
    float buffRemainTimeAfterExit = 0;  // seconds
    bool buffAddToOpponent = false;     // instead of to its owner's side
    bool ignoreBoss = false;
    bool excludeSelf = false;     // its owner
    bool usePooling = true;       // otherwise its end only switches it off
    Ref<Object> destroyFXPrefab;  // template

    double calculateRemainTime = 0;                   // game time of its end
    OrderedMap<Ref<Character>, int> buffedCharParts;  // who is inside, and with how many colliders

    static void GiveAgain(Character& unit, const std::string& buffName);  // by all zones that it is in, once that name is free

    virtual void ResetRemainTime(float additionalTotemTime);  // its time begins anew, longer by these seconds

    void Init(const Ref<CharactorAction>& action) override;
    Routine HideSelf() override;  // for when its owner has gone
    void Hide() override;

    void OnCreate() override;
    void OnUpdate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

protected:
    void End();
    void ReleaseAll(float secondsLeft);  // of the buff, for all who are inside

private:
    void TakeBuff(const std::shared_ptr<Buff>& stronger);
    Ref<Character> UnitOf(Collider& other) const;  // none for whom it doesn't concern
    void Release(const Ref<Character>& unit, float secondsLeft);
    void LeaveOwner();

    std::shared_ptr<Buff> authoredBuff;
};

// Switches on a totem that its unit carries.
class ActivateTotem : public CharactorAction {
public:
    Ref<Totem> totem;
    std::shared_ptr<Buff> overrideTotemBuff;

    using CharactorAction::Cast;
    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

// A totem that makes those who come near attack a stand-in.
class TotemTaunt : public Totem {
public:
    static inline std::vector<Ref<Character>> TauntedCharacter;  // by any such totem

    Ref<Character> m_character;  // the stand-in
    int m_detectLayer = CharactorAction::ENEMY_MASK;
    bool DeathAsMinion = false;  // the stand-in dies at the end; otherwise it goes back to the pool
    float TauntInterval = 1;     // seconds

    void RefreshRemainTime();  // reads what the hero's equipment adds
    void TauntTarget(const Ref<Character>& unit);
    void Taunt();
    void DestroySelf() { End(); }

    void ResetRemainTime(float additionalTotemTime) override;
    void Hide() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f) override;

private:
    float additionalRemainTime = 0;  // seconds
    double TauntTimer = 0;           // game time of the last taunt
};

}  // namespace game
