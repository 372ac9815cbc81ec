#include "game/combat/extentions/DamageExtentions.h"

#include "engine/drawing/renderers/Particles.h"
#include "engine/motion/Animator.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Body.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/core/CharactorAction.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/run/items/MapItem.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(DamageExtention);
REGISTER(ActionOnDamage);
REGISTER(DamageBuff);
REGISTER(DropItemOnDamage);
REGISTER(HealthBuff);
REGISTER(HealthCallSkill);
REGISTER(SummonClear);
REGISTER(UnfallableExtention);
REGISTER(DPSCalucalte);
REGISTER(FaithOnDamage);
REGISTER(DamageLinkMinion);

// --- ActionOnDamage ---

void ActionOnDamage::Init() {
    const bool isNew = ID.empty();
    DamageExtention::Init();
    if (!isNew) return;  // its actions are registered already
    if (actions.empty()) actions = object->GetComponentsInChildren<CharactorAction>();
    for (const Ref<CharactorAction>& action : actions)
        ActionUtility::TakeOn(
            character, {.condition = addSkillsSituation, .animationName = animatorBool, .action = action, .CDTime = addSkillsCDTime});
}

float ActionOnDamage::DamageCalulate(const Ref<Character>&, float damage, DamageKind, bool) {
    if (cdTime >= Time::now) return damage;
    cdTime = Time::now + addSkillsCDTime;
    if (Random::Value() >= chance) return damage;
    for (const Ref<CharactorAction>& action : std::vector(actions)) {
        if (!action) continue;
        action->Cast(character->currTarget);
        action->ActionAfterCast();
    }
    onSuccess.Invoke();
    return damage;
}

void ActionOnDamage::Describe(Fields& f) {
    DamageExtention::Describe(f);
    FIELDS(chance, actions, animatorBool, addSkillsCDTime, addSkillsSituation);
}

// --- DamageBuff ---

void DamageBuff::Init() {
    DamageExtention::Init();
    if (!buffScriptObject) return;
    BuffHandOut::Name(*buffScriptObject->buff, "DamageBuff_", character);
    buffScriptObject->buff->Init();
}

float DamageBuff::DamageCalulate(const Ref<Character>& unit, float damage, DamageKind, bool) {
    if (buffScriptObject) handOut.Give(*buffScriptObject, buffScriptObject->buff, unit, buffTimer, /*asGroupBuff=*/false);
    return damage;
}

void DamageBuff::Describe(Fields& f) {
    DamageExtention::Describe(f);
    FIELDS(buffScriptObject, buffTimer);
}

// --- DropItemOnDamage ---

float DropItemOnDamage::DamageCalulate(const Ref<Character>&, float damage, DamageKind, bool) {
    if (isSon || Random::Value() >= chance) return damage;
    GenerateItem();
    onSuccess.Invoke();
    return damage;
}

void DropItemOnDamage::GenerateItem() {
    if (!MapManager::instance || !MapManager::instance->mapData) return;
    const Ref<DropItemOnDamage> self = this;
    const glm::vec3 from = object->Position();
    PoolingManager::instance->GetGameObject(
        itemKey,
        [self, from](const Ref<Object>& item) {
            item->SetActive(true);
            if (const Ref<MapItem> mapItem = item->GetComponent<MapItem>()) mapItem->InitAsDropped();
            item->SetPosition(from + glm::vec3(0, 1.7f, 0));
            if (const Ref<Body> body = item->GetComponent<Body>()) body->velocity = self ? self->PlanThrow(from) : glm::vec3(0, 9, 0);
        },
        MapManager::instance->mapData->object);
}

// Onto ground, if ten tries find any.
glm::vec3 DropItemOnDamage::PlanThrow(const glm::vec3& from) const {
    for (int i = 0; i < 10; ++i) {
        const glm::vec3 direction = ActionUtility::RandomPlaceInDirection(object, ToDirection, Radius, 0.8f * Distance);
        const glm::vec3 velocity = direction * Distance + glm::vec3(0, Random::Range(6.f, 10.f), 0);
        if (Navigation::HasGround(from + glm::vec3(velocity.x, 0, velocity.z) * 0.5f, 2)) return velocity;
    }
    return {0, 9, 0};
}

void DropItemOnDamage::Describe(Fields& f) {
    DamageExtention::Describe(f);
    FIELDS(chance, ToDirection, Radius, Distance, itemKey);
}

// --- Thresholds of HP ---

void HealthThreshold::OnHealthChange() {
    const float share = character->HP / character->Final(BuffType::MaxHP);
    const bool isBeyond = moreThan ? share > hpPercent : share < hpPercent;
    const bool isBack = moreThan ? share < hpPercent : share > hpPercent;
    if (currentStat && isBack) {
        currentStat = false;
        End();
    } else if (!currentStat && isBeyond) {
        currentStat = true;
        Begin();
    }
}

void HealthThreshold::Describe(Fields& f) {
    DamageExtention::Describe(f);
    FIELDS(hpPercent, moreThan, currentStat);
}

void HealthBuff::Init() {
    DamageExtention::Init();
    if (buffScriptObject) {
        BuffHandOut::Name(*buffScriptObject->buff, "HealthBuff_", character);
        buffScriptObject->buff->Init();
    }
    OnHealthChange();
}

void HealthBuff::Begin() {
    if (shieldParticle) shieldParticle->Play();
    if (buffScriptObject) handOut.Give(*buffScriptObject, buffScriptObject->buff, character, 0, /*asGroupBuff=*/false);
}

void HealthBuff::End() {
    handOut.TakeBack();
    if (shieldParticle) shieldParticle->Stop();
}

void HealthBuff::OnDestroy() { handOut.TakeBack(); }

void HealthBuff::Describe(Fields& f) {
    HealthThreshold::Describe(f);
    FIELDS(shieldParticle, buffScriptObject);
}

void HealthCallSkill::Begin() {
    const std::shared_ptr<ActionSituation>& situation = character->actionManager->actions.at(static_cast<std::size_t>(actionNo));
    if (character->charAnim) character->charAnim->SetTrigger(situation->animationName);
}

void HealthCallSkill::Describe(Fields& f) {
    HealthThreshold::Describe(f);
    FIELDS(actionNo);
}

// --- The others ---

float SummonClear::DamageCalulate(const Ref<Character>& unit, float damage, DamageKind, bool) {
    if (damage > unit->HP && summonController) std::erase(summonController->sons, unit->actionManager);
    return damage;
}

void SummonClear::Describe(Fields& f) {
    DamageExtention::Describe(f);
    FIELDS(summonController);
}

void UnfallableExtention::Init() { character->unFallable = true; }

float FaithOnDamage::DamageCalulate(const Ref<Character>& unit, float damage, DamageKind, bool) {
    if (damage <= unit->HP) return damage;
    return OnlyOnce ? std::max(unit->HP - 0.5f, 0.5f) : unit->HP * 0.5f;
}

void FaithOnDamage::Describe(Fields& f) {
    DamageExtention::Describe(f);
    FIELDS(OnlyOnce);
}

bool DamageLinkMinion::AddSelfToCharacter() {
    for (const Ref<DamageExtention>& extension : character->damageExtention) {
        const Ref<DamageLinkMinion> other = extension.As<DamageLinkMinion>();
        if (!other || other.Get() == this) continue;
        other->DamageLinkRate = std::min(other->DamageLinkRate, DamageLinkRate);
        other->SetEnabled(true);
        Destroy(Ref<Component>(this));
        return false;
    }
    return DamageExtention::AddSelfToCharacter();
}

bool DamageLinkMinion::FindMaster() {
    if (LinkMaster) return true;
    if (!character->group || character->group->characters.empty()) return false;
    LinkMaster = character->group->characters.front();
    character->selfFinalBuff.SetTypeValue(BuffType::MaxHP, LinkMaster->Final(BuffType::MaxHP));
    return true;
}

float DamageLinkMinion::DamageCalulate(const Ref<Character>&, float damage, DamageKind, bool) {
    if (!FindMaster()) return damage;
    LinkMaster->TakeLinkDamage(DamageLinkRate * damage);
    return 0;
}

float DamageLinkMinion::OnHeal(float amount, bool byPotion, bool displayText) {
    if (!FindMaster()) return amount;
    if (!byPotion) LinkMaster->Heal(amount, /*byPotion=*/false, displayText, /*healLink=*/false, /*triggerOnHealAction=*/true);
    return 0;
}

void DamageLinkMinion::Describe(Fields& f) {
    DamageExtention::Describe(f);
    FIELDS(DamageLinkRate);
}

}  // namespace game
