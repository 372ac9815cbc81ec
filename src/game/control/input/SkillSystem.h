#pragma once

#include "engine/motion/Tween.h"
#include "game/Prelude.h"

namespace engine {
class Image;
}

namespace game {

class Hero;

// A hero's skill points and their bar.
class SkillSystem : public Component {
public:
    Ref<Hero> hero;
    float currSP = 0;
    float maxSP = 0;
    float skillRequireSP = 0;  // of the tap skill
    bool canCastWithoutTarget = false;
    bool isUsingSkill = false;
    bool StopAddSP = false;
    bool isUnlimitedSP = false;
    bool cannotCancelSkill = false;
    float usedSP = 0;  // since the last hold

    virtual void Init(const Ref<Hero>& hero);
    virtual void UpdateSkillPanel(float amount);
    virtual void UpdateSPBarView();
    virtual void AddSP(float amount);  // not while a skill is used
    virtual void AddSPByAtk(float amount, float bonusRate, bool fixedAmount);
    // False: there is too little, and the skill is cancelled. A negative amount fills the bar.
    bool ReduceSPByAnimation(float amount, float time, bool forceReduce, bool StopAddSpWithinPeriod);
    void CheckSPLargerApplyBuff();
    void CancelSkill();
    void EndSkill();

    void Describe(Fields& f) override;

private:
    void SetSP(float value, float seconds);

    Ref<Image> SPBarFill;
    Ref<Image> SPRemainAfterSkillFill;
    Tween SPDropTweener;
    Tween blink;
    glm::vec4 ownColour{1};      // of the bar
    bool skillCanceled = false;  // until the skill ends
};

}  // namespace game
