// What a passive skill does when it fires.
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/text/Numbers.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/actions/displays/LightningManager.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/enemies/Boss.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/run/items/PotionItem.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

namespace {

// Its shield stands all around.
bool BlocksAll(const Character& unit) { return unit.isShieldOn && unit.shieldAngle == 0; }

void GiveBuff(const std::shared_ptr<Buff>& buff, const Ref<Character>& target, const Ref<CharactorAction>& action, float time) {
    if (buff && target) target->SetUpBuff(buff, action, time, buff->forceStack, /*skipBasicRecalculate=*/false);
}

void PlaceObject(const Ref<Object>& original, const Ref<Character>& target) {
    if (original && target) Instantiate(original, target->object, Attach::Zero);
}

void HealGroup(const Ref<Character>& from, float amount) {
    if (!from->group) return;
    for (const Ref<Character>& member : std::vector(from->group->characters))
        if (member) member->Heal(amount, /*byPotion=*/false, /*displayText=*/true, /*healLink=*/true, /*triggerOnHealAction=*/true);
}

}  // namespace

void AdditionalPassiveSkill::Trigger(const Ref<Character>& from, const Ref<Character>& target, const Ref<CharactorAction>& action) {
    if (BossImmune && target.As<Boss>()) return;
    ApplyPassiveEffect(from, target, action);
    cachedTriggerAction = action;
}

void AdditionalPassiveSkill::Trigger(float attack, const Ref<Character>& target) {
    if ((BossImmune && target.As<Boss>()) || type != Type::ApplyDebuff || !appliedDebuff) return;
    appliedDebuff->ReInitWhenApply(attack);
    GiveBuff(appliedDebuff, target, nullptr, effectTime);
}

void AdditionalPassiveSkill::EndTrigger() {
    if (cachedTriggerAction) RemovePassiveEffect(cachedTriggerAction);
}

void AdditionalPassiveSkill::RemovePassiveEffect(const Ref<CharactorAction>& action) {
    if (type == Type::Damage) action->UpdateActionValue(action->isSkill);
}

void AdditionalPassiveSkill::ApplyPassiveEffect(const Ref<Character>& from, const Ref<Character>& target,
                                                const Ref<CharactorAction>& action) {
    switch (type) {
        case Type::ApplyDebuff:
            if (!appliedDebuff) return;
            appliedDebuff->ReInitWhenApply(from);
            if (target && !BlocksAll(*target)) GiveBuff(appliedDebuff, target, action, effectTime);
            break;
        case Type::Stun:
        case Type::inLove:
            if (!target) return;
            if (type == Type::Stun) target->ApplyStun(effectTime);
            else target->ApplyStun(effectTime, from->object->Position());
            if (appliedDebuff) appliedDebuff->ReInitWhenApply(from);
            GiveBuff(appliedDebuff, target, action, effectTime);
            break;
        case Type::Lightning: Lightning(from, target, action); break;
        case Type::UseSkill:
            if (from->actionManager && appliedDebuff) from->actionManager->CastPassive(appliedDebuff->buffName);
            break;
        case Type::GameObjectBuff: PlaceObject(gameObjectApply, target); break;
        case Type::TeamHeal: HealGroup(from, from->Final(BuffType::MaxHP) * effectValue); break;
        case Type::TeamHealByAtkValue: HealGroup(from, from->Final(BuffType::Attack) * effectValue); break;
        case Type::Damage:
            action->hiddenActionValue += effectValue * secondEffectValue;
            action->UpdateActionValue(action->isSkill);
            break;
        default: break;
    }
}

void AdditionalPassiveSkill::ItemApplyPassiveEffect(const Ref<PotionItem>& item, const Ref<Character>& target) {
    switch (type) {
        case Type::ApplyDebuff:
            if (target && !BlocksAll(*target)) GiveBuff(appliedDebuff, target, nullptr, effectTime);
            break;
        case Type::Stun:
        case Type::inLove:
            if (!target) return;
            if (type == Type::Stun) target->ApplyStun(effectTime);
            else target->ApplyStun(effectTime, item->object->Position());
            GiveBuff(appliedDebuff, target, nullptr, effectTime);
            break;
        case Type::GameObjectBuff: PlaceObject(gameObjectApply, target); break;
        case Type::Lightning: Log::Error("Item no Lightning"); break;
        case Type::UseSkill: Log::Error("Item no Skills"); break;
        case Type::TeamHeal:
        case Type::TeamHealByAtkValue: Log::Error("Item healed already"); break;
        case Type::Damage: Log::Error("Item no Damage"); break;
        default: break;
    }
}

// --- Lightning ---

namespace {

constexpr float LIGHTNING_RADIUS = 5;  // metres

std::vector<Ref<Collider>> AroundNearestFirst(const glm::vec3& centre, int mask) {
    std::vector<Ref<Collider>> colliders = Physics::OverlapSphere(centre, LIGHTNING_RADIUS, mask);
    std::stable_sort(colliders.begin(), colliders.end(), [&](const Ref<Collider>& a, const Ref<Collider>& b) {
        return glm::distance(a->object->Position(), centre) < glm::distance(b->object->Position(), centre);
    });
    return colliders;
}

void ShowStrike(const Ref<Character>& target, const Ref<Character>& struck) {
    const Ref<LightningManager> beams = LightningManager::instance;
    if (!beams) {
        LightningManager::Make();
    } else if (struck != target) {
        beams->CastBeam(target->object, struck->object, 0.1f);
    } else if (beams->LightningEffectPrefab) {
        const Ref<Object> effect = PoolingManager::instance->GetGameObject(beams->LightningEffectPrefab, target->object);
        effect->Translate({0, 1, 0});
        effect->SetActive(true);
    }
}

}  // namespace

void AdditionalPassiveSkill::Lightning(const Ref<Character>& from, const Ref<Character>& target, const Ref<CharactorAction>& action) {
    if (!from || !target || !action || !from->actionManager || from->actionManager->actions.empty()) return;
    const Ref<CharactorAction> first = from->actionManager->actions.front()->action;
    int left = RoundToInt(secondEffectValue);  // 0 or less: all of them
    std::vector<Ref<Character>> struck;
    for (const Ref<Collider>& collider : AroundNearestFirst(target->object->Position(), first->layerMask)) {
        const Ref<IDamagable> hit = collider ? collider->GetComponentInParent<IDamagable>() : nullptr;
        if (!hit || !hit->readyToHit()) continue;
        const Ref<Character> unit = hit->_character();
        if (std::find(struck.begin(), struck.end(), unit) != struck.end()) continue;
        struck.push_back(unit);
        hit->ITakeDamage(action, from->Final(BuffType::Attack) * effectValue, DamageKind::Melee, 0.2f, /*showText=*/true,
                         /*ignoreImmune=*/false);
        AudioManager::Play("ThunderRune");
        ShowStrike(target, unit);
        if (left-- == 1) break;
    }
}

// --- Counters ---

void BuffCounterPassiveSkill::Trigger(const Ref<Character>& from, const Ref<Character>& target, const Ref<CharactorAction>& action) {
    if (onlyIsSkill && !action->isSkill) return;
    const Ref<Character> counted = targetType == TargetType::Target ? target : from;
    if (!counted) return;
    cachedTarget = counted;
    const int count = counted->GetBuffStackCountByBuffName(targetBuff);
    if (targetType == TargetType::Target)
        Log::Error("cachedTarget:" + counted->object->name + " 's" + targetBuff + " has " + ToText(count));
    secondEffectValue = static_cast<float>(count);
    ApplyPassiveEffect(from, target, action);
    if (count <= 0 || !gameObjectApply || !target) return;
    PoolingManager::instance->GetGameObject(gameObjectApply, target->object)->SetActive(true);
}

void BuffCounterPassiveSkill::EndTrigger() {
    constexpr int ALL = 999;
    const Ref<Character> counted = std::exchange(cachedTarget, nullptr);  // only what this cast has counted
    if (counted) counted->RemoveBuffStackCountByBuffName(targetBuff, ALL);
}

}  // namespace game
