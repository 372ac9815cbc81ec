#include "game/actions/moves/JumpAttack.h"

#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/text/Numbers.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/combat/units/Character.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/Holds.h"

namespace game {

REGISTER(JumpAttack);
REGISTER(LancerJumpAttack);
REGISTER(RepositionJump);
REGISTER(LauraJumpAttack);

namespace {

constexpr glm::vec3 BESIDE_TARGET{0, 0, 0.2f};  // so that the push of the landing has a direction
constexpr float LANDING_GAP = 0.3f;             // metres

// A target may be in the air, or over water.
glm::vec3 OnGround(const glm::vec3& place) { return Navigation::NearestPoint(place, 10).value_or(place); }

}  // namespace

void JumpAttack::OnCreate() {
    CharactorAction::OnCreate();
    DamageRange::SortByRate(damageRanges);
}

// --- Before the leap ---

void JumpAttack::ActionBeforeCast() {
    if (std::exchange(startedJump, false)) StopAllRoutines();
    if (holdsUnit) BackToIdleState();
    StandForMove();
    targetPos = OnGround((character->currTarget ? character->currTarget : character)->object->Position() + BESIDE_TARGET);
    StopRoutine(lockIEnumerator);
    if (actionAreaPreviewGO) {
        actionAreaPreviewGO->SetActive(false);  // of a leap that this one cuts short: it must fill anew
        lockIEnumerator = StartRoutine(FollowTarget());
    }
    ForgetBossDamage();
}

Routine JumpAttack::FollowTarget() {
    const float share = glm::clamp(followSpeed * static_cast<float>(Time::STEP), 0.f, 1.f);
    actionAreaPreviewGO->SetActive(true);
    glm::vec3 followed = targetPos;
    while (!startedJump && !character->isDying) {
        if (character->currTarget) followed = glm::mix(followed, character->currTarget->object->Position() + BESIDE_TARGET, share);
        targetPos = OnGround(followed);
        actionAreaPreviewGO->SetPosition(targetPos);
        co_await NextFrame();
    }
    if (character->isDying) actionAreaPreviewGO->SetActive(false);
}

// --- In the air ---

void JumpAttack::Cast(const Ref<Character>&) {
    startedJump = holdsUnit = true;
    character->isRepelDisable = true;
    character->actionManager->isLockingRotation = true;
    if (character->charAnim) character->charAnim->ResetTrigger("EndJump");
    StopRoutine(dashIEnumerator);
    dashIEnumerator = StartRoutine(Jump());
}

float JumpAttack::WayLeft() const { return glm::distance(character->object->Position(), targetPos); }
float JumpAttack::PlainShare() const { return LerpSpeedRelated ? lerpSpeed * std::min(WayLeft(), 2.f) : lerpSpeed; }

bool JumpAttack::IsNearGround(float metres) const {
    return Navigation::HasGround(object->Position(), (character->agent ? character->agent->baseOffset : 0) + metres);
}

JumpAttack::Arc JumpAttack::TakeOff() const {
    Arc arc{.rise = height * 0.5f, .fall = gravity * 2.2f, .share = PlainShare()};
    if (!DistanceRelated) return arc;
    const float distance = std::max(WayLeft(), 0.01f);
    arc.fall /= std::min(distance, 5.f) / 3;
    arc.share /= std::min(distance, 2.f) / 3;
    return arc;
}

bool JumpAttack::HasLanded() const {
    return (!StopOnlyAtTarpos && object->Position().y < LANDING_GAP) || (!ignoreNavMesh && IsNearGround(LANDING_GAP)) ||
           WayLeft() <= LANDING_GAP;
}

bool JumpAttack::Advance(Arc& arc) {
    for (int i = 0; i < arc.stepsInAFrame; ++i) {
        const glm::vec3 here = character->object->Position();
        glm::vec3 next = glm::mix(here, targetPos, glm::clamp(arc.share, 0.f, 1.f));
        next.y = here.y + arc.rise;
        character->object->SetPosition(next);
        arc.rise -= arc.fall;
        const bool hasFallenThrough = next.y < targetPos.y - LANDING_GAP;  // a fast fall can step over every other test
        if (arc.rise < 0 && (hasFallenThrough || HasLanded())) return false;
    }
    return true;
}

Routine JumpAttack::Jump() {
    Arc arc = TakeOff();
    const glm::vec3 previewPlace = actionAreaPreviewGO ? actionAreaPreviewGO->Position() : glm::vec3(0);
    SetAirborne(true);
    // A run's end cuts nothing short: who is in the air comes down.
    while (GameManager::instance->currGameState != GameManager::GameState::GameLoad && Advance(arc)) {
        if (actionAreaPreviewGO) actionAreaPreviewGO->SetPosition(previewPlace);
        if (character->isDying) arc.rise = std::min(arc.rise, 0.f);
        co_await Seconds(Time::STEP);
    }
    if (actionAreaPreviewGO) actionAreaPreviewGO->SetActive(false);
    SetAirborne(false);
    if (character->isDying) co_return;

    if (character->charAnim) character->charAnim->SetTrigger("EndJump");
    damagedCharacters.clear();
    co_await Strike();
    BackToIdleState();
}

void JumpAttack::SetAirborne(bool isAirborne) {
    if (std::exchange(character->isJumping, isAirborne) && !isAirborne) {
        const glm::vec3 here = character->object->Position(), below(here.x, targetPos.y, here.z);
        character->object->SetPosition(character->isDying ? below : OnGround(below));  // also when the leap is cut short
    }
    if (character->stateEffectControl && character->stateEffectControl->shadow)
        character->stateEffectControl->shadow->SetActive(!isAirborne);
}

// --- On the ground again ---

Routine JumpAttack::Strike() {
    co_await Seconds(0.1);
    PlayEffect();
    HitAround();
    for (const int chained : JumpChainAction) character->actionManager->ForceCast(chained);
    co_await Seconds(0.7);
}

void JumpAttack::HitAround() {
    for (const DamageRange& range : damageRanges) DaulDamageInRange(range);
}

void JumpAttack::BackToIdleState() {
    holdsUnit = false;
    SetAirborne(false);
    character->actionManager->isLockingRotation = false;
    character->actionManager->BackToIdle();
    character->actionManager->SetMoveEnable(1);
}

void JumpAttack::OnDisable() {
    if (holdsUnit && character && !character->isDying) BackToIdleState();
}

void JumpAttack::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(damageRanges, height, gravity, lerpSpeed, followSpeed, LerpSpeedRelated, DistanceRelated, StopOnlyAtTarpos, ignoreNavMesh);
    FIELDS(JumpChainAction);
}

// --- The lancer's ---

void LancerJumpAttack::Cast(const Ref<Character>& target) {
    Log::Info("Jump Casting - Target: " + (target ? target->object->name : ""));
    JumpAttack::Cast(target);
}

JumpAttack::Arc LancerJumpAttack::TakeOff() const {
    Log::Info("Start Jump to: (" + ToText(targetPos.x, "0.00") + ", " + ToText(targetPos.y, "0.00") + ", " + ToText(targetPos.z, "0.00") +
              ")");
    return {.rise = height * 0.25f, .fall = gravity, .share = PlainShare(), .stepsInAFrame = 2};
}

bool LancerJumpAttack::HasLanded() const { return IsNearGround(0.1f) || WayLeft() <= 0.05f || object->Position().y < -LANDING_GAP; }

Routine LancerJumpAttack::Strike() {
    Log::Info("StopJump");
    HitAround();
    PlayEffect();
    co_await Seconds(0.8);
}

// --- To another place ---

void RepositionJump::ActionBeforeCast() {
    targetPos = ChooseLanding();
    startedJump = false;
    StandForMove();
}

glm::vec3 RepositionJump::ChooseLanding() const {
    constexpr int TRIES = 10;
    const glm::vec3 here = character->object->Position();
    if (!targetPoss.empty()) {
        const Ref<Object> point = targetPoss[static_cast<std::size_t>(Random::Range(0, static_cast<int>(targetPoss.size())))];
        return point ? point->Position() : here;
    }
    for (int i = 0; i < TRIES && character->currTarget && !ignoreNavMesh; ++i) {
        const glm::vec3 place = character->currTarget->object->Position() + RandomPointInDonut(MinRandomDistance, MaxRandomDistance);
        if (!Navigation::FindPath(here, place).Complete()) continue;
        if (const std::optional<glm::vec3> ground = Navigation::NearestPoint(place, 5)) return *ground;
    }
    return here + BESIDE_TARGET;
}

void RepositionJump::Describe(Fields& f) {
    JumpAttack::Describe(f);
    FIELDS(MinRandomDistance, MaxRandomDistance, targetPoss);
}

// --- Slow motion ---

void LauraJumpAttack::Cast(const Ref<Character>&) {
    if (jumpCoroutine) return;
    SetUpWhenCast();
    jumpCoroutine = StartRoutine(SlowMotion());
}

Routine LauraJumpAttack::SlowMotion() {
    const TimeHold time(this, slowMotionTimeScale);
    co_await Seconds(0.2);
}

void LauraJumpAttack::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(slowMotionTimeScale);
}

}  // namespace game
