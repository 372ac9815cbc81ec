#include "game/actions/buffs/AddBuff.h"

#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Character.h"
#include "game/data/abilities/BuffScriptableObject.h"

namespace game {

REGISTER(AddBuff);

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
    FIELDS(buffScriptObject, buffTime);
}

}  // namespace game
