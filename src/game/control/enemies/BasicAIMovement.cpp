// The tasks that turn, walk, run and flee.
#include "game/control/enemies/BasicAI.h"

#include "engine/navigation/Agent.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/units/Character.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/data/abilities/BuffScriptableObject.h"

namespace game {

namespace {

constexpr float SEARCH_REACH = 5;  // metres within which ground is looked for

// The seconds of the running task: 0 at its first call, then the frame times of its ticks.
float CountElapsed() {
    TreeTask& task = BehaviourTree::Task();
    float& elapsed = task.Storage<float>();
    return elapsed = task.starting ? 0 : elapsed + Time::delta;
}

glm::vec3 PointInBall(float radius) {
    glm::vec3 point;
    do point = {Random::Range(-1.f, 1.f), Random::Range(-1.f, 1.f), Random::Range(-1.f, 1.f)};
    while (glm::dot(point, point) > 1);
    return point * radius;
}

}  // namespace

// --- Steps that they share ---

bool BasicAI::CanWalk() const { return character->agent && character->agent->IsActive(); }

void BasicAI::TurnToTarget(float mostDegrees) {
    if (Time::delta == 0) return;  // trees think on in a pause
    object->Rotate({0, std::clamp(DegreesToTarget(), -mostDegrees, mostDegrees), 0});
}

void BasicAI::SetOut(const glm::vec3& place) {
    if (const std::optional<glm::vec3> ground = Navigation::NearestPoint(place, SEARCH_REACH)) character->agent->SetOut(*ground);
}

void BasicAI::StartRunning() {
    if (!runBuff) return;
    character->SetUpBuff(runBuff->buff, nullptr, 0, /*forceStack=*/false, /*skipBasicRecalculate=*/false);
    BehaviourTree::Task().atEnd = [unit = character, buff = runBuff->buff] {
        if (unit) unit->RemoveBuff(buff, /*skipVisualRemove=*/false);
    };
}

void BasicAI::ThinkInEveryFrame() {
    const Ref<EnemyGenerateManager> enemies = EnemyGenerateManager::instance;
    if (!enemies || updatePriority == UpdatePriority::EachFrame) return;
    enemies->AIPerFrame.push_back(panda);
    BehaviourTree::Task().atEnd = [enemies, tree = panda] {
        if (enemies) std::erase(enemies->AIPerFrame, tree);
    };
}

void BasicAI::Arrive() {
    if (CanWalk()) character->agent->stopped = true;
    BehaviourTree::Task().Succeed();
}

void BasicAI::HeadForPoint(float MaxTime) {
    if (CountElapsed() > MaxTime || glm::distance(object->Position(), RandomTargetPos) < Scaled(1)) Arrive();
}

// --- Towards the target ---

void BasicAI::FaceTarget() {
    constexpr float DEGREES_A_TICK = 3, FACES = 10, MOST_SECONDS = 2;
    TreeTask& task = BehaviourTree::Task();
    if (!character->currTarget || (task.starting && !CanWalk())) return task.Fail();
    TurnToTarget(DEGREES_A_TICK);
    if (CountElapsed() > MOST_SECONDS || std::abs(DegreesToTarget()) < FACES) return Arrive();
    if (task.starting) ThinkInEveryFrame();
}

void BasicAI::WalkToTarget(float MaxTime, float distance) {
    TreeTask& task = BehaviourTree::Task();
    if (task.starting) {
        if (!CanWalk() || !character->currTarget) return task.Fail();
        SetOut(character->currTarget->object->Position());
        task.Storage<float>() = 0;
    }
    if (CanWalk() && character->agent->OnMesh() && character->currTarget) {
        CountElapsed();
        character->agent->SetDestination(character->currTarget->object->Position());
    }
    if (task.Storage<float>() > MaxTime || isCloseToTarget(distance)) Arrive();
}

void BasicAI::RunToTarget(float MaxTime, float distance) {
    TreeTask& task = BehaviourTree::Task();
    if (!character->currTarget || (task.starting && !CanWalk())) return task.Fail();
    if (task.starting) {
        SetOut(character->currTarget->object->Position());
        StartRunning();
    }
    if (CanWalk()) {
        CountElapsed();
        character->agent->SetDestination(character->currTarget->object->Position());
    }
    if (task.Storage<float>() > MaxTime || isCloseToTarget(distance)) Arrive();
}

void BasicAI::RunToTargetHorse(float MaxTime, float distance) {
    constexpr float LEAST_SECONDS = 5;
    TreeTask& task = BehaviourTree::Task();
    if (!character->currTarget || (task.starting && !CanWalk())) return task.Fail();
    if (task.starting) {
        SetOut(object->Position() + object->Forward() * 2.f);
        StartRunning();
        aiTempNumber = 0;
    }
    if (CanWalk()) {
        TurnToTarget(30 * CountElapsed() * static_cast<float>(Time::STEP));  // its curves get tighter
        if (++aiTempNumber % 2 == 0) character->agent->SetDestination(object->Position() + object->Forward());
    }
    const float elapsed = task.Storage<float>();
    if (elapsed > LEAST_SECONDS && (elapsed > MaxTime || isCloseToTarget(distance))) Arrive();
}

void BasicAI::FollowPlayer(float MaxTime, float) {
    TreeTask& task = BehaviourTree::Task();
    if (task.starting) {
        if (!CanWalk() || !character->group || !character->group->FollowerPrefab) return task.Fail();
        SetOut(character->group->FollowerPrefab->Position());
        StartRunning();
    }
    HeadForPoint(MaxTime);
}

// --- About ---

bool BasicAI::NoticesOpponent() {
    constexpr double LOOK_EVERY = 0.5;  // seconds
    findPlayerTimer = Time::now + LOOK_EVERY;
    const Ref<Character> opponent = actionManager->GetOpponentInRange(alertRange, /*canTargetImmune=*/true);
    return opponent && TakeTarget(opponent);
}

void BasicAI::WalkToRandom(float MinTime, float distance) {
    constexpr int TRIES = 10;
    TreeTask& task = BehaviourTree::Task();
    if (task.starting) {
        EndTimer = Time::now + MinTime + Random::Value() * distance;
        if (!CanWalk()) return task.Fail();
        if (NoticesOpponent()) return Arrive();
        std::optional<glm::vec3> ground;
        for (int i = 0; i < TRIES && !ground; ++i)
            ground = Navigation::NearestPoint(object->Position() + PointInBall(distance), SEARCH_REACH);
        RandomTargetPos = ground.value_or(object->Position());
        character->agent->stopped = false;
    }
    if (CanWalk()) {
        character->agent->SetDestination(RandomTargetPos);
        WakeWhenHurt();
        if (findPlayerTimer < Time::now && NoticesOpponent()) return Arrive();
    }
    if (EndTimer < Time::now) Arrive();
}

// --- Away from the target ---

// The farthest of a few places nearby; none when none is farther than where it stands.
std::optional<glm::vec3> BasicAI::PlaceFartherAway(float reach, bool needsWay) const {
    constexpr int TRIES = 5;
    std::optional<glm::vec3> best;
    float farthest = DistanceToTarget();
    for (int i = 0; i < TRIES; ++i) {
        const glm::vec3 tried = object->Position() + glm::vec3{Random::Range(-reach, reach), 0, Random::Range(-reach, reach)};
        const float distance = glm::distance(tried, character->currTarget->object->Position());
        if (distance <= farthest) continue;
        const std::optional<glm::vec3> ground = Navigation::NearestPoint(tried, SEARCH_REACH);
        if (!ground || (needsWay && !character->agent->PathTo(tried).Complete())) continue;
        best = ground;
        farthest = distance;
    }
    return best;
}

std::optional<glm::vec3> BasicAI::PlaceAroundTarget(float distance) const {
    constexpr int TRIES = 10;
    for (int i = 0; i < TRIES; ++i) {
        const glm::vec3 aside = RotationOf({0, Random::Range(0.f, 360.f), 0}) * glm::vec3(0, 0, distance);
        const glm::vec3 tried = character->currTarget->object->Position() + aside;
        if (character->agent->PathTo(tried).Complete()) return Navigation::NearestPoint(tried, SEARCH_REACH);
    }
    return std::nullopt;
}

bool BasicAI::SetOutForPoint(const std::optional<glm::vec3>& point) {
    if (!point) return false;
    RandomTargetPos = *point;
    SetOut(*point);
    return true;
}

void BasicAI::FleeFromTarget(float MaxTime, float MaxRandomDistance) {
    TreeTask& task = BehaviourTree::Task();
    if (task.starting) {
        if (!character->currTarget || !CanWalk()) return task.Fail();
        if (!SetOutForPoint(PlaceFartherAway(MaxRandomDistance, /*needsWay=*/false))) return task.Fail();
    }
    HeadForPoint(MaxTime);
}

void BasicAI::FleeRunFromTarget(float MaxTime, float MaxRandomDistance) {
    TreeTask& task = BehaviourTree::Task();
    if (task.starting) {
        if (!character->currTarget || !CanWalk() || !character->agent->OnMesh()) return task.Fail();
        if (!SetOutForPoint(PlaceFartherAway(MaxRandomDistance, /*needsWay=*/true))) return task.Fail();
        StartRunning();
    }
    HeadForPoint(MaxTime);
}

void BasicAI::RepositionRunFromTarget(float MaxTime, float MaxRandomDistance) {
    TreeTask& task = BehaviourTree::Task();
    if (task.starting) {
        if (!character->currTarget || !CanWalk() || !character->agent->OnMesh()) return task.Fail();
        if (!SetOutForPoint(PlaceAroundTarget(MaxRandomDistance))) return task.Fail();
        StartRunning();
    }
    HeadForPoint(MaxTime);
}

}  // namespace game
