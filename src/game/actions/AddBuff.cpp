#include "game/actions/AddBuff.h"

#include "game/combat/Buff.h"
#include "game/combat/Character.h"
#include "game/data/BuffScriptableObject.h"

namespace game {

static const ComponentType& type = ComponentType::Register<AddBuff>("AddBuff");

void AddBuff::OnCreate() {
    CharactorAction::OnCreate();
    if (buffScriptObject && buffScriptObject->buff) buffScriptObject->buff->Init();
}

void AddBuff::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    if (!buffScriptObject || !buffScriptObject->buff) return;
    buffScriptObject->buff->ReInitWhenApply(character);
    if (character->group) buffScriptObject->ApplyBuff(character->group, buffTime, this, false);
    else character->SetUpBuff(buffScriptObject->buff, this, buffTime, buffScriptObject->buff->forceStack, false);
}

void AddBuff::Describe(Fields& f) {
    CharactorAction::Describe(f);
    f("buffScriptObject", buffScriptObject);
    f("buffTime", buffTime);
}

} // namespace game
