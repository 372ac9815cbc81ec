#pragma once

#include "engine/motion/Tween.h"
#include "game/Prelude.h"

namespace game {

class Hero;

// A hero's skill points and their bar. It decides whether a tap or a hold becomes a skill.
class SkillSystem : public Component {
public:
    Ref<Hero> hero;
    float currSP = 0;
    float maxSP = 0;
    float skillRequireSP = 0;  // of the tap skill
    bool canCastWithoutTarget = false;
    bool isUsingSkill = false;  // until a state of the hero's animator calls EndSkill
    bool StopAddSP = false;
    bool firesAlways = false;    // whatever the target and the game's state say; for a bench
    bool isUnlimitedSP = false;  // skills cost nothing, and taps don't cancel them
    bool cannotCancelSkill = false;
    float usedSP = 0;  // by the skill that was asked for last

    virtual void Init(const Ref<Hero>& hero);
    virtual void UpdateSkillPanel(float amount);
    virtual void UpdateSPBarView();

    // --- Skills ---
    void TryUsingSkill();          // a tap: fires the tap skills, or cancels the one that runs
    bool TryHoldSkill(bool hold);  // true: the hold skills were asked for; `hold` false is the release
    void CancelSkill();
    void EndSkill();

    // --- Points ---
    virtual void AddSP(float amount);  // not while a skill is used
    virtual void AddSPByAtk(float amount, float bonusRate, bool fixedAmount);
    // False: there is too little, and the skill is cancelled. A negative amount fills the bar.
    bool ReduceSPByAnimation(float amount, float time, bool forceReduce, bool StopAddSpWithinPeriod);
    void CheckSPLargerApplyBuff();

    void Describe(Fields& f) override;

protected:
    Ref<Object> TakeOver(const Ref<Hero>& owner);  // answers its SP bar, put into place; none without one

private:
    bool CanAffordSkill() const;
    void ShowRefusal();
    void SetSP(float value, float seconds);

    Ref<Image> SPBarFill;
    Ref<Image> SPRemainAfterSkillFill;
    Tween SPDropTweener;
    Tween ColorTween;  // the blink while the skill can be paid
    Tween refusal;
    glm::vec4 spOldColor{1};     // of the bar
    bool skillCanceled = false;  // until the skill ends
};

}  // namespace game
