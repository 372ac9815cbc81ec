#include "game/actions/buffs/AddBuff.h"

#include "engine/drawing/renderers/Particles.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Minion.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/data/abilities/BuffScriptableObject.h"

namespace game {

REGISTER(AddBuff);
REGISTER(AddMultipleBuff);
REGISTER(AddRandomBuff);
REGISTER(StopBuff);
REGISTER(SPRefundAction);

// --- What all share ---

void BuffAction::Prepare(const std::shared_ptr<BuffScriptableObject>& script) {
    if (script && script->buff) script->buff->Init();
}

std::vector<Ref<Character>> BuffAction::Receivers(const BuffScriptableObject& script) const {
    if (isTargetPlayer && !script.isTeamBuff && !script.isTeamBuffExcludeSelf) return {InputController::Leader()};
    return ActionUtility::ReceiversOf(script, character);
}

void BuffAction::Give(const std::shared_ptr<Buff>& buff, const std::vector<Ref<Character>>& receivers) {
    for (const Ref<Character>& receiver : receivers)
        if (receiver && buff) receiver->SetUpBuff(buff, this, buffTime, buff->forceStack, /*skipBasicRecalculate=*/false);
}

void BuffAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(buffTime, isTargetPlayer);
}

// --- One buff ---

void AddBuff::OnCreate() {
    BuffAction::OnCreate();
    Prepare(buffScriptObject);
}

void AddBuff::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    if (!buffScriptObject || !buffScriptObject->buff) return;
    buffScriptObject->buff->ReInitWhenApply(character);
    Give(buffScriptObject->buff, Receivers(*buffScriptObject));
}

void AddBuff::EquipCast() {
    const Ref<Character> leader = InputController::Leader();
    if (!leader) return;
    character = leader;
    Cast(leader);
}

void AddBuff::Describe(Fields& f) {
    BuffAction::Describe(f);
    FIELDS(buffScriptObject);
    CALLS(EquipCast);
}

// --- Several ---

void AddMultipleBuff::OnCreate() {
    BuffAction::OnCreate();
    for (const std::shared_ptr<Buff>& buff : BuffsToAdd) buff->Init();
}

void AddMultipleBuff::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    if (!buffScriptObject) return;
    const std::vector<Ref<Character>> receivers = Receivers(*buffScriptObject);
    for (const std::shared_ptr<Buff>& buff : BuffsToAdd) Give(buff, receivers);
}

void AddMultipleBuff::Describe(Fields& f) {
    BuffAction::Describe(f);
    FIELDS(buffScriptObject, BuffsToAdd);
}

// --- One of several ---

void RandomBuff::Describe(Fields& f) { FIELDS(buffScriptObject, chance, castEffect); }

void AddRandomBuff::OnCreate() {
    BuffAction::OnCreate();
    for (const RandomBuff& entry : buffs) Prepare(entry.buffScriptObject);
}

void AddRandomBuff::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    const RandomBuff* drawn = Draw();
    if (!drawn) return;
    previousResult = drawn;
    drawn->buffScriptObject->buff->ReInitWhenApply(character);
    if (drawn->castEffect) drawn->castEffect->Play();
    Give(drawn->buffScriptObject->buff, Receivers(*drawn->buffScriptObject));
}

bool AddRandomBuff::IsCandidate(const RandomBuff& entry) const {
    if (!entry.buffScriptObject || entry.chance <= 0 || (&entry == previousResult && !canRepeatPreviousResult)) return false;
    const std::shared_ptr<Buff>& buff = entry.buffScriptObject->buff;
    const Ref<Character> holder = isTargetPlayer ? InputController::Leader() : character;
    if (!buff || !holder) return false;
    if (!skipIfFullStack) return !(skipIfAdded && holder->CheckContainBuff(buff));
    if (buff->forceStack && buff->maxStackCount > 0 && holder->GetBuffStackCountByBuffName(buff->buffName) >= buff->maxStackCount)
        return false;
    return !(buff->neverStack && holder->CheckContainBuff(buff));
}

const RandomBuff* AddRandomBuff::Draw() const {
    std::vector<const RandomBuff*> candidates;
    float total = 0;
    for (const RandomBuff& entry : buffs) {
        if (!IsCandidate(entry)) continue;
        candidates.push_back(&entry);
        total += entry.chance;
    }
    float left = Random::Value() * total;
    for (const RandomBuff* entry : candidates) {
        left -= entry->chance;
        if (left < 0) return entry;
    }
    return candidates.empty() ? nullptr : candidates.back();
}

void AddRandomBuff::Describe(Fields& f) {
    BuffAction::Describe(f);
    FIELDS(buffs, canRepeatPreviousResult, skipIfFullStack, skipIfAdded);
}

// --- Taking one off ---

void StopBuff::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    if (buffScriptObject && buffScriptObject->buff) character->actionManager->RemoveBuff(buffScriptObject->buff);
}

void StopBuff::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(buffScriptObject);
}

// --- SP ---

void SPRefundAction::Cast(const Ref<Character>& target) {
    if (!skillSystem) skillSystem = GetComponentInParent<SkillSystem>();
    if (skillSystem) CallLater("RecoverSP", 1);
    Log::Info("SPRefundAction Call");
    AddBuff::Cast(target);
}

void SPRefundAction::RecoverSP() {
    if (!skillSystem) return;
    skillSystem->ReduceSPByAnimation(-ratio * skillSystem->usedSP, 0.5f, /*forceReduce=*/false, StopAddSPDuringAction);
    skillSystem->usedSP = 0;
}

void SPRefundAction::Describe(Fields& f) {
    AddBuff::Describe(f);
    FIELDS(ratio, skillSystem);
    CALLS(RecoverSP);
}

}  // namespace game
