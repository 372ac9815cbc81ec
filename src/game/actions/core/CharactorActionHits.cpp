// Who stands in an action's volumes, and how they are hit.
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/enemies/CharacterPart.h"
#include "game/combat/units/Character.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/input/ComboPanel.h"
#include "game/control/input/InputController.h"
#include "game/shell/device/SettingMenuManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

void DamageRange::Describe(Fields& f) { FIELDS(damageCollider, damageRate, isTriggerByColliderSelf); }

void DamageRange::SortByRate(std::vector<DamageRange>& ranges) {
    std::ranges::stable_sort(ranges, std::greater(), &DamageRange::damageRate);
}

// --- Volumes ---

std::vector<Ref<Collider>> CharactorAction::GetColliders(const Ref<Collider>& inputCollider, int mask) {
    if (!inputCollider) return {};
    const float scale = inputCollider->object->WorldScale().x;
    if (const Ref<SphereCollider> sphere = inputCollider.As<SphereCollider>())
        return PartsFirst(Physics::OverlapSphere(sphere->WorldCenter(), sphere->Radius() * scale, mask));
    if (const Ref<BoxCollider> box = inputCollider.As<BoxCollider>())
        return PartsFirst(Physics::OverlapBox(box->WorldCenter(), box->Size() * 0.5f * scale, box->object->Rotation(), mask));
    return {};
}

std::vector<Ref<Collider>> CharactorAction::GetColliders(float radius, int mask) const {
    return PartsFirst(Physics::OverlapSphere(object->Position(), radius * object->WorldScale().x, mask));
}

std::vector<Ref<Collider>> CharactorAction::GetInAttackRangeCollider() const {
    if (actionRangeCollider) return GetColliders(actionRangeCollider, layerMask);
    return Physics::OverlapSphere(object->Position(), actionRange, layerMask);
}

glm::vec3 CharactorAction::RandomPointInDonut(float minRadius, float maxRadius) {
    const float angle = Random::Range(0.f, glm::two_pi<float>());
    return glm::vec3(std::sin(angle), 0, std::cos(angle)) * Random::Range(minRadius, maxRadius);
}

// --- Hits ---

void CharactorAction::DaulDamageInRange(const DamageRange& damageRange) {
    if (HitAllIn(damageRange, /*announcesHits=*/true)) GainSP(ActionSpRate * spRate);
}

bool CharactorAction::HitAllIn(const DamageRange& range, bool announcesHits) {
    bool hasHit = false;
    for (const Ref<Collider>& collider : GetColliders(range.damageCollider, layerMask)) {
        const Ref<IDamagable> hit = collider ? collider->GetComponentInParent<IDamagable>() : nullptr;
        const Ref<Character> victim = ClaimVictim(hit);
        if (!victim) continue;
        if (announcesHits) beforeDamagedAction.Invoke(hit);
        if (!Execute(victim, DamageKind::Range, /*spread=*/1)) {
            const glm::vec3 push = PushOn(victim, blockFromAOECenter ? range.damageCollider->object : character->object);
            onDamagedAction.Invoke(hit, Hurt(hit, push, range.damageRate, DamageKind::Melee));
        }
        if (!character->skillSystem) continue;
        CountCombo(/*withPulse=*/true);
        hasHit = true;
    }
    return hasHit;
}

Ref<Character> CharactorAction::ClaimVictim(const Ref<IDamagable>& hit) {
    if (!hit || !hit->readyToHit()) return nullptr;
    const Ref<Character> victim = hit->_character();
    if (!victim || victim == character || std::ranges::count(damagedCharacters, victim) > 0) return nullptr;
    damagedCharacters.push_back(victim);
    OnHitEffectVisual(hit->object->Position());
    ApplyPassives(victim, passives);
    return victim;
}

glm::vec3 CharactorAction::PushOn(const Ref<Character>& victim, const Ref<Object>& origin) const {
    return Character::DamageForce(origin, victim->object, character->object, RepelForce(), forwardVectorRatio);
}

bool CharactorAction::Execute(const Ref<Character>& victim, DamageKind damageKind, float spread) {
    if (!victim->IsExecutedBy(character)) return false;
    victim->Executed(this, damageKind, spread, /*showText=*/false, /*showParticle=*/true);
    return true;
}

float CharactorAction::Hurt(const Ref<IDamagable>& hit, const glm::vec3& push, float rate, DamageKind damageKind) {
    const float damage = actionValue * (isCritical ? character->Final(BuffType::CritDamage) : 1) * rate;
    return hit->ITakeDamage(Ref<CharactorAction>(this), damage, push, damageKind, DamageSpread(), isCritical);
}

float CharactorAction::DamageSpread() const { return character->actionManager ? character->actionManager->attackFloatingRate : 0; }

void CharactorAction::GainSP(float rate) {
    character->AttackAddSP(repelRate * character->selfBaseProperties.GetTypeValue(BuffType::Repel) * rate, SPAddFixedAmount);
}

void CharactorAction::CountCombo(bool withPulse) {
    if (actionBelongs != Side::Hero) return;
    if (ComboPanel::instance) ComboPanel::instance->AddCombo();
    if (withPulse) InputController::RepelHaptic(RepelForce());
}

void CharactorAction::OnHitEffectVisual(const glm::vec3& characterPosition) {
    constexpr int CROWD = 8;  // more groups of enemies than this, and a slow device goes without
    if (onHitParticleEffect != OnHitParticleEffect::Slash || !ReferenceAssets::instance) return;
    if (!SettingMenuManager::isHighQuality && EnemyGenerateManager::GroupCount() > CROWD) return;
    const float height = 0.6f + 0.8f * Random::drawing.NextReal();
    ShowEffect(ReferenceAssets::instance->OnHitParticleAssetKeys.at(1), characterPosition + glm::vec3(0, height, 0));
}

}  // namespace game
