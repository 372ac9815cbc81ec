#include "game/actions/buffs/StackActions.h"

#include "engine/drawing/renderers/Particles.h"
#include "engine/sound/AudioSource.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Character.h"
#include "game/data/abilities/BuffScriptableObject.h"

namespace game {

REGISTER(StackBuffWithFX);
REGISTER(StackToBuff);

namespace {

Ref<Object> EffectOfCount(const std::vector<Ref<Object>>& effects, int count) {
    return count >= 0 && count < std::ssize(effects) ? effects[static_cast<std::size_t>(count)] : nullptr;
}

void PlayParticlesOf(const Ref<Object>& effect) {
    if (const Ref<Particles> particles = effect ? effect->GetComponentInChildren<Particles>() : nullptr) particles->Play();
}

}  // namespace

void StackBuffWithFX::OnCreate() {
    AddBuff::OnCreate();
    Prepare(MaxStackBuff);
}

void StackBuffWithFX::Cast(const Ref<Character>&) {
    if (!buffScriptObject || !buffScriptObject->buff || AddedMaxStackBuff) return;
    const Buff& buff = *buffScriptObject->buff;
    // An ability may have put this action in the place of another, whose stacks go by the same name.
    if (!character->StacksOf(buffScriptObject->buff)) character->RemoveBuff(buff.buffName);
    AddBuff::Cast(character);
    const int stacks = character->GetBuffStackCountByBuffName(buff.buffName);
    if (const Ref<Object> effect = EffectOfCount(stackFxs, stackFxs.size() == 1 ? 0 : stacks)) {
        PlayParticlesOf(effect);
        if (FXSound) FXSound->Play();
    }
    if (!fullStacked && stacks >= buff.maxStackCount && (RemoveBuffWhenFullStack || MaxStackBuff)) fullStackAction();
}

void StackBuffWithFX::fullStackAction() {
    fullStacked = true;
    const std::shared_ptr<Buff> buff = buffScriptObject->buff;
    if (RemoveBuffWhenFullStack) character->RemoveStackBuff(buff, buff->maxStackCount, /*removeAllStack=*/false);
    if (!MaxStackBuff) return;
    buffScriptObject = MaxStackBuff;
    Cast(character);
    AddedMaxStackBuff = true;
}

void StackBuffWithFX::Describe(Fields& f) {
    AddBuff::Describe(f);
    FIELDS(stackFxs, FXSound, RemoveBuffWhenFullStack, MaxStackBuff);
}

void StackToBuff::OnCreate() {
    BuffAction::OnCreate();
    Prepare(FullStackBuff);
}

void StackToBuff::OnUpdate() {
    if (stackCoolTime <= 0) return;
    stackCoolTime -= Time::delta;
    if (stackCoolTime <= 0) BuffEndActions();
}

void StackToBuff::Cast(const Ref<Character>&) {
    if (stackCoolTime > 0) return;
    SetUpWhenCast();
    const bool isFull = ++currentStack >= MaxStackCount;
    if (const Ref<Object> effect = EffectOfCount(stackFxs, currentStack)) {
        if (isFull && RemoveFxWhenFullStack) ClearCurrentFx();
        effect->SetActive(true);
        PlayParticlesOf(effect);
        generatedFxs.push_back(effect);
    } else if (stackFxs.size() == 1) {
        PlayParticlesOf(stackFxs.front());
    }
    if (!isFull) return;
    ApplyBuff();
    stackCoolTime = buffTime;
}

void StackToBuff::ApplyBuff() {
    if (FullStackBuff) Give(FullStackBuff->buff, Receivers(*FullStackBuff));
}

void StackToBuff::ClearCurrentFx() {
    for (const Ref<Object>& effect : std::exchange(generatedFxs, {}))
        if (effect) effect->SetActive(false);
}

void StackToBuff::BuffEndActions() {
    currentStack = 0;
    ClearCurrentFx();
}

void StackToBuff::Describe(Fields& f) {
    BuffAction::Describe(f);
    FIELDS(MaxStackCount, FullStackBuff, stackFxs, RemoveFxWhenFullStack);
    CALLS(ApplyBuff, ClearCurrentFx, BuffEndActions);
}

}  // namespace game
