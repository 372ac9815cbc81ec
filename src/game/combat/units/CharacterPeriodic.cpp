// What buffs do to a unit over time, and the passives that it holds through them.
#include "engine/navigation/Agent.h"
#include "engine/text/Numbers.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/buffs/PeriodicImmunity.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/combat/extentions/DamageExtention.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/control/input/ComboPanel.h"
#include "game/control/input/SkillSystem.h"

namespace game {

void Character::CheckHealPeriod() {
    if (held.empty()) return;
    HealPeriodically();
    GainSPPeriodically();
    BecomeImmunePeriodically();
    ApplyBuffsPeriodically();
    StackByWalking();
    ApplyNonAttackBuffs();
    EndAttackStreaks();
}

void Character::HealPeriodically() {
    if (antiHealing) return;
    EachDue(BuffType::PeriodHeal, [this](const BuffRef& buff, BuffEffect& effect) {
        if (isDying) return;
        effect.next = Time::now + buff->healHPPeriod;
        const bool byHP = buff->isHealByHPPercentage;
        // Two rings of a kind share their buff, and its beat.
        const auto times = static_cast<float>(std::max<std::ptrdiff_t>(std::ranges::count(ListFor(*buff), buff), 1));
        const float share = buff->GetTypeValue(BuffType::PeriodHeal) * times, value = effect.value * times;
        if (share <= 0) {
            const float damage = byHP ? selfBaseProperties.GetTypeValue(BuffType::MaxHP) * -share : -value;
            ITakeDamage(Ref<CharactorAction>(effect.action), damage, DamageKind::Pure, 0, !buff->isHealHideText, buff->ignoreImmune);
        } else if (!antiPositiveHealing) {
            Heal(byHP ? Final(BuffType::MaxHP) * share : value, /*byPotion=*/false, !buff->isHealHideText, /*healLink=*/true,
                 /*triggerOnHealAction=*/true);
        }
    });
}

void Character::GainSPPeriodically() {
    if (!skillSystem) return;
    EachDue(BuffType::KeepGainingSP, [this](const BuffRef& buff, BuffEffect& effect) {
        effect.next = Time::now + buff->keepGainingSPPeriod;
        skillSystem->AddSP(buff->GetTypeValue(BuffType::KeepGainingSP) * skillSystem->maxSP);
    });
}

void Character::BecomeImmunePeriodically() {
    EachDue(BuffType::Immune, [this](const BuffRef& buff, BuffEffect& effect) {
        const std::optional<float> seconds = SwitchImmunity(*buff, effect);
        if (seconds) immuneTimer = std::max(immuneTimer, *seconds);
        ShowImmunity(*buff, seconds.has_value());
    });
}

void Character::ShowImmunity(const Buff& buff, bool isOn) {
    if (!stateEffectControl) return;
    constexpr BuffVisualEffect LOOK = BuffVisualEffect::ImmuneBuff;
    const std::string& key = buff.visualEffectAdditionalKey;
    if (isOn) stateEffectControl->DisplayEffect(LOOK, key, /*particleStopWithoutRemove=*/false);
    else stateEffectControl->HideEffect(LOOK, key, /*particleStopWithoutRemove=*/false);
}

void Character::ApplyBuffsPeriodically() {
    EachDue(BuffType::PeriodApplyBuffCooldownDuration, [this](const BuffRef& buff, BuffEffect& effect) {
        effect.next = Time::now + buff->GetTypeValue(BuffType::PeriodApplyBuffCooldownDuration);
        const AdditionalPassiveSkill& passive = *buff->passiveSkill;
        SetUpBuff(passive.appliedDebuff, nullptr, passive.effectTime, passive.appliedDebuff->forceStack, /*skipBasicRecalculate=*/false);
    });
}

std::vector<Character::BuffRef> Character::StackedByWalking() const {
    std::vector<BuffRef> found;
    for (const auto& [buff, record] : held)
        if (record.stacks && buff->stackWithDistance) found.push_back(buff);
    return found;
}

void Character::StackByWalking() {
    if (held.empty() || !agent || !agent->IsActive() || agent->velocity == glm::vec3(0)) return;
    const std::vector<BuffRef> stacking = StackedByWalking();
    if (stacking.empty()) return;
    const float before = movedDistanceBeforeAttack;
    movedDistanceBeforeAttack += glm::length(agent->velocity) * Time::delta;
    for (const BuffRef& buff : stacking) {
        if (IsTimed(buff)) {  // walking ends the decay
            held[buff].ends = NEVER;
            held[buff].drops = 0;
        }
        if (std::floor(movedDistanceBeforeAttack) > std::floor(before))
            SetUpBuff(buff, nullptr, 0, buff->forceStack, /*skipBasicRecalculate=*/false);
    }
}

void Character::ApplyNonAttackBuffs() {
    EachDue(BuffType::NonAttackApplyBuffDuration, [this](const BuffRef& buff, BuffEffect& effect) {
        const BuffRef applied = buff->passiveSkill->appliedDebuff;
        if (effect.next < Time::now) {
            const bool isGiven = effect.ends < NEVER;  // it outlasted the wait for the next one
            effect.ends = -1;
            effect.next = NEVER;
            if (!isGiven) SetUpBuff(applied, nullptr, 0, applied->forceStack, /*skipBasicRecalculate=*/false);
        } else {
            effect.ends = NEVER;
            effect.next = Time::now + buff->GetTypeValue(BuffType::NonAttackApplyBuffDuration);
            RemoveBuff(applied, /*skipVisualRemove=*/false);
        }
    });
}

void Character::EndAttackStreaks() {
    EachDue(BuffType::KeepAttackApplyBuffDuration, [this](const BuffRef& buff, BuffEffect& effect) {
        effect.ends = NEVER;
        if (const int gained = std::exchange(effect.gained, 0); gained > 0)
            RemoveStackBuff(buff->passiveSkill->appliedDebuff, gained, /*removeAllStack=*/true);
    });
}

void Character::UpdateNonAttackTimer(bool isSkill) {
    std::vector<BuffRef> gaining;
    for (auto& [buff, record] : held) {
        for (auto& [type, effect] : record.effects) {
            if (type == BuffType::NonAttackApplyBuffDuration) {
                if (effect.ends < 0) effect.ends = Time::now + buff->passiveSkill->effectTime;
                effect.next = Time::now + buff->GetTypeValue(type);
            } else if (type == BuffType::KeepAttackApplyBuffDuration) {
                effect.ends = Time::now + buff->GetTypeValue(type);
                if (isSkill || effect.gained >= RoundToInt(buff->passiveSkill->effectValue)) continue;
                ++effect.gained;
                gaining.push_back(buff->passiveSkill->appliedDebuff);
            }
        }
    }
    for (const BuffRef& buff : gaining) SetUpBuffCore(buff, nullptr, /*skipBasicRecalculate=*/false);

    movedDistanceBeforeAttack = 0;
    for (const BuffRef& buff : StackedByWalking()) {
        const int stacks = StacksOf(buff).value_or(0);
        if (stacks <= 0) continue;
        if (buff->stackWithDistanceDecayTime <= 0) {
            RemoveStackBuff(buff, stacks, /*removeAllStack=*/true);
            held[buff].stacks = 0;
        } else if (!IsTimed(buff)) {
            held[buff].ends = Time::now + buff->stackWithDistanceDecayDelay;
        }
    }
}

// --- Held passives ---

void Character::ApplyPassiveSkillEffect(const PassiveRef& skill, bool isAdd) {
    using Type = AdditionalPassiveSkill::Type;
    if (skill->type == Type::Execute) {
        const std::pair<float, bool> entry{skill->effectValue, skill->BossImmune};
        if (isAdd) executeList.push_back(entry);
        else if (const auto found = std::find(executeList.begin(), executeList.end(), entry); found != executeList.end())
            executeList.erase(found);
        UpdateExecuteRates();
        return;
    }
    if (skill->type != Type::Adrenaline && skill->type != Type::SPLargerApplyBuff) return;
    std::vector<PassiveRef>& held = skill->type == Type::Adrenaline ? adrenalines : SPLargerApplyBuffs;
    if (isAdd) {
        held.push_back(skill);
        if (skill->type == Type::Adrenaline) CheckAdrenalines();
        else if (skillSystem) skillSystem->CheckSPLargerApplyBuff();
        return;
    }
    if (const auto found = std::find(held.begin(), held.end(), skill); found != held.end()) held.erase(found);
    if (std::find(held.begin(), held.end(), skill) != held.end() || !skill->appliedDebuff) return;
    if (CheckContainBuff(skill->appliedDebuff)) RemoveBuff(skill->appliedDebuff, /*skipVisualRemove=*/false);
    if (skill->AdrenalineTeamBuff && group) group->RemoveGroupBuff(skill->appliedDebuff);
}

void Character::UpdateExecuteRates() {
    executeRate = bossExecuteRate = 0;
    for (const auto& [rate, sparesBosses] : executeList) {
        executeRate = std::max(executeRate, rate);
        if (!sparesBosses) bossExecuteRate = std::max(bossExecuteRate, rate);
    }
}

void Character::CheckAdrenalines() {
    for (const Ref<DamageExtention>& extension : std::vector(damageExtention))
        if (extension && extension->Enabled()) extension->OnHealthChange();
    using Status = ActionSituation::ConditionStatusTarget;
    if (isLeader && group) {
        group->CheckLeaderStatusBuff(AdditionalPassiveSkill::Type::Adrenaline);
        group->CheckLeaderStatusTriggerAction(Status::HP, BuffType::None);
    }
    if (actionManager) actionManager->CheckCharacterStatus(ActionSituation::Condition::SelfStatus, Status::HP, BuffType::None);

    if (isCheckingPassives) return;
    isCheckingPassives = true;
    const std::shared_ptr<void> end(nullptr, [this](void*) { isCheckingPassives = false; });
    for (const PassiveRef& passive : std::vector(adrenalines)) {
        const BuffRef& buff = passive->appliedDebuff;
        if (!buff) continue;
        const bool isOn = HP / Final(BuffType::MaxHP) <= passive->effectValue;
        if (passive->AdrenalineTeamBuff) {
            if (group) group->HoldBuff(buff, isOn);
        } else if (isOn != CheckContainBuff(buff)) {
            if (isOn) SetUpBuff(buff, nullptr, 0, buff->forceStack, /*skipBasicRecalculate=*/false);
            else RemoveBuff(buff, /*skipVisualRemove=*/false);
        }
    }
}

void Character::AttackAddSP(float rate, bool fixedAmount) {
    if (rate >= 0 && skillSystem) skillSystem->AddSPByAtk(rate, ComboPanel::CurrBuffSPRate * Final(BuffType::ComboSPBuff) + 1, fixedAmount);
}

}  // namespace game
