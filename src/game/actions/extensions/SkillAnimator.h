#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"

namespace game {

class ActionManager;
class CharactorAction;

// On a thing of a skill that has an animator of its own: what the events of its clips call.
class AnimatedSkill : public Component {
public:
    Ref<Animator> animator;  // none: the one on its object

    void Trigger(const std::string& trigger);
    void ResetPosition();  // to the world's origin

    void OnCreate() override;
    void Describe(Fields& f) override;
};

// Its clips cast one action.
class SkillAnimator : public AnimatedSkill {
public:
    Ref<CharactorAction> charactorAction;  // none: the nearest above

    void Cast();

    void Describe(Fields& f) override;
};

// Its clips cast several actions: in turn or by chance, and the last one by its number alone.
class MultiSkillAnimator : public AnimatedSkill {
public:
    std::vector<Ref<CharactorAction>> charactorAction;
    int Count = 0;  // the next in turn; the animator's "Count" follows it

    void RealCast(int index);
    void CountCast();
    void ResetCountCast(int index);
    void RandomCast();

    void Describe(Fields& f) override;

private:
    void SetCount(int count);
};

// On a part of a unit that moves and turns by itself. It does nothing while it or its animator is switched off.
class SubAnimator : public Component {
public:
    Ref<Animator> animator;
    Ref<ActionManager> actionManager;

    void Trigger(const std::string& trigger);
    void Cast(int index);
    void LookUpdate(float rotationSpeed);  // towards the unit's target: degrees a call; 999 turns at once

    void Describe(Fields& f) override;

private:
    bool IsSwitchedOn() const;
};

}  // namespace game
