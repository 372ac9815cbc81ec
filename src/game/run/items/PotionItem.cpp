#include "game/run/items/PotionItem.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/sound/Haptics.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/enemies/Enemy.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/PoolingManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(PotionItem);
REGISTER(SPPotionItem);
REGISTER(PassivePotionItem);
REGISTER(LifebuoyItem);

static std::vector<Ref<Character>> Drinkers() { return InputController::instance->players->characters; }

static void ShowPotionEffect(const std::string& key, const Ref<Character>& target) {
    PoolingManager::instance->GetGameObject(key, [](const Ref<Object>& effect) { effect->SetActive(true); }, target->object);
}

void PotionItem::EatenByHero() {
    AudioManager::Play("ChickenHeal");
    Haptics::Play(Haptics::Preset::LightImpact);
    healedCharacter.clear();
    for (const Ref<Character>& member : Drinkers())
        if (member) ApplyEffectToCharacter(member);
    MapItem::EatenByHero();
}

void PotionItem::ApplyEffectToCharacter(const Ref<Character>& target) {
    if (healPercentage <= 0) return;
    healedCharacter.push_back(target);
    target->Heal(target->Final(BuffType::MaxHP) * healPercentage, /*byPotion=*/true, /*displayText=*/true, /*healLink=*/true,
                 /*triggerOnHealAction=*/true);
    ShowPotionEffect(ReferenceAssets::HealPotionParticleKey, target);
}

bool PotionItem::LeaderUsesSkill() {
    const std::vector<Ref<Character>> party = Drinkers();
    return !party.empty() && party.front()->skillSystem && party.front()->skillSystem->isUsingSkill;
}

void PotionItem::GiveSP(Character& target, float share) {
    if (target.skillSystem) target.skillSystem->AddSP(share * target.skillSystem->maxSP * target.Final(BuffType::PotionEffect));
}

void PotionItem::ShowUnlessHealed(const std::string& effectKey, const Ref<Character>& target) const {
    if (std::ranges::count(healedCharacter, target) == 0) ShowPotionEffect(effectKey, target);
}

void PotionItem::Describe(Fields& f) {
    MapItem::Describe(f);
    FIELDS(healPercentage);
}

// --- With SP ---

bool SPPotionItem::CheckEat(const Ref<Hero>& hero) { return PotionItem::CheckEat(hero) && !LeaderUsesSkill(); }

void SPPotionItem::ApplyEffectToCharacter(const Ref<Character>& target) {
    PotionItem::ApplyEffectToCharacter(target);
    GiveSP(*target, SPHealPercentage);
    ShowUnlessHealed(ReferenceAssets::HealPotionParticleKey, target);
}

void SPPotionItem::Describe(Fields& f) {
    PotionItem::Describe(f);
    FIELDS(SPHealPercentage);
}

// --- With a passive ---

void PassivePotionItem::Init() {
    PotionItem::Init();
    passives.clear();
    if (!passiveSkill) return;
    if (passiveSkill->type == AdditionalPassiveSkill::Type::ApplyDebuff) passiveSkill->appliedDebuff->Init();
    if (passiveSkill->passivePercentage > 0 && passiveSkill->passivePercentage >= Random::Value()) passives.push_back(passiveSkill);
}

bool PassivePotionItem::CheckEat(const Ref<Hero>& hero) {
    return PotionItem::CheckEat(hero) && (SPHealPercentage == 0 || !LeaderUsesSkill());
}

void PassivePotionItem::ApplyEffectToCharacter(const Ref<Character>& target) {
    using Type = AdditionalPassiveSkill::Type;
    PotionItem::ApplyEffectToCharacter(target);
    for (const std::shared_ptr<AdditionalPassiveSkill>& passive : std::vector(passives)) {
        passive->ItemApplyPassiveEffect(this, target);
        const bool firesOnce = passive->type == Type::Lightning || passive->type == Type::UseSkill || passive->type == Type::Damage;
        if (firesOnce) std::erase(passives, passive);
    }
    ShowUnlessHealed(overrideHealFX.empty() ? ReferenceAssets::HealPotionParticleKey : overrideHealFX, target);
    if (SPHealPercentage != 0) GiveSP(*target, SPHealPercentage);
}

void PassivePotionItem::Describe(Fields& f) {
    PotionItem::Describe(f);
    FIELDS(SPHealPercentage, passiveSkill, overrideHealFX);
}

// --- The lifebuoy ---

void LifebuoyItem::Init() {
    dropTime = Time::now;
    SPPotionItem::Init();
}

void LifebuoyItem::OnUpdate() {
    constexpr double LIFETIME = 10;  // seconds
    if (Time::now > dropTime + LIFETIME) PoolingManager::instance->HideGameObject(object);
}

void LifebuoyItem::EatenByHero() {
    ExplosionDamage();
    SPPotionItem::EatenByHero();
}

void LifebuoyItem::ExplosionDamage() {
    constexpr float RADIUS = 3;  // metres
    const glm::vec3 place = object->Position();
    ShowEffect(explodeParticlePrefab, {place.x, 0.1f, place.z});
    const float damage = Drinkers().at(0)->Final(BuffType::Attack) * actionValue;
    for (const Ref<Collider>& collider : Physics::OverlapSphere(place, RADIUS, layerMask)) {
        const Ref<IDamagable> hit = collider->GetComponentInParent<IDamagable>();
        if (!hit || !hit->_character().As<Enemy>() || std::ranges::count(damagedCharacters, hit->_character()) > 0) continue;
        damagedCharacters.push_back(hit->_character());
        hit->ITakeDamage(Side::Hero, damage, Character::DamageForce(object, collider->object, 1), DamageKind::None, 0,
                         /*isCritical=*/false);
    }
    damagedCharacters.clear();
}

void LifebuoyItem::Describe(Fields& f) {
    SPPotionItem::Describe(f);
    FIELDS(explodeParticlePrefab, layerMask, actionValue);
}

}  // namespace game
