#pragma once

#include "engine/motion/Tween.h"
#include "game/actions/melee/MeleeAOEAttack.h"

namespace game {

class ActionManager;
class PuppetSkillSystem;
class SummonController;

// Swings a puppet once around its master, then hits all within that circle: the wider, the harder.
class MeleeAOEAttackWithSummon : public MeleeAOEAttack {
public:
    Ref<SummonController> summonController;
    float baseActionValue = 0;    // factor on the value with the puppet at hand
    float DistanceDamage = 0.5f;  // share that is added at `maxDistance`
    float maxDistance = 12;       // metres

    void ActionBeforeCast() override;
    void Cast(const Ref<Character>& target) override;
    void OnDisable() override;
    void Describe(Fields& f) override;

private:
    Ref<ActionManager> PickPuppet();  // none without one that has a PuppetSkillSystem
    void Swing(const Ref<ActionManager>& puppet, const Ref<Character>& target);
    void LetGo();

    Ref<PuppetSkillSystem> puppetSkillSystem;
    Ref<ActionManager> swung;
    glm::vec3 Opos{0};  // where that one stood before
    Tween swing;
};

}  // namespace game
