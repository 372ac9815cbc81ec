/*
 * Lets a projectile summon plain objects, totems or further projectiles in the course of its
 * flight. Casting first refreshes the value from the projectile's action, then rolls the chance,
 * draws places around the projectile and takes a template from the pool for each that has ground.
 * What is launched gets the same action as its parent and this component's share of the value as
 * damage. Unlike SummonSpell, it tries other places when one has no ground.
 */
#include "game/actions/summons/SummonSpellSub.h"

#include "engine/navigation/Navigation.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/projectiles/Projectile.h"
#include "game/actions/projectiles/ProjectileRiders.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(ProjectileAction);
REGISTER(SummonSpellSub);

void ProjectileAction::OnCreate() {
    if (!projectile) projectile = GetComponentInParent<Projectile>();
}

// Once the action can't be read any more, the last value stays, so a projectile that outlives its
// action keeps its damage. An action value of 200 with actionRadio 0.25 gives 50.
void ProjectileAction::UpdateActionValue() {
    if (projectile->characterAction.IsReadable()) actionValue = projectile->characterAction->actionValue * actionRadio;
}

void ProjectileAction::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(projectile, actionRadio, actionRange);
    CALLS(Init, Cast);
}

// --- SummonSpellSub ---

void SummonSpellSub::Cast() {
    constexpr int TRIES = 20;  // places without ground, in one cast
    ProjectileAction::Cast();
    // One draw decides for the whole cast unless eachCountRollChance is set. With summonChance
    // 0.3, a draw of 0.2 lets the full count through and 0.5 lets none.
    float drawn = Random::Value();
    // Misses add up over the whole cast and are not reset by a success, so the loop ends even
    // where ground is rare. Another try after a miss rolls its chance again if eachCountRollChance
    // is set.
    for (int made = 0, misses = 0; made < summonCount && misses < TRIES;) {
        if (eachCountRollChance) drawn = Random::Value();
        if (drawn > summonChance) return;
        std::optional<glm::vec3> place = DrawPosition();
        if (!ignoreNavMeshChecking) place = Navigation::NearestPoint(*place, SUMMON_GROUND_RADIUS);
        if (!place) {
            if (summonOnlyOnNavMesh) return;
            ++misses;
            continue;
        }
        if (ForceYToZero) place->y = SUMMON_HEIGHT;
        if (!SummonOne(*place)) return;
        ++made;
    }
}

glm::vec3 SummonSpellSub::DrawPosition() const {
    const glm::vec3 here = projectile->object->Position(), forward = projectile->object->Forward();
    switch (summonPositionType) {
        case SummonPosition::Target: return here + forward + ActionUtility::RandomInSquare(errorRadius);
        case SummonPosition::Nearby: return here + ActionUtility::RandomInSquare(errorRadius);
        case SummonPosition::NearbyThis: return object->Position() + ActionUtility::RandomInSquare(errorRadius);
        case SummonPosition::FollowSelf: return here;
        case SummonPosition::FarAround: {
            // Whole numbers, with the half rounded down: a range of 5 draws from 2 upwards. Both
            // offsets are positive along the world's axes.
            const int x = Random::Range(actionRange / 2, actionRange), z = Random::Range(actionRange / 2, actionRange);
            return here + glm::vec3(x, 0, z);
        }
        case SummonPosition::RedMageBullet:
            if (RedMageBullet::instance) return RedMageBullet::instance->object->Position();
            break;
        case SummonPosition::Forward: break;
    }
    // Serves Forward, and RedMageBullet when there is no such bullet. An errorRadius of 3 gives 1
    // to 4 metres ahead.
    return here + forward * (Random::Range(0.f, errorRadius) + 1);
}

bool SummonSpellSub::SummonOne(const glm::vec3& place) {
    const SummonType kind = SummonTypeOf(summonTargetPrefab);
    // Makes nothing but returns true, so the cast counts it as done and runs to its end.
    if (kind == SummonType::Enemy || kind == SummonType::Minion) return true;
    const bool isLaunched = kind == SummonType::Totem || kind == SummonType::Projectile;
    const bool rides = isLaunched && summonPositionType == SummonPosition::FollowSelf;
    // The key is used only if the template is a totem or a projectile, so a template is needed
    // beside it to tell the kind.
    if (rides && !summonTargetKey.empty()) {
        PoolingManager::instance->GetGameObject(summonTargetKey, {}, object);
        return false;
    }
    const Ref<Object> made = rides ? TakeFromPoolUnder(summonTargetPrefab, object) : TakeFromPool(summonTargetPrefab, place);
    if (!made) return false;
    if (followRotation) made->SetRotation(object->Rotation());
    if (!isLaunched) return true;
    const Ref<Projectile> summoned = made->GetComponent<Projectile>();
    if (summonController) summonController->Add(summoned);
    summoned->Init(projectile->characterAction);
    // Set after Init, so that this component's share is what counts.
    summoned->damage = actionValue;
    return true;
}

void SummonSpellSub::Describe(Fields& f) {
    ProjectileAction::Describe(f);
    FIELDS(summonTargetPrefab, summonTargetKey, summonCount, summonChance, eachCountRollChance, summonPositionType, errorRadius);
    FIELDS(ignoreNavMeshChecking, summonOnlyOnNavMesh, ForceYToZero, followRotation, summonController);
}

}  // namespace game
