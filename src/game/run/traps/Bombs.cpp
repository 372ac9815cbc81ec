#include "game/run/traps/Bombs.h"

#include "engine/motion/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actions/extensions/PreviewAreaAnimation.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Hero.h"
#include "game/control/input/InputController.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(CactusBomb);
REGISTER(AnimatorBomb);

void BombTrap::OnStart() {
    startScale = modelTrans->LocalScale();
    Init();
}

bool BombTrap::Ignite(const Ref<Hero>& hero) {
    if (isActived || !GameManager::IsPlaying()) return false;
    isActived = true;
    triggerharacter = hero;
    heroAttack = hero->Final(BuffType::Attack);
    heroMaxHP = hero->Final(BuffType::MaxHP);
    return true;
}

void BombTrap::ShowWarning(float seconds) {
    previewArea->duration = seconds;
    previewArea->object->SetActive(true);
}

void BombTrap::HideWarning() { previewArea->object->SetActive(false); }

bool BombTrap::IsWarning() const { return previewArea->object->ActiveSelf(); }

glm::vec3 BombTrap::GroundPlace() const { return {modelTrans->Position().x, 0.1f, modelTrans->Position().z}; }

void BombTrap::StartSequence() {
    s.Kill();
    s = Sequence(this);
}

void BombTrap::AppendBlasts() {
    for (int blast = 0; blast < damageCount; ++blast) {
        if (blast > 0) s.Interval(damageInterval);
        s.Call([this, blast] {
            if (blast == 0) ShowEffect(explodeParticlePrefab, modelTrans->Position());
            ExplosionDamage();
            HideWarning();
        });
    }
}

void BombTrap::AppendRefresh() {
    s.Interval(RefreshTime).Then([this] { Init(); });
}

void BombTrap::ExplosionDamage() {
    const float radius = explodeRange * (isExplodeByScale ? modelTrans->LocalScale().x : 1);
    const std::vector<Ref<Collider>> reached = Physics::OverlapSphere(modelTrans->Position(), radius, layerMask);
    for (const Ref<Collider>& collider : reached) Hit(*collider);
    damagedCharacters.clear();

    std::vector<Ref<Trap>> neighbours;  // each once, however many colliders it has
    for (const Ref<Collider>& collider : reached)
        if (const Ref<Trap> other = collider->GetComponentInParent<Trap>(); other && std::ranges::count(neighbours, other) == 0)
            neighbours.push_back(other);
    for (const Ref<Trap>& other : neighbours) SetOffNeighbour(other);
}

void BombTrap::Hit(const Collider& collider) {
    const Ref<IDamagable> hit = collider.GetComponentInParent<IDamagable>();
    const Ref<Character> unit = hit ? hit->_character() : nullptr;
    if (!unit || std::ranges::count(damagedCharacters, unit) > 0) return;
    damagedCharacters.push_back(unit);
    ApplyPassives(unit);
    const std::optional<Blow> blow = BlowAt(unit);
    if (!blow) return;
    const glm::vec3 push = Character::DamageForce(modelTrans, collider.object, blow->repel);
    hit->ITakeDamage(blow->side, blow->damage, push, DamageKind::None, 0, /*isCritical=*/false);
}

void BombTrap::Describe(Fields& f) {
    Trap::Describe(f);
    FIELDS(explodeParticlePrefab, explodeRange, isExplodeByScale, layerMask, previewArea, ExploTime, RefreshTime);
    FIELDS(damageInterval, damageCount);
}

// --- The cactus ---

void CactusBomb::Init() {
    s.Kill();
    HideWarning();
    calExploTime = ExploTime;
    if (isActived) modelTrans->SetActive(true);
    else modelTrans->SetLocalScale(startScale);
    Trap::Init();
}

void CactusBomb::SetOff(const Ref<Hero>& hero, float countdown) {
    if (!IsWarning()) Init();
    if (!Ignite(hero)) return;
    calExploTime = countdown;
    Explosion();
}

void CactusBomb::Explosion() {
    const float trembling = calExploTime * startScale.x / 2.4f;  // seconds
    ShowWarning(startScale.x * calExploTime * 0.5f);
    StartSequence();
    s.Append(Tween::ShakeScale(modelTrans, 0.1f, 0.5f));
    for (const float strength : {0.1f, 0.2f}) s.Append(Tween::ShakeScale(modelTrans, trembling, strength, 20, 90, /*fades=*/false));
    s.Append(Tween::ShakeScale(modelTrans, 0.3f, 0.8f)).Append(Tween::Scale(modelTrans, 2.9f, 0.05f));
    s.Call([this] {
        ShowEffect(explodeParticlePrefab, GroundPlace());
        passivesforHero.clear();  // it has none, even when a timer has rolled them
        passivesforEnemy.clear();
        ExplosionDamage();
        HideWarning();
    });
    s.Append(Tween::Scale(modelTrans, startScale.x, 2));
    AppendRefresh();
}

std::optional<BombTrap::Blow> CactusBomb::BlowAt(const Ref<Character>& unit) {
    return unit.As<Enemy>() ? Blow{Side::Hero, heroAttack * 10, 1} : Blow{Side::Enemy, heroMaxHP / 6, 0.75f};
}

void CactusBomb::SetOffNeighbour(const Ref<Trap>& other) {
    constexpr float SHORT_COUNTDOWN = 0.5f;
    if (const Ref<CactusBomb> cactus = other.As<CactusBomb>(); cactus && !cactus->isActived)
        cactus->SetOff(triggerharacter, SHORT_COUNTDOWN);
}

// --- With an animator ---

void AnimatorBomb::Init() {
    s.Kill();
    HideWarning();
    calExploTime = ExploTime;
    if (isActived) modelTrans->SetActive(true);
    Trap::Init();
}

void AnimatorBomb::OnTrigger(const Ref<Hero>& character) {
    Trap::OnTrigger(character);
    if (!IsWarning()) Init();
    if (Ignite(character)) Explosion();
}

void AnimatorBomb::Light() {
    if (const Ref<Hero> leader = InputController::Leader().As<Hero>(); leader && !isActived) OnTrigger(leader);
}

void AnimatorBomb::Explosion() {
    ShowWarning(calExploTime * 0.6f);
    animator->SetTrigger("action");
    StartSequence();
    s.Append(Tween::ShakeScale(modelTrans, 0.2f, 0.5f)).Interval(calExploTime);
    AppendBlasts();
    AppendRefresh();
}

std::optional<BombTrap::Blow> AnimatorBomb::BlowAt(const Ref<Character>& unit) {
    return Blow{unit.As<Enemy>() ? Side::Hero : Side::Enemy, damage, repel};
}

void AnimatorBomb::SetOffNeighbour(const Ref<Trap>& other) {
    if (!other->isActived) other->OnTrigger(triggerharacter);
}

void AnimatorBomb::Describe(Fields& f) {
    BombTrap::Describe(f);
    FIELDS(animator);
    CALLS(Light);
}

}  // namespace game
