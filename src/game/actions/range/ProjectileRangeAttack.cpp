#include "game/actions/range/ProjectileRangeAttack.h"

#include "engine/physics/Physics.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/projectiles/Projectile.h"
#include "game/combat/units/Character.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(ProjectileRangeAttack);
REGISTER(MuiltProjectileRangeAttack);

void ProjectileRangeAttack::Cast(const Ref<Character>&) { SpawnProjectileInProjectile(SetUpAndAim()); }

glm::vec3 ProjectileRangeAttack::SetUpAndAim() {
    SetUpWhenCast();
    if (UpdateCachedPositionBeforeShot) UpdateCachedPosition();
    return character->actionManager->targetCachedPosition;
}

void ProjectileRangeAttack::UpdateCachedPosition() {
    const Ref<ActionManager> manager = character->actionManager;
    const Ref<Character> target =
        character->currTarget ? character->currTarget : manager->GetOpponentInRange(actionRange, /*canTargetImmune=*/false);
    const Ref<Object> aim = target ? target->object : defaultTargetPos ? defaultTargetPos : character->object;
    manager->targetCachedPosition = aim->Position();
}

Ref<Projectile> ProjectileRangeAttack::SpawnProjectileInProjectile(const glm::vec3& targetPos) {
    casheTargetPos = targetPos + ActionUtility::RandomInSquare(shift);
    const Ref<Projectile> shell = TakeBullet(Muzzle(), Muzzle(), casheTargetPos);
    if (!shell) return nullptr;
    shell->ySpeed = -0.5f * Physics::gravity.y * projectileTime;
    shell->speed = projectileTime == 0 ? 0 : glm::distance(object->Position(), casheTargetPos) / projectileTime;
    Launch(shell);
    if (previewHit) {
        const Ref<Object> mark = PoolingManager::instance->GetGameObject(previewHit);
        mark->SetPosition(casheTargetPos);
        mark->SetLocalScale(hitScale);
        mark->SetActive(true);
    }
    return shell;
}

void ProjectileRangeAttack::Describe(Fields& f) {
    RangeAttack::Describe(f);
    FIELDS(projectileTime, previewHit, hitScale, UpdateCachedPositionBeforeShot, defaultTargetPos);
}

void MuiltProjectileRangeAttack::Cast(const Ref<Character>&) { StartRoutine(Lob(SetUpAndAim())); }

Routine MuiltProjectileRangeAttack::Lob(glm::vec3 targetPos) {
    for (int i = 0; i < shootPerOnce && !character->isDying; ++i) {
        SpawnProjectileInProjectile(targetPos);
        if (delayPerShoot <= 0) continue;
        co_await Seconds(delayPerShoot);
    }
}

void MuiltProjectileRangeAttack::Describe(Fields& f) {
    ProjectileRangeAttack::Describe(f);
    FIELDS(shootPerOnce, delayPerShoot);
}

}  // namespace game
