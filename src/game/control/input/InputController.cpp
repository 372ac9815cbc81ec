#include "game/control/input/InputController.h"

#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/sound/Haptics.h"
#include "engine/views/input/Input.h"
#include "engine/views/widgets/Joystick.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/displays/HpBar.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/SkillSystem.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(InputController, -20);  // before the enemies and the run

namespace {

constexpr double TAP_SECONDS = 0.2;     // a shorter press is a tap
constexpr float RESTING_STICK = 0.03f;  // of its way

bool IsRunIn(GameManager::GameState state) { return GameManager::instance->currGameState == state; }
bool IsTimeRunning() { return Time::scale > 0.5f; }

}  // namespace

void InputController::OnCreate() {
    instance = this;
    Navigation::avoidanceSeconds = 0.1f;
}

void InputController::OnDestroy() { UpdateWalkingSound(false); }

Ref<Character> InputController::Leader() { return instance && instance->players ? instance->players->Leader() : nullptr; }

void InputController::OnUpdate() {
    if (!players) return;
    const bool isPlaying = IsRunIn(GameManager::GameState::Playing);
    const Finger finger = ReadFinger();
    if (isPlaying && IsTimeRunning() && Leader()) FollowFinger(finger);
    else pressMayCast = false;
    lastJoyMag = glm::length(stick);

    if (isPlaying) players->BasicUpdate();
    else UpdateWalkingSound(false);
}

// --- The finger ---

InputController::Finger InputController::ReadFinger() {
    const bool keyWentDown = Input::KeyDown("Space");
    if (keyWentDown) {
        isKeyResting = true;
        stickWaits = false;
        lastJoyMag = 0;
    } else if (isKeyResting) {
        // Fingers roll from key to key: a step that begins during a tap waits for the tap's end.
        stickWaits = stickWaits || Input::StickDown();
        if (stickWaits && Time::now - clickTime >= TAP_SECONDS) isKeyResting = false;
    }
    if (!isKeyResting) {
        stick = joyStick ? joyStick->Direction() : glm::vec2(0);
        if (!joyStick) return {};
        return {joyStick->WentDown(), joyStick->IsDown(), joyStick->WentUp()};
    }
    stick = glm::vec2(0);
    isKeyResting = Input::KeyHeld("Space");
    return {keyWentDown, keyWentDown || isKeyResting, !isKeyResting};
}

// A finger may have come down or left while the game stood still; the party goes by where it is now.
void InputController::FollowFinger(const Finger& finger) {
    if (finger.wentDown || (finger.isDown && !isPressed && !finger.wentUp)) Press(/*isNew=*/finger.wentDown);
    if (isPressed && finger.isDown) Hold();
    if (isPressed && (finger.wentUp || !finger.isDown)) Release();
}

glm::vec3 InputController::SteeringOffset() const {
    constexpr float CAMERA_YAW = -15;  // degrees
    return RotationOf({0, CAMERA_YAW, 0}) * glm::vec3(4 * stick.x, 1, 4 * stick.y);
}

void InputController::Press(bool isNew) {
    isPressed = true;
    pressMayCast = isNew;
    holding = false;
    clickTime = Time::now;
    PlayerStartForceMoveCountDown();
    if (!cursor) return;
    cursor->SetPosition(Leader()->object->Position() + SteeringOffset());
    cursor->SetActive(true);
}

void InputController::Hold() {
    if (glm::length(stick) > (holding ? currWalkOnHoldMinMagnitude : WALK_JOYSTICK_MIN_MAGNITUDE)) return Walk();
    if (holding) return;
    players->MoveToDirection(glm::vec3(0));
    if (!IsHoldDue() || !PlayerTryHoldSkill(/*hold=*/true)) return;
    holding = true;
    currWalkOnHoldMinMagnitude = WALK_JOYSTICK_MIN_MAGNITUDE_ONHOLD;
    Leader()->isForceMoving = false;
}

bool InputController::IsHoldDue() const {
    constexpr float HOLD_SECONDS = 0.1f;
    ActionManager& actions = *Leader()->actionManager;
    const float wait = actions.OverrideHoldTime > 0 ? actions.OverrideHoldTime : HOLD_SECONDS;
    return pressMayCast && !blockUsingSkill && lastJoyMag < RESTING_STICK && Time::now - clickTime > wait && actions.CheckCanHold();
}

void InputController::Walk() {
    const Ref<Character> leader = Leader();
    const glm::vec3 offset = SteeringOffset();
    if (cursor) cursor->SetPosition(leader->object->Position() + offset);
    currDir = glm::normalize(glm::vec3(offset.x, 0, offset.z));
    leader->isForceMoving = true;
    players->MoveToDirection(currDir);
    holding = false;
}

void InputController::Release() {
    isPressed = false;
    currDir = glm::vec3(0);
    StopForceMove();
    if (cursor) cursor->SetActive(false);
    const bool isTap = pressMayCast && Time::now - clickTime < TAP_SECONDS && lastJoyMag < RESTING_STICK;
    if (!isTap) {
        if (std::exchange(holding, false)) PlayerTryHoldSkill(/*hold=*/false);
        return;
    }
    if (blockUsingSkill) return;
    for (const Ref<Character>& member : std::vector(players->characters))
        if (member && member->skillSystem) member->skillSystem->TryUsingSkill();
}

bool InputController::PlayerTryHoldSkill(bool hold) {
    for (const Ref<Character>& follower : players->Followers())
        if (follower->skillSystem) follower->skillSystem->TryHoldSkill(hold);
    const Ref<Character> leader = Leader();
    return leader && leader->skillSystem && leader->skillSystem->TryHoldSkill(hold);
}

void InputController::OnHoldSkillEndHandle() {
    if (holding) currWalkOnHoldMinMagnitude = WALK_JOYSTICK_MIN_MAGNITUDE;
}

// --- The party under the finger ---

void InputController::PlayerStartForceMoveCountDown() {
    const Ref<Character> leader = Leader();
    if (!leader) return;
    leader->isForceMoving = true;
    if (leader->agent) leader->agent->stoppingDistance = 0;
    if (leader->canPrefectBlock) leader->SetPrefectBlock();
    for (const Ref<Character>& follower : players->Followers())
        if (!follower->isDying) follower->actionManager->WaitCancelAndMove();
}

void InputController::StopForceMove() {
    players->object->SetPosition(Leader()->object->Position());
    for (const Ref<Character>& member : std::vector(players->characters))
        if (member && !member->isDying) member->actionManager->StopForceMoveCountDown();
}

// --- What the player hears, sees and feels of it ---

void InputController::UpdateWalkingSound(bool isEnable) {
    if (isEnable == isPlayerWalking) return;
    isPlayerWalking = isEnable && IsRunIn(GameManager::GameState::Playing);
    if (isPlayerWalking) AudioManager::Play("Footstep", /*noCD=*/true);
    else AudioManager::Stop("Footstep");
}

void InputController::UpdateWalkingSound(const Ref<Character>& player) {
    constexpr float HEARD_SPEED = 1;  // metres a second
    constexpr float READY_STANCE = 0.1f;
    const float push = glm::length(stick), least = holding ? currWalkOnHoldMinMagnitude : WALK_JOYSTICK_MIN_MAGNITUDE;
    const bool walks = player->agent && player->agent->Enabled() && push > least && IsRunIn(GameManager::GameState::Playing);
    UpdateWalkingSound(walks && Time::scale > 0 && glm::length(player->agent->velocity) > HEARD_SPEED);
    const bool rests = isPressed && Time::now - clickTime >= TAP_SECONDS;
    if (player->charAnim) player->charAnim->SetFloat("WalkSpeed", walks ? push : rests ? READY_STANCE : 0);
}

void InputController::GameEndHide(bool isWin) {
    if (cursor) cursor->SetActive(false);
    if (!isWin) return;
    for (const Ref<Character>& follower : players->Followers())
        if (follower->HPBar) follower->HPBar->object->SetActive(false);
}

void InputController::RepelHaptic(float repelRate) { Haptics::Emphasis(2 * repelRate + 0.2f, 1); }

void InputController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(joyStick, cursor, players, PlayerLeaderPrefab);
}

}  // namespace game
