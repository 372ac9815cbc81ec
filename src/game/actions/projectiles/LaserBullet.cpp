#include "game/actions/projectiles/LaserBullet.h"

#include "engine/drawing/models/Material.h"
#include "engine/drawing/renderers/Line.h"
#include "engine/drawing/renderers/Particles.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(LaserBullet);
REGISTER(LaserBulletB);

void Beam::OnCreate() {
    Projectile::OnCreate();
    onUpdate.Add(this, [this] { ShotRay(); });
}

void Beam::Init(const Ref<CharactorAction>& action) {
    UpdateSaver = false;
    Projectile::Init(action);
}

void Beam::OnHitOpponentLasar(const Ref<IDamagable>& damagable, const glm::vec3& hitPoint) {
    if (damagable && damagable->_character()) Strike(damagable, nullptr, hitPoint, 1, /*applyPassive=*/true);
}

void Beam::Describe(Fields& f) {
    Projectile::Describe(f);
    FIELDS(HitEffect);
    CALLS(DisablePrepare);
}

// --- LaserBullet ---

void LaserBullet::Init(const Ref<CharactorAction>& action) {
    dissovleTimer = 0;
    Beam::Init(action);
    if (object->Active()) object->SetParent(action->object);
}

void LaserBullet::ShotRay() {
    if (UpdateSaver) return;
    const RayHit hit = Physics::Ray(object->Position(), object->Forward(), range, detectLayer);
    length = hit ? hit.distance : range;
    Draw();
    if (HitEffect) HitEffect->SetPosition(object->Position() + object->Forward() * length);
    const Ref<IDamagable> damagable = hit ? hit.collider->GetComponent<IDamagable>() : nullptr;
    if (!damagable) return;
    OnHitEffectVisual(PointTowards(damagable->object));
    OnHitOpponentLasar(damagable, hit.point);
}

void LaserBullet::DisablePrepare() {
    Beam::DisablePrepare();
    if (object->Active()) object->SetParent(nullptr);
}

void LaserBullet::OnUpdate() {
    if (!UpdateSaver) return;
    dissovleTimer += Time::delta;
    Draw();
}

void LaserBullet::Draw() {
    constexpr float DISSOLVE_SPEED = 5;  // widths a second
    constexpr float OVERLAP = 3;         // gaps that a particle is long, so that the row reads as one beam
    const float gap = 2 * laserScale, width = gap * std::max(1 - DISSOLVE_SPEED * dissovleTimer, 0.f);
    std::vector<glm::vec3> places(static_cast<std::size_t>(std::ceil(length / gap)));
    for (std::size_t i = 0; i < places.size(); ++i) places[i] = {0, 0, gap * static_cast<float>(i)};
    if (const Ref<Particles> row = GetComponent<Particles>()) row->SetPlaces(std::move(places), {width, width, gap * OVERLAP});
}

void LaserBullet::Describe(Fields& f) {
    Beam::Describe(f);
    FIELDS(range, laserScale);
}

// --- LaserBulletB ---

void LaserBulletB::Init(const Ref<CharactorAction>& action) {
    characterAction = action;  // the first ray goes out within the launch
    MaxLength = action->actionRange;
    if (AutoLockTarget) LookDirection();
    Beam::Init(action);
}

void LaserBulletB::LookDirection() {
    if (const Ref<Character>& target = Owner()->currTarget)
        object->LookAt(target->characterCollider ? target->characterCollider->WorldCenter() : target->object->Position());
}

void LaserBulletB::ShotRay() {
    if (!Laser || UpdateSaver) return;
    const RayHit hit = Physics::Ray(object->Position(), object->Forward(), MaxLength, detectLayer);
    const glm::vec3 end = hit ? hit.point : object->Position() + object->Forward() * MaxLength;
    Draw(end);
    if (HitEffect) HitEffect->SetPosition(end + hit.normal * HitOffset);
    if (!hit) {
        if (const Ref<Particles> sparks = HitEffect ? HitEffect->GetComponentInChildren<Particles>() : nullptr) sparks->Stop();
        return;
    }
    if (HitEffect && useLaserRotation) HitEffect->SetRotation(object->Rotation());
    else if (HitEffect) HitEffect->LookAt(HitEffect->Position() + hit.normal);
    for (const Ref<Particles>& effect : object->GetComponentsInChildren<Particles>())
        if (!effect->IsEmitting()) effect->Play();
    OnHitOpponentLasar(hit.collider->GetComponentInParent<IDamagable>(), hit.point);
}

void LaserBulletB::Draw(const glm::vec3& end) {
    const float length = glm::distance(object->Position(), end);
    Laser->SetPoint(0, object->Position());
    Laser->SetPoint(1, end);
    Laser->OwnMaterial()->SetTextureScale("_MainTex", {MainTextureLength * length, 1});
    Laser->OwnMaterial()->SetTextureScale("_Noise", {NoiseTextureLength * length, 1});
    Laser->SetEnabled(true);
}

void LaserBulletB::DisablePrepare() {
    Beam::DisablePrepare();
    if (Laser) Laser->SetEnabled(false);
    for (const Ref<Particles>& effect : object->GetComponentsInChildren<Particles>()) effect->Stop();
}

void LaserBulletB::Describe(Fields& f) {
    Beam::Describe(f);
    FIELDS(Laser);
    FIELDS(HitOffset, useLaserRotation, AutoLockTarget, MainTextureLength, NoiseTextureLength);
}

}  // namespace game
