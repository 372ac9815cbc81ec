/*
 * Turns a cast into units, totems, projectiles, shields or plain objects around the caster.
 * OnCreate settles the kind from the first template, and the making of the object later branches
 * on it. A cast finds a position, checks it against the navigation mesh, draws a template, makes
 * the object in the way its kind needs and then shows the arrival effects. Where there is an area
 * preview, it follows the target from ActionBeforeCast until Cast, and its place can then serve as
 * the aim. The resolved position type, the turn in the template list and the last refreshable
 * totem carry over between casts.
 */
#include "game/actions/summons/SummonSpell.h"

#include "engine/navigation/Navigation.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/displays/Easter_RandomColor.h"
#include "game/actions/explosives/Totem.h"
#include "game/actions/projectiles/PenetrateBulletStayWithCounter.h"
#include "game/actions/projectiles/ProjectileRiders.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/extentions/DamageReductionShield.h"
#include "game/combat/extentions/SkillAddDamageExtention.h"
#include "game/combat/units/Minion.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/equipment/HeroEquipmentPos.h"
#include "game/data/party/PartyManager.h"
#include "game/run/flow/RunState.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/scenes/PoolingManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(SummonSpell);

// The order of the checks decides. An Enemy is also a Character and a Totem also a Projectile, so
// the narrower type has to be asked for first. A Hero template counts as a Minion and is thus
// summoned through the party. No template gives Plain, which lets a spell live on summonTargetKey
// alone.
SummonType SummonTypeOf(const Ref<Object>& prefab) {
    if (!prefab) return SummonType::Plain;
    if (prefab->GetComponent<Enemy>()) return SummonType::Enemy;
    if (prefab->GetComponent<Totem>()) return SummonType::Totem;
    if (prefab->GetComponent<Minion>()) return SummonType::Minion;
    if (prefab->GetComponent<Projectile>()) return SummonType::Projectile;
    if (prefab->GetComponent<Hero>()) return SummonType::Minion;
    if (prefab->GetComponent<SkillAddDamageExtention>()) return SummonType::DamageExtention;
    if (prefab->GetComponent<Character>()) return SummonType::Character;
    return prefab->GetComponent<DamageReductionShield>() ? SummonType::Shield : SummonType::Plain;
}

// The kind is worked out only here. Templates drawn later are made in the way that suits the first
// one, so they have to share its kind.
void SummonSpell::OnCreate() {
    SingleActionRateAction::OnCreate();
    if (!summonTargetPrefab && !summonRandomPrefabs.empty()) summonTargetPrefab = summonRandomPrefabs.front().Prefab;
    summonType = SummonTypeOf(summonTargetPrefab);
    // With minDistance 2 and errorRadius 1 the radius becomes 2.01. If both are 0 they stay so,
    // and a type such as NearbySelf then summons without any spread.
    if (errorRadius < minDistance) errorRadius = minDistance + 0.01f;  // so that Scatter comes to an end
}

// Keeps the present template in a trial, or while the puppet has not loaded or has failed to. The
// summonType from OnCreate is not renewed, so the puppet has to be of the same kind as the
// template it replaces. A filled random list would overrule it at the next draw.
void SummonSpell::ChangeSummonPrefab() {
    const ContentHandle& puppet = VezaruEquipmentPos::puppetHandle;
    if (RunState::IsTrial()) return;
    if (puppet.IsValid() && puppet.IsDone() && !puppet.Failed()) summonTargetPrefab = puppet.GetObject();
}

// --- The cast ---

void SummonSpell::UpdateActionValue(bool asSkill) {
    // The flag sticks: once updated as a skill, the spell goes on applying SkillPower even when a
    // later call passes false.
    isSkill = isSkill || asSkill;
    UpdateSingleActionRate();
    // A rate of 1.5 with 100 attack gives 150, and a SkillPower of 1.2 makes that 180, before
    // SpeedFactor is applied.
    actionValue = singleActionRate * character->Final(BuffType::Attack);
    if (isSkill) actionValue *= character->Final(BuffType::SkillPower);
    actionValue *= SpeedFactor(*character);
}

// An explicit setting wins. By default only projectiles with a rate above 0 count as an attack, so
// a projectile that deals nothing by its rate does not.
bool SummonSpell::CheckIsAttack() const {
    if (isAttack != IsAttack::Default) return isAttack == IsAttack::Attack;
    return summonType == SummonType::Projectile && singleActionRate > 0;
}

void SummonSpell::ActionBeforeCast() {
    SingleActionRateAction::ActionBeforeCast();
    if (!actionAreaPreviewGO) return;
    // Ends the mover of an earlier preparation, so that two routines don't pull the same preview.
    StopRoutine(actionAreaFollowTarget);
    actionAreaFollowTarget = StartRoutine(MovePreview());
}

// Runs until Cast stops it or the caster dies, and only the second way hides the preview here.
// While there is no current target the preview stays where it is.
Routine SummonSpell::MovePreview() {
    constexpr glm::vec3 BEYOND{0, 0, 0.2f};
    while (!character->isDying) {
        if (const Ref<Character> target = character->currTarget) {
            // Spells that aim at the target summon where the preview stands, so that can't tell it where to go.
            const glm::vec3 goal = summonPositionType == SummonPosition::Target ? target->object->Position() : GetSummonPosition(target);
            // Covers a share of the remaining way, so the preview slows down as it gets near. At
            // targetingSpeed 1 and a frame of 0.02 seconds that is 2 percent. The clamp keeps a
            // long frame from carrying it past the goal.
            const float share = std::clamp(targetingSpeed * Time::delta, 0.f, 1.f);
            actionAreaPreviewGO->SetPosition(glm::mix(actionAreaPreviewGO->Position(), goal + BEYOND, share));
        }
        co_await NextFrame();
    }
    actionAreaPreviewGO->SetActive(false);
}

void SummonSpell::Cast(const Ref<Character>& target) {
    SingleActionRateAction::Cast(target);
    // The preview has to stand still before positions are drawn, since the Target type reads its
    // place as the aim.
    StopRoutine(actionAreaFollowTarget);
    if (SummonPerFrame) StartRoutine(SummonOneAFrame(target));
    else SummonCore(target, summonCount);
}

// A given position skips GetSummonPosition, so the whole count shares that one place and
// SummonPerFrame has no effect.
void SummonSpell::Cast(const glm::vec3& position) {
    SingleActionRateAction::Cast(position);
    SummonCore(position, summonCount);
}

// Takes the target by value because the routine outlives the call that started it. The position is
// worked out anew in each frame, so later summons follow a target that moves.
Routine SummonSpell::SummonOneAFrame(Ref<Character> target) {
    for (int i = 0; i < summonCount; ++i) {
        SummonCore(target, 1);
        co_await NextFrame();
    }
}

// Where the position type draws at random, each summon gets a draw of its own; otherwise one
// position serves the whole count. FarAround and Target are named apart because they go this way
// even with errorRadius 0.
void SummonSpell::SummonCore(const Ref<Character>& target, int count) {
    const bool scatters =
        errorRadius > 0 || summonPositionType == SummonPosition::Target || summonPositionType == SummonPosition::FarAround;
    if (!scatters) return SummonCore(GetSummonPosition(target), count);
    for (int i = 0; i < count; ++i) SummonCore(GetSummonPosition(target), 1);
}

void SummonSpell::SummonCore(const glm::vec3& position, int count) {
    // Only Launch sets summonedObject, and only with canRefreshSummonRemainTime, so other spells
    // pass by here. A call for several at one place skips the refresh and summons anew.
    if (count == 1 && summonedObject && summonedObject->IsOutFor(character)) return summonedObject->ResetRemainTime(additionalTotemTime);
    // A place that GroundAt refuses yields nothing, and no other is tried.
    const std::optional<glm::vec3> place = GroundAt(position);
    for (int i = 0; place && i < count; ++i) {
        // Draws before each summon, so one cast can mix templates.
        PickPrefab();
        if (!SummonOne(*place)) return;
        ShowArrival(*place);
    }
}

// --- Where ---

glm::vec3 SummonSpell::Scatter() const {
    glm::vec3 offset;
    // Draws again until the offset is at least minDistance long. This ends only if the radius
    // leaves room beyond that distance, which OnCreate sees to.
    do offset = ActionUtility::RandomInSquare(errorRadius);
    while (glm::length(offset) < minDistance);
    return offset;
}

// The extra 1 keeps the result off the caster's own spot: bounds of 0 and 3 give 1 to 4 metres
// ahead.
glm::vec3 SummonSpell::Ahead(float least, float most) const {
    return character->object->Position() + character->object->Forward() * (Random::Range(least, most) + 1);
}

// An enemy looks for a hero among its opponents within actionRange, while others take the leader
// of their group. Without either, the caster's own position stands in, so callers get a usable
// point in any case.
glm::vec3 SummonSpell::HeroAnchor() const {
    const bool isEnemy = bool(character.As<Enemy>());
    const Ref<Character> hero = isEnemy            ? character->actionManager->GetHeroOpponentInRange(actionRange, canTargetImmune)
                                : character->group ? character->group->Leader()
                                                   : nullptr;
    if (!hero && isEnemy) Log::Info("No Hero in Range");
    return (hero ? hero : character)->object->Position();
}

glm::vec3 SummonSpell::GetSummonPosition(const Ref<Character>& target) {
    const glm::vec3 here = character->object->Position();
    switch (summonPositionType) {
        case SummonPosition::Target: {
            // The preview is preferred to the target itself, so a target that outran it can
            // escape. With no target the aim is a random point ahead, up to actionRange plus 1
            // metre away.
            const glm::vec3 aim = target ? (actionAreaPreviewGO ? actionAreaPreviewGO : target->object)->Position() : Ahead(0, actionRange);
            return aim + Scatter();
        }
        case SummonPosition::Forward: return Ahead(minDistance, errorRadius);
        case SummonPosition::NearbySelf: return here + Scatter();
        case SummonPosition::FarAround:
            // The centre lies at three quarters of the range along both x and z of the world,
            // whichever way the caster faces. A range of 8 puts it 6 metres off on each axis.
            return here + ActionUtility::RandomInSquare(actionRange / 4) + glm::vec3(0.75f, 0, 0.75f) * actionRange;
        case SummonPosition::FollowSelf: return here;
        case SummonPosition::RedMageBullet_Duplicated:
            return RedMageBullet::instance ? RedMageBullet::instance->object->Position() : Ahead(0, errorRadius);
        case SummonPosition::NearbyThis: return object->Position() + Scatter();
        case SummonPosition::HeroPosition: return HeroAnchor() + ActionUtility::RandomInSquare(errorRadius);
        case SummonPosition::DependByPlayerActionRange: break;
    }
    constexpr float FAR_REACH = 10;  // metres
    const Ref<Character> leader = character->group ? character->group->Leader() : nullptr;
    const bool reachesFar = leader && leader->actionManager->actions.at(0)->action->actionRange > FAR_REACH;
    // Writes the answer back, so the leader's reach is judged once and later casts keep the
    // result. A reach of exactly 10 still gives Target. The leader needs at least one action, as
    // at(0) throws on an empty list.
    summonPositionType = reachesFar ? SummonPosition::HeroPosition : SummonPosition::Target;
    // The qualified name keeps the call in this class, so an override is not entered a second
    // time. It recurses just once, since the type has been resolved.
    return SummonSpell::GetSummonPosition(target);
}

// Gives the place to use, or nothing if there is no ground within SUMMON_GROUND_RADIUS or no
// complete path from there to the map's exit. That path check keeps units from landing where they
// would be cut off. With ignoreNavMeshChecking the position is taken as it is.
std::optional<glm::vec3> SummonSpell::GroundAt(const glm::vec3& position) const {
    std::optional<glm::vec3> place = position;
    if (!ignoreNavMeshChecking) {
        place = Navigation::NearestPoint(position, SUMMON_GROUND_RADIUS);
        const Ref<Object> exit = MapManager::instance ? MapManager::instance->teleportTrans : nullptr;
        if (!place || (exit && !Navigation::FindPath(*place, exit->Position()).Complete())) return std::nullopt;
    }
    // The height is set after the mesh search, which would otherwise replace it. ForceYToZero wins
    // over YPosition.
    if (ForceYToZero) place->y = SUMMON_HEIGHT;
    else if (YPosition >= 0) place->y = YPosition;
    return place;
}

// --- What ---

void SummonSpell::PickPrefab() {
    if (summonRandomPrefabs.empty()) return;
    if (summonInOrder) {
        summonTargetPrefab = summonRandomPrefabs[summonOrder].Prefab;
        // Wraps around after the last template, and the turn carries over to the next cast.
        summonOrder = (summonOrder + 1) % summonRandomPrefabs.size();
        return;
    }
    // Walks the list and takes each chance off the draw. With 0.5, 0.3 and 0.2, a draw of 0.6
    // misses the first, leaves 0.1 and takes the second. If the chances add up to less than 1, a
    // draw beyond them keeps the template used before.
    float drawn = Random::Value();
    for (const SummonRandomPrefab& entry : summonRandomPrefabs) {
        if (drawn <= entry.Percentage) {
            summonTargetPrefab = entry.Prefab;
            return;
        }
        drawn -= entry.Percentage;
    }
}

bool SummonSpell::SummonOne(const glm::vec3& place) {
    const bool isUnit = summonType == SummonType::Enemy || summonType == SummonType::Minion || summonType == SummonType::Character;
    // The key comes before the check for a template, so it works without one. Units don't ride on
    // the caster and ignore it.
    if (!isUnit && summonPositionType == SummonPosition::FollowSelf && !summonTargetKey.empty()) {
        SummonByKey();
        return false;
    }
    if (!summonTargetPrefab) return false;
    if (summonType == SummonType::Enemy) SummonEnemy(place);
    else if (summonType == SummonType::Minion) SummonMinion(place);
    else if (summonType == SummonType::Plain || summonType == SummonType::Character) SummonPlain(place);
    else SummonPooled(place);
    return true;
}

void SummonSpell::SummonPlain(const glm::vec3& place) {
    const Ref<Object> made = TakeFromPool(summonTargetPrefab, place);
    Turn(made);
    if (worldScaleFixed) made->SetLocalScale(1);
    // A bare Character has no manager here to set it up, as enemies and minions do, so it is
    // initialised on the spot.
    if (summonType == SummonType::Character) made->GetComponent<Character>()->Init();
}

void SummonSpell::SummonEnemy(const glm::vec3& place) {
    const Ref<Enemy> caster = character.As<Enemy>();
    // The elite flag is passed on only if the spell asks for it and the caster is itself an elite
    // enemy; a hero's summons don't get it.
    const Ref<Enemy> enemy =
        EnemyGenerateManager::instance->SummonNewEnemy(place, summonTargetPrefab, summonWithSameRare && caster && caster->isElite);
    if (summonController) summonController->Add(enemy);
    if (easter_Random) easter_Random->Paint(enemy->object);
    Turn(enemy->object);
    if (worldScaleFixed) enemy->object->SetLocalScale(1);
}

// A puppet strikes and is struck with what its master wears. What he gets later reaches it by itself.
static void ShareGear(const Ref<Character>& master, const Ref<Minion>& puppet) {
    for (const BuffType type : {BuffType::ActionSpeed, BuffType::MeleeAttackReceiveRate, BuffType::RangeAttackReceiveRate})
        puppet->CopyStatFrom(master, type, 1);
    puppet->ReCalculateBuff(BuffType::ActionSpeed);  // its motions keep to it
    puppet->passiveSkills = master->passiveSkills;
}

void SummonSpell::SummonMinion(const glm::vec3& place) {
    const Ref<Minion> minion = PartyManager::instance->SummonMinion(place, summonTargetPrefab, character);
    if (summonController) summonController->Add(minion);
    const Ref<ActionManager> manager = minion->actionManager;
    // Takes the caster's details and gear and leaves at once, so the resets at the end apply only
    // to the other two ways.
    if (CopyAttackDetail) {
        manager->CopyDetailFrom(character);
        return ShareGear(character, minion);
    }
    if (CopyAttack) {
        manager->InitActionData(-1, /*skipInitAtk=*/false);
        manager->CopySingleProperty(character, BuffType::Attack, 1);
    } else {
        for (const BuffProperty& share : MultiplyProperties) manager->CopySingleProperty(character, share.buffType, share.amount);
    }
    // Has to follow the copying, so that attack values are reset with the copied stats in place.
    manager->ResetAttackValue();
    minion->immuneTimer = 1;
}

// The object arrives through a callback, by which time the caster may be gone; it then goes back
// to the pool instead of being attached.
void SummonSpell::SummonByKey() {
    const auto attach = [caster = character->object](const Ref<Object>& made) {
        if (!caster) return ReturnToPool(made);
        made->SetParent(caster);
        made->SetLocalPosition(glm::vec3(0));
    };
    PoolingManager::instance->GetGameObject(summonTargetKey, attach, worldScaleFixed ? nullptr : character->object);
}

void SummonSpell::SummonPooled(const glm::vec3& place) {
    const Ref<Object>& caster = character->object;
    const bool rides = summonPositionType == SummonPosition::FollowSelf;
    // A shield that the caster already wears is found by the name of its pooled copy and started
    // anew, so repeated casts don't stack shields. Its old extension is removed before Init sets
    // it up again.
    if (const Ref<Object> worn =
            rides && summonType == SummonType::Shield ? caster->Child(summonTargetPrefab->name + "(Clone)") : nullptr) {
        const Ref<DamageReductionShield> shield = worn->GetComponent<DamageReductionShield>();
        shield->RemoveExtention();
        shield->Init();
        return;
    }
    // With worldScaleFixed the object is taken without a parent and attached afterwards, instead
    // of starting out under a caster who may be scaled.
    const Ref<Object> made =
        rides && !worldScaleFixed ? TakeFromPoolUnder(summonTargetPrefab, caster) : TakeFromPool(summonTargetPrefab, place);
    if (rides) {
        made->SetParent(caster);
        made->SetLocalPosition(glm::vec3(0));
        if (dontDestroyByParent) character->dontDestroyTrans.push_back(made);
    }
    Turn(made);  // before the launch, which takes its direction from it
    if (const Ref<Projectile> projectile = made->GetComponent<Projectile>()) Launch(projectile);
}

namespace {

// Gives the bullet to the first action of the wanted type and stops, so further actions of that
// type keep what they had. Empty entries are passed over.
template <class Action> void HandBulletToFirst(const ActionManager& manager, const Ref<PenetrateBulletStayWithCounter>& bullet) {
    for (const auto& situation : manager.actions) {
        const Ref<Action> user = situation ? situation->action.template As<Action>() : nullptr;
        if (!user) continue;
        user->spawnedBullet = bullet;
        return;
    }
}

}  // namespace

// Init comes before the follow rider, which is given the projectile once that has been set up. A
// bullet with a counter is also handed to the caster's stack, control and destroy actions, which
// then work on this bullet in place of an earlier one.
void SummonSpell::Launch(const Ref<Projectile>& projectile) {
    if (summonController) summonController->Add(projectile);
    projectile->Init(this);
    if (const Ref<ProjectileFollow> follow = projectile->GetComponent<ProjectileFollow>()) follow->Init(projectile);
    if (canRefreshSummonRemainTime) summonedObject = projectile.As<Totem>();
    if (const Ref<PenetrateBulletStayWithCounter> counter = projectile.As<PenetrateBulletStayWithCounter>()) {
        HandBulletToFirst<PenetrateBulletCounterStackAction>(*character->actionManager, counter);
        HandBulletToFirst<PenetrateBulletControlAction>(*character->actionManager, counter);
        HandBulletToFirst<PenetrateBulletDestroyAction>(*character->actionManager, counter);
    }
}

// Follows the rotation of the spell's own object, not that of the caster. RandomRotation comes
// second and overrides it: x and z stay those of the spell, and y is drawn from the full circle.
void SummonSpell::Turn(const Ref<Object>& summoned) const {
    if (followRotation) summoned->SetRotation(object->Rotation());
    if (!RandomRotation) return;
    const glm::vec3 own = object->EulerAngles();
    summoned->SetEulerAngles({own.x, Random::Range(0.f, 360.f), own.z});
}

void SummonSpell::ShowArrival(const glm::vec3& place) const {
    if (onHitParticleEffect != OnHitParticleEffect::None) {
        const std::vector<std::string>& keys = ReferenceAssets::instance->OnHitParticleAssetKeys;
        // The enum value serves as an index into the asset keys, and one beyond the list shows
        // nothing.
        if (const auto kind = static_cast<std::size_t>(onHitParticleEffect); kind < keys.size()) ShowEffect(keys[kind], place);
    }
    // Shown at SUMMON_HEIGHT even if the summoned object stands higher.
    if (previewHit) TakeFromPool(previewHit, {place.x, SUMMON_HEIGHT, place.z})->SetLocalScale(hitScale);
}

// --- What content says of it ---

void SummonRandomPrefab::Describe(Fields& f) { FIELDS(Prefab, Percentage); }

void SummonSpell::Describe(Fields& f) {
    SingleActionRateAction::Describe(f);
    FIELDS(summonTargetPrefab, summonRandomPrefabs, summonInOrder, summonTargetKey, summonCount, SummonPerFrame, summonController);
    FIELDS(summonPositionType, errorRadius, minDistance, ignoreNavMeshChecking, ForceYToZero, YPosition, followRotation, RandomRotation);
    FIELDS(worldScaleFixed, dontDestroyByParent, targetingSpeed, previewHit, hitScale);
    FIELDS(summonWithSameRare, easter_Random, CopyAttackDetail, CopyAttack, MultiplyProperties);
    FIELDS(canRefreshSummonRemainTime, additionalTotemTime, overrideTotemBuff);
    CALLS(ChangeSummonPrefab);
}

}  // namespace game
