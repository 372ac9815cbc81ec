#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"
#include "game/actions/summons/SummonSpell.h"

namespace game {

class ActionSituation;
class IDamagable;

// Hears of what the action beside it does.
class ActionExtention : public Component {
public:
    Ref<CharactorAction> charactorAction;  // none: the one on its object

    virtual void Init() {}
    virtual void beforeDamaged(const Ref<IDamagable>& /*target*/) {}
    virtual void OnTrigger();
    virtual void OnCast();
    virtual void OnDestory();  // hears no more

    void OnStart() override;
    void OnDestroy() override { OnDestory(); }
    void Describe(Fields& f) override;

private:
    int hitListener = 0, triggerListener = 0, castListener = 0;
};

// Moves the action, at its own height, to where it shall start from, as it is cast.
class ActionExtention_SetStartPoint : public ActionExtention {
public:
    SummonSpell::SummonPosition startPoint = SummonSpell::SummonPosition::Target;
    float errorRadius = 3;  // metres of spread

    void OnCast() override;
    void Describe(Fields& f) override;

private:
    glm::vec3 StartPlace();
};

// Lets a skill be used several times in a row before its cooldown runs. Bind `Cast` to the action's `onCast`.
class ActionMuiltChange : public Component {
public:
    int MaxCharage = 3;
    std::vector<Ref<Object>> charageParitcule;  // a marker for each charge
    Ref<CharactorAction> charactorAction;       // none: the one on its object

    int charage = 0;  // left

    void Cast();
    void SetParticule();

    void OnStart() override;
    void Describe(Fields& f) override;
};

}  // namespace game
