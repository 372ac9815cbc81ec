#include "game/control/input/SkillSystem.h"

#include "engine/motion/Animator.h"
#include "engine/sound/Haptics.h"
#include "engine/views/layout/Rect.h"
#include "engine/views/widgets/Image.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Hero.h"
#include "game/control/groups/CharacterGroup.h"

namespace game {

REGISTER(SkillSystem);

void SkillSystem::Init(const Ref<Hero>& owner) {
    hero = owner;
    currSP = 0;
    maxSP = static_cast<float>(hero->SPMax);
    hero->InitProperty(BuffType::SPRate, 1);
    hero->skillSystem = this;
    StopAddSP = false;
    const Ref<Object> bar = hero->HPBarRect ? hero->HPBarRect->object->Child(0) : nullptr;
    if (!bar || bar->ChildCount() < 2) return;
    if (const Ref<Rect> rect = bar->GetComponent<Rect>()) rect->SetPosition({0, hero->HPBarYOffset + 85});
    SPBarFill = bar->Child(0)->GetComponent<Image>();
    SPRemainAfterSkillFill = bar->Child(1)->GetComponent<Image>();
    SPBarFill->fill = SPRemainAfterSkillFill->fill = 0;
    ownColour = SPBarFill->color;
}

void SkillSystem::UpdateSkillPanel(float amount) {
    skillRequireSP = amount;
    if (!isUsingSkill) UpdateSPBarView();
}

// Blinks as long as the skill can be paid.
void SkillSystem::UpdateSPBarView() {
    constexpr glm::vec4 YELLOW{1, 0.92156863f, 0.015686275f, 1};
    if (!SPBarFill) return;
    const bool canPay = skillRequireSP > 0 && skillRequireSP <= currSP;
    SPRemainAfterSkillFill->fill = canPay ? (currSP - skillRequireSP) / maxSP : 0;
    if (canPay == bool(blink)) return;
    blink.Kill();
    SPBarFill->color = ownColour;
    if (canPay) blink = Tween::Color(SPBarFill, YELLOW, 0.5f).Loop(-1, true);
}

void SkillSystem::SetSP(float value, float seconds) {
    currSP = value;
    SPDropTweener.Kill();
    if (SPBarFill) SPDropTweener = Tween::Fill(SPBarFill, maxSP > 0 ? currSP / maxSP : 0, seconds);
    CheckSPLargerApplyBuff();
}

void SkillSystem::AddSP(float amount) {
    if (isUsingSkill || StopAddSP || (amount > 0 && currSP >= maxSP) || (amount < 0 && currSP <= 0)) return;
    SetSP(std::clamp(currSP + amount, 0.f, maxSP), 0);
    UpdateSPBarView();
}

void SkillSystem::AddSPByAtk(float amount, float bonusRate, bool fixedAmount) {
    if (isUsingSkill || StopAddSP || currSP >= maxSP) return;
    AddSP(std::pow(amount, 0.28f) * 34 * (fixedAmount ? 1 : hero->Final(BuffType::SPRate) * bonusRate));
}

bool SkillSystem::ReduceSPByAnimation(float amount, float time, bool forceReduce, bool StopAddSpWithinPeriod) {
    if (isUnlimitedSP) return true;
    const bool canPay = amount <= currSP;
    if (!canPay && !forceReduce) {
        if (StopAddSpWithinPeriod) StopAddSP = false;
        CancelSkill();
        return false;
    }
    if (canPay && StopAddSpWithinPeriod) StopAddSP = true;
    usedSP += amount;
    Haptics::Emphasis(amount / 15, 1);
    SetSP(canPay ? std::min(maxSP, currSP - amount) : 0, time);
    return true;
}

void SkillSystem::CancelSkill() {
    if (isUsingSkill) skillCanceled = true;
    if (hero && hero->charAnim) hero->charAnim->SetTrigger("CancelSkill");
}

void SkillSystem::EndSkill() {
    if (!isUsingSkill) return;
    isUsingSkill = skillCanceled = false;
    UpdateSPBarView();
}

void SkillSystem::CheckSPLargerApplyBuff() {
    if (!hero) return;
    using Status = ActionSituation::ConditionStatusTarget;
    if (hero->isLeader && hero->group) {
        hero->group->CheckLeaderStatusBuff(AdditionalPassiveSkill::Type::SPLargerApplyBuff);
        hero->group->CheckLeaderStatusTriggerAction(Status::SP, BuffType::None);
    }
    if (hero->actionManager) hero->actionManager->CheckCharacterStatus(ActionSituation::Condition::SelfStatus, Status::SP, BuffType::None);
    for (const auto& passive : std::vector(hero->SPLargerApplyBuffs)) {
        const std::shared_ptr<Buff>& buff = passive->appliedDebuff;
        const bool isOn = currSP / maxSP >= passive->effectValue;
        if (!buff || isOn == hero->CheckContainBuff(buff)) continue;
        if (isOn) hero->SetUpBuff(buff, nullptr, 0, false, false);
        else hero->RemoveBuff(buff, false);
    }
}

void SkillSystem::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(cannotCancelSkill);
    CALLS(EndSkill);
}

}  // namespace game
