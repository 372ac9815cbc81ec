#include "game/actions/projectiles/ProjectileRiders.h"

#include "engine/physics/Body.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/projectiles/Projectile.h"
#include "game/actions/range/RangeAttack.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/shell/audio/AudioManager.h"

namespace game {

REGISTER(ActionCaller);
REGISTER(ProjectileCaster);
REGISTER(ProjectileFollow);
REGISTER(ProjectileFollowTarget);
REGISTER(RedMageBullet);
REGISTER(TransformSetter);

// --- ActionCaller ---

Ref<ActionManager> ActionCaller::FindActionManager() const {
    if (findFrom != AMONG_MINIONS) return nullptr;
    const std::vector<Ref<Character>>& party = InputController::instance->players->characters;
    for (std::size_t i = 1; i < party.size(); ++i)
        if (party[i] && party[i]->ID == findId && !party[i]->isDying) return party[i]->actionManager;
    return nullptr;
}

void ActionCaller::CastAction() {
    const Ref<ActionManager> called = FindActionManager();
    const std::shared_ptr<ActionSituation> situation = called ? called->SituationAt(callActionNumber) : nullptr;
    if (!situation) return;
    const Ref<SkillSystem> skills = called->character->skillSystem;
    if ((skills ? skills->currSP : 0) < situation->SPPerCost || !called->CheckCoolDown(situation)) return;
    called->StartRoutine(Answer(called, situation, target ? target : object));  // there it outlives the projectile
}

Routine ActionCaller::Answer(Ref<ActionManager> called, std::shared_ptr<ActionSituation> situation, Ref<Object> place) {
    constexpr float WIND_UP = 0.6f;  // seconds
    const Ref<Character> unit = called->character;
    const Ref<SkillSystem> skills = unit->skillSystem;
    if (skills) skills->isUsingSkill = true;
    AudioManager::Play("Skill");
    glm::vec3 point = place->Position();
    unit->FaceTarget(point);
    for (const double end = Time::now + WIND_UP; ActionUtility::IsAhead(end);) {
        co_await NextFrame();
        if (place && place->Active()) point = place->Position();
        else place = nullptr;  // pooled: it may come back as another shot
    }
    if (unit->isDying) co_return;
    unit->FaceTarget(point);
    called->targetCachedPosition = point;
    situation->action->Cast(point);
    if (!skills) co_return;
    if (situation->SPPerCost > 0)
        skills->ReduceSPByAnimation(situation->SPPerCost, situation->SPDropTime, /*forceReduce=*/false,
                                    situation->action->StopAddSPDuringAction);
    skills->EndSkill();  // no state of its animator will
}

void ActionCaller::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(findFrom, findId, callActionNumber, target);
    CALLS(CastAction);
}

// --- ProjectileCaster ---

void ProjectileCaster::Cast(int no) {
    const Ref<ActionManager> manager = GetComponent<Projectile>()->Owner()->actionManager;
    if (const auto situation = manager ? manager->SituationAt(no) : nullptr) situation->action->Cast(object->Position());
}

void ProjectileCaster::Describe(Fields& f) {
    Component::Describe(f);
    CALLS(Cast);
}

// --- ProjectileFollow ---

void ProjectileFollow::Init(const Ref<Projectile>& projectile) {
    const Ref<Character> leader = isFollowLeader && projectile->Owner()->group ? projectile->Owner()->group->Leader() : nullptr;
    followTarget = leader ? leader->object : projectile->characterAction->object;
}

void ProjectileFollow::OnUpdate() {
    if (followTarget) object->SetPosition(followTarget->Position());
    else if (followTarget.IsSet()) Destroy(object);
}

void ProjectileFollow::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(isFollowLeader);
}

// --- ProjectileFollowTarget ---

void ProjectileFollowTarget::Init() {
    constexpr float STEEPER = 1.3f;
    projectile = GetComponent<Projectile>();
    targetpos = projectile->characterAction.As<RangeAttack>()->casheTargetPos;
    projectile->rb->velocity = {0, STEEPER * projectile->rb->velocity.y, 0};
}

void ProjectileFollowTarget::OnPhysicsStep() {
    constexpr float SHARE = 0.02f;
    if (!projectile || projectile->rb->freezePosition) return;
    const glm::vec3 here = object->Position();
    object->LookAt({targetpos.x, here.y, targetpos.z});
    object->Translate(object->Forward() * glm::distance(here, targetpos) * SHARE * speed);
}

void ProjectileFollowTarget::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(speed);
    CALLS(Init);
}

void TransformSetter::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(hardSetRotation);
}

}  // namespace game
