#include "game/control/input/SkillSystem.h"

#include "engine/motion/Animator.h"
#include "engine/sound/Haptics.h"
#include "engine/text/Numbers.h"
#include "engine/views/layout/Rect.h"
#include "engine/views/widgets/Image.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Hero.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/control/input/InputController.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(SkillSystem);

// --- The bar ---

Ref<Object> SkillSystem::TakeOver(const Ref<Hero>& owner) {
    hero = owner;
    currSP = 0;
    maxSP = static_cast<float>(hero->SPMax);
    hero->skillSystem = this;
    const Ref<Object> bar = hero->HPBarRect ? hero->HPBarRect->object->Child("SPBar") : nullptr;
    if (bar) bar->GetComponent<Rect>()->SetPosition({0, hero->HPBarYOffset + 85});
    return bar;
}

void SkillSystem::Init(const Ref<Hero>& owner) {
    const Ref<Object> bar = TakeOver(owner);
    hero->InitProperty(BuffType::SPRate, 1);
    StopAddSP = false;
    if (!bar) return;
    SPBarFill = bar->Child("fill")->GetComponent<Image>();
    SPRemainAfterSkillFill = bar->Child("remain")->GetComponent<Image>();
    SPBarFill->fill = SPRemainAfterSkillFill->fill = 0;
    spOldColor = SPBarFill->color;
}

void SkillSystem::UpdateSkillPanel(float amount) {
    skillRequireSP = amount;
    if (!isUsingSkill) UpdateSPBarView();
}

void SkillSystem::UpdateSPBarView() {
    constexpr glm::vec4 YELLOW{1, 0.92156863f, 0.015686275f, 1};
    if (!SPBarFill) return;
    const bool canPay = skillRequireSP > 0 && skillRequireSP <= currSP;
    SPRemainAfterSkillFill->fill = canPay ? (currSP - skillRequireSP) / maxSP : 0;
    if (canPay == bool(ColorTween)) return;
    ColorTween.Kill();
    SPBarFill->color = spOldColor;
    if (canPay) ColorTween = Tween::Color(SPBarFill, YELLOW, 0.5f).Loop(-1, /*thereAndBack=*/true);
}

// --- Skills ---

bool SkillSystem::CanAffordSkill() const {
    return currSP >= skillRequireSP && GameManager::instance->currGameState == GameManager::GameState::Playing;
}

void SkillSystem::TryUsingSkill() {
    if (skillCanceled || !hero || !hero->charAnim || hero->isDying) return;
    if (isUsingSkill) {
        if (!cannotCancelSkill && !isUnlimitedSP) CancelSkill();
        return;
    }
    const bool isAimed = canCastWithoutTarget || hero->currTarget;
    if (!firesAlways && !(CanAffordSkill() && isAimed)) return ShowRefusal();
    usedSP = 0;
    hero->charAnim->ResetTrigger("CancelSkill");
    hero->actionManager->TriggerOnClickAction();
}

bool SkillSystem::TryHoldSkill(bool hold) {
    if (skillCanceled) return false;
    if (!hold) {
        CancelSkill();
        return false;
    }
    if (!firesAlways && !CanAffordSkill()) return false;
    if (!hero || !hero->charAnim || hero->isDying) return true;
    hero->charAnim->ResetTrigger("CancelSkill");
    hero->actionManager->TriggerOnHoldAction();
    usedSP = 0;
    return true;
}

// The bar shakes and flashes: it holds too little, or nobody is in reach.
void SkillSystem::ShowRefusal() {
    constexpr glm::vec4 FLASH{1, 0.85f, 0.4f, 1};
    constexpr float SECONDS = 0.3f;
    if (!SPBarFill || !hero->isLeader || refusal || GameManager::instance->currGameState != GameManager::GameState::Playing) return;
    const Ref<Object> bar = SPBarFill->object->Parent();
    const Ref<Image> frame = bar->GetComponent<Image>();
    refusal = Tween::PunchRotation(bar, {0, 0, 7}, SECONDS, 14);
    Tween::PunchScale(bar, {0.15f, 0.9f, 0}, SECONDS, 3, /*elasticity=*/0);
    Tween::Value<glm::vec4>(frame, FLASH, frame->color, SECONDS, [frame](const glm::vec4& colour) { frame->color = colour; });
}

void SkillSystem::CancelSkill() {
    if (isUsingSkill) skillCanceled = true;
    if (hero && hero->charAnim) hero->charAnim->SetTrigger("CancelSkill");
}

void SkillSystem::EndSkill() {
    if (!isUsingSkill) return;
    isUsingSkill = skillCanceled = false;
    if (hero && hero->isLeader && InputController::instance) InputController::instance->OnHoldSkillEndHandle();
    UpdateSPBarView();
}

// --- Points ---

void SkillSystem::SetSP(float value, float seconds) {
    currSP = value;
    SPDropTweener.Kill();
    const float share = maxSP > 0 ? currSP / maxSP : 0;
    if (SPBarFill && seconds > 0) SPDropTweener = Tween::Fill(SPBarFill, share, seconds);
    else if (SPBarFill) SPBarFill->fill = share;
    CheckSPLargerApplyBuff();
}

void SkillSystem::AddSP(float amount) {
    if (isUsingSkill || StopAddSP || (amount > 0 && currSP >= maxSP) || (amount < 0 && currSP <= 0)) return;
    SetSP(std::clamp(currSP + amount, 0.f, maxSP), 0);
    UpdateSPBarView();
}

void SkillSystem::AddSPByAtk(float amount, float bonusRate, bool fixedAmount) {
    if (isUsingSkill || StopAddSP || currSP >= maxSP) return;
    const float rate = fixedAmount ? 1 : hero->Final(BuffType::SPRate) * bonusRate;
    AddSP(std::pow(std::max(amount, 0.f), 0.28f) * 34 * rate);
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
        const float share = currSP / maxSP;
        const bool isOn = share >= passive->effectValue;
        if (!buff || isOn == hero->CheckContainBuff(buff)) continue;
        Log::Info("~~~ " + buff->buffName + (isOn ? " on" : " off") + " at SP " + ToText(share));
        if (isOn) hero->SetUpBuff(buff, nullptr, 0, /*forceStack=*/false, /*skipBasicRecalculate=*/false);
        else hero->RemoveBuff(buff, /*skipVisualRemove=*/false);
    }
}

void SkillSystem::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(cannotCancelSkill, isUnlimitedSP);
    CALLS(EndSkill, CancelSkill, AddSP);
}

}  // namespace game
