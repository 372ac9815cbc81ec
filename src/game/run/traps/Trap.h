#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

class AdditionalPassiveSkill;
class Character;
class Hero;

// A hazard of a map, whose damage grows with the level. Bombs answer to a hero's trigger, contact traps to plates and timers; the
// other way only rolls their passives.
class Trap : public Component {
public:
    using PassiveRef = std::shared_ptr<AdditionalPassiveSkill>;

    Ref<Object> modelTrans;
    float attack = 0;  // at level 0
    float repel = 0;
    PassiveRef passiveSkillforHero, passiveSkillforEnemy;  // may be none

    bool isActived = false;  // counts down, explodes or hurts
    bool isAuto = false;     // a timer drives it; "auto" in content
    float damage = 0;
    std::vector<PassiveRef> passivesforHero, passivesforEnemy;  // rolled at the last trigger

    virtual void Init();  // arms it
    virtual void OnTrigger() { CheckTriggeredPassive(); }
    virtual void OnTrigger(const Ref<Hero>& /*character*/) { CheckTriggeredPassive(); }
    virtual void CheckTriggeredPassive();
    virtual void ApplyPassives(const Ref<Character>& target);

    void OnStart() override { Init(); }
    void Describe(Fields& f) override;

private:
    void PreparePassive(const PassiveRef& passive) const;
    // Lightning and skills leave the list when they have fired: they reach one unit for each roll.
    void ApplyingPassivesList(std::vector<PassiveRef>& passives, const Ref<Character>& target) const;
};

}  // namespace game
