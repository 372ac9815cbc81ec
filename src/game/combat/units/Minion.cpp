#include "game/combat/units/Minion.h"

#include "engine/views/widgets/Image.h"
#include "game/actions/buffs/AddBuff.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/explosives/ExplodeArrow.h"
#include "game/actions/explosives/Totem.h"
#include "game/actions/moves/DashAttack.h"
#include "game/actions/range/RangeAttack.h"
#include "game/actions/summons/SummonSpell.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/HpBar.h"
#include "game/combat/extentions/DamageReductionShield.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/flow/QuestManager.h"

namespace game {

REGISTER(Minion);
REGISTER(DecorationMinion);

// --- Passives that grow with its level ---

void Minion::InitPassive(int level) {
    const std::shared_ptr<MinionScriptData> row = PartyManager::instance->minionDatabase->datas[ID];
    if (!row || row->passives.empty()) return;
    minionPassives = row->Clone()->passives;
    for (MinionPassive& passive : minionPassives) {
        ApplyPassiveLevel(passive, level);
        if (passive.skillBuff && passive.skillBuff->buff) passive.skillBuff->buff->Init(passive, level);
    }
}

void Minion::ApplyPassiveLevel(MinionPassive& passive, int level) {
    const float gain = passive.skillIncreaseRate * static_cast<float>(level);
    const Ref<CharactorAction> special = actionManager ? actionManager->minionSpecialAttack : nullptr;
    switch (passive.skillType) {
        case MinionSkillType::DropRate: passive.skillBuff->dropItemRate += gain; break;
        case MinionSkillType::InGameExp: passive.skillBuff->inGameExpBonusRate += gain; break;
        case MinionSkillType::AttackRandomDebuff: passive.skillBuff->buff->passiveSkill->passivePercentage += gain; break;
        case MinionSkillType::SummonTotem:
            if (const Ref<SummonSpell> spell = special.As<SummonSpell>()) spell->additionalTotemTime = gain;
            break;
        case MinionSkillType::SpecialAttack: RaiseSpecialAttack(gain); break;
        case MinionSkillType::ActiveBuff: RaiseActiveBuff(passive, level); break;
        case MinionSkillType::SummonStrongerTotem: RaiseTotem(passive, level); break;
        case MinionSkillType::AttackRandomTrigger:
        case MinionSkillType::AttackCount:
            if (actionManager) actionManager->specialAtkProb = passive.skillBaseValue + gain;
            break;
        case MinionSkillType::ActionCoolDown:
            if (!actionManager || !special) break;
            for (const auto& situation : actionManager->actions)
                if (situation && situation->action == special) {
                    situation->CDTime += gain;
                    break;
                }
            break;
        case MinionSkillType::SummonStrongerReductionShield: RaiseReductionShield(passive.skillBaseValue + gain); break;
        default: break;
    }
}

void Minion::RaiseSpecialAttack(float gain) {
    const Ref<CharactorAction> special = actionManager ? actionManager->minionSpecialAttack : nullptr;
    if (const Ref<SingleActionRateAction> single = special.As<SingleActionRateAction>()) {
        if (const Ref<BurstRangeAttack> burst = special.As<BurstRangeAttack>()) {
            gain /= static_cast<float>(burst->shootPerOnce);
        } else if (const Ref<RangeAttack> range = special.As<RangeAttack>(); range && range->bulletPrefab) {
            if (const Ref<ExplodeArrow> arrow = range->bulletPrefab->GetComponentInChildren<ExplodeArrow>())
                gain /= static_cast<float>(arrow->DamageCount);
        }
        single->singleActionRate += gain;
    } else if (const Ref<DashAttack> dash = special.As<DashAttack>()) {
        dash->damageRange.damageRate += gain;
        for (DamageRange& range : dash->damageRanges) range.damageRate += gain;
    }
}

void Minion::RaiseActiveBuff(const MinionPassive& passive, int level) {
    if (!actionManager) return;
    Ref<AddBuff> giver;
    const auto& actions = actionManager->actions;
    const int index = passive.activeBuffApplyActionIndex;
    if (index >= 0 && index < static_cast<int>(actions.size())) giver = actions[index]->action.As<AddBuff>();
    for (std::size_t i = 0; index < 0 && !giver && i < actions.size(); ++i) giver = actions[i]->action.As<AddBuff>();
    if (!giver || !giver->buffScriptObject) return;
    giver->buffScriptObject = giver->buffScriptObject->Clone();
    giver->buffScriptObject->buff->Init(passive, level);
}

void Minion::RaiseTotem(const MinionPassive& passive, int level) {
    const Ref<CharactorAction> special = actionManager ? actionManager->minionSpecialAttack : nullptr;
    const Ref<SummonSpell> spell = special.As<SummonSpell>();
    const Ref<ActivateTotem> activation = special.As<ActivateTotem>();
    Ref<Totem> totem;
    if (spell && spell->summonTargetPrefab) totem = spell->summonTargetPrefab->GetComponentInChildren<Totem>();
    if (activation) totem = activation->totem;
    if (!totem || !totem->buff) return;
    const std::shared_ptr<Buff> stronger = Buff::DeepCopyBuff(*totem->buff);
    stronger->Init(passive, level);
    if (spell) spell->overrideTotemBuff = stronger;
    else activation->overrideTotemBuff = stronger;
}

void Minion::RaiseReductionShield(float share) {
    const Ref<SummonSpell> spell = actionManager ? actionManager->minionSpecialAttack.As<SummonSpell>() : nullptr;
    if (!spell || !spell->summonTargetPrefab) return;
    if (const Ref<DamageReductionShield> shield = spell->summonTargetPrefab->GetComponentInChildren<DamageReductionShield>())
        shield->ReductionPercentage = share;
}

// --- What differs from a hero ---

void Minion::InitHpBar() {
    constexpr glm::vec4 GREEN{0, 0.7830189f, 0.1369271f, 1};
    if (SPMax > 0) {
        Hero::InitHpBar();
    } else {
        InitHpBarGeneral();
        if (HPBar) HPBar->object->SetActive(false);
    }
    if (HPBarFill) HPBarFill->color = GREEN;
}

float Minion::DamageCalculate(float damage, Side side, DamageKind type, float floatingRate, bool isCrit, bool defSuccess, bool linkDamage) {
    if (side == Side::Boss)
        damage *= 1 - std::min(static_cast<float>(PlayerSaveDataManager::data->pl_playerLevel) / 100, BOSS_DAMAGE_REDUCTION_RATE);
    return Hero::DamageCalculate(damage, side, type, floatingRate, isCrit, defSuccess, linkDamage);
}

void Minion::CheckStateAfterDamaged(float, bool) {
    CheckStateAfterDamagedCore();
    if (QuestManager::instance) QuestManager::instance->UpdatePartyHP(/*forceUpdate=*/false);
}

void Minion::Death(bool isFall) {
    if (isDying) return;
    Hero::Death(isFall);
    PartyManager::instance->RemoveLivingMinions(this);
    if (isSummoned) return;
    if (QuestManager::instance) QuestManager::instance->MinionWaitRelive(ID);
    if (!InputController::instance || !InputController::instance->players) return;
    for (const Ref<Character>& member : std::vector(InputController::instance->players->characters))
        if (member && member->actionManager) member->actionManager->TriggerOnMinionDeadAction();
}

void DecorationMinion::Init() {
    Minion::Init();
    immuneTimer = NEVER;
}

}  // namespace game
