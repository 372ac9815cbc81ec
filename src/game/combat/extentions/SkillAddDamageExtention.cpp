#include "game/combat/extentions/SkillAddDamageExtention.h"

#include "engine/drawing/renderers/Particles.h"
#include "game/combat/extentions/EnergyBlock.h"
#include "game/combat/units/Hero.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/party/PartyManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(SkillAddDamageExtention);

void SkillAddDamageExtention::OnStart() {
    const Ref<DamageExtention> extension = GetComponent<DamageExtention>();
    if (!extension) {
        Log::Error("SkillAddDamageExtention has no damage extention: " + object->name);
        return;
    }
    std::vector<Ref<Character>> receivers;
    if (addExtentionTarget == AddExtentionTarget::Summoner && extension->character) receivers.push_back(extension->character->summonedBy);
    if (addExtentionTarget == AddExtentionTarget::Hero) receivers.push_back(PartyManager::instance->SpawnedHero);
    if (addExtentionTarget == AddExtentionTarget::Party && InputController::instance && InputController::instance->players)
        receivers = InputController::instance->players->characters;
    for (const Ref<Character>& unit : receivers)
        if (unit) addedCharacters[unit] = ActivateDamageExtention(extension, unit);
    if (isSelfDestroy) Destroy(object);
}

namespace {

Ref<DamageExtention> FindSame(const Ref<DamageExtention>& extension, const Ref<Character>& unit, const std::string& id) {
    for (const Ref<DamageExtention>& held : unit->damageExtention)
        if (held && &held->Type() == &extension->Type() && held->IsIDMatch(id)) return held;
    return nullptr;
}

}  // namespace

Ref<DamageExtention> SkillAddDamageExtention::ActivateDamageExtention(const Ref<DamageExtention>& extension, const Ref<Character>& unit) {
    Ref<DamageExtention> given = FindSame(extension, unit, object->name);
    if (given) {
        given->Init();
    } else {
        given = unit->object->AddComponent(extension->Type()).As<DamageExtention>();
        extension->CopyDataTo(*given);
        given->character = unit;
        given->activateManually = false;
        if (given->AddSelfToCharacter()) {
            given->SetUpID(object->name);
            const Ref<EnergyBlock> shield = extension.As<EnergyBlock>();
            if (shield && shield->shieldParticle)
                given.As<EnergyBlock>()->shieldParticle =
                    Instantiate(shield->shieldParticle->object, unit->object)->GetComponent<Particles>();
        }
    }
    if (effect && PoolingManager::instance) PoolingManager::instance->GetGameObject(effect, unit->object)->SetActive(true);
    return given;
}

void SkillAddDamageExtention::RemoveExtention() {
    const OrderedMap<Ref<Character>, Ref<DamageExtention>> copies = std::exchange(addedCharacters, {});
    for (const auto& [unit, copy] : copies) {
        if (!unit || !copy) continue;
        copy->RemoveSelfInCharacter();
        Destroy(Ref<Component>(copy));
    }
}

void SkillAddDamageExtention::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(addExtentionTarget, effect, isSelfDestroy);
    CALLS(RemoveExtention);
}

}  // namespace game
