// Small parts of screens and effects.
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/physics/Body.h"
#include "engine/views/Group.h"
#include "engine/views/Image.h"
#include "engine/views/Text.h"
#include "game/combat/Character.h"
#include "game/shell/AddRotationForce.h"
#include "game/shell/CameraShake.h"
#include "game/shell/DebugHeathDisplay.h"
#include "game/shell/DisplayModel.h"
#include "game/shell/ExtendAnimatorEvent.h"
#include "game/shell/RainbowText.h"
#include "game/shell/SpawnOnTargetPos.h"
#include "game/shell/UIMenuFadeIn.h"

namespace game {

static const ComponentType* types[] = {
    &ComponentType::Register<AddRotationForce>("AddRotationForce"),
    &ComponentType::Register<CameraShake>("CameraShake"),
    &ComponentType::Register<DebugHeathDisplay>("DebugHeathDisplay"),
    &ComponentType::Register<DisplayModel>("DisplayModel"),
    &ComponentType::Register<ExtendAnimatorEvent>("ExtendAnimatorEvent"),
    &ComponentType::Register<RainbowText>("RainbowText"),
    &ComponentType::Register<SpawnOnTargetPos>("SpawnOnTargetPos"),
    &ComponentType::Register<UIMenuFadeIn>("UIMenuFadeIn"),
};

// --- UIMenuFadeIn ---

void UIMenuFadeIn::OnEnable() { Tween::Fade(canvasGroup, 0, 1); }

void UIMenuFadeIn::Describe(Fields& f) {
    Component::Describe(f);
    f("canvasGroup", canvasGroup);
}

// --- DebugHeathDisplay ---

void DebugHeathDisplay::OnUpdate() { image->fill = character->HP / character->Final(BuffType::MaxHP); }

void DebugHeathDisplay::Describe(Fields& f) {
    Component::Describe(f);
    f("character", character);
    f("image", image);
}

// --- DisplayModel ---

void DisplayModel::Describe(Fields& f) {
    Component::Describe(f);
    f.Call("Cast", &DisplayModel::Cast);
    f.Call("SetMoveEnable", &DisplayModel::SetMoveEnable);
    f.Call("ForceStopDashing", &DisplayModel::ForceStopDashing);
}

// --- ExtendAnimatorEvent ---

void ExtendAnimatorEvent::OnCreate() {
    if (!animator) animator = GetComponent<Animator>();
}

void ExtendAnimatorEvent::SetActionSpeed(float speed) { animator->SetFloat("speedMulti", speed); }

void ExtendAnimatorEvent::Describe(Fields& f) {
    Component::Describe(f);
    f("animator", animator);
    f.Call("SetActionSpeed", &ExtendAnimatorEvent::SetActionSpeed);
}

// --- SpawnOnTargetPos ---

void SpawnOnTargetPos::OnEnable() {
    if (!targetTransform) return;
    object->SetPosition(targetTransform->Position());
    object->SetRotation(targetTransform->Rotation());
}

void SpawnOnTargetPos::Describe(Fields& f) {
    Component::Describe(f);
    f("targetTransform", targetTransform);
}

// --- RainbowText ---

float RainbowText::HueAt(double seconds, float speed) {
    const double turn = std::fmod(seconds / speed, 2);
    return static_cast<float>(turn <= 1 ? turn : 2 - turn);
}

// Full colours: one channel is full, one is none, and one lies between.
static glm::vec3 Rainbow(float hue) {
    const glm::vec3 distance = glm::abs(glm::fract(glm::vec3(hue) + glm::vec3(1, 2 / 3.f, 1 / 3.f)) * 6.f - 3.f);
    return glm::clamp(distance - 1.f, 0.f, 1.f);
}

void RainbowText::OnUpdate() { uiText->color = glm::vec4(Rainbow(HueAt(Time::now, speed)), 1); }

void RainbowText::Describe(Fields& f) {
    Component::Describe(f);
    f("uiText", uiText);
    f("speed", speed);
}

// --- AddRotationForce ---

void AddRotationForce::OnCreate() {
    if (!_rigidbody) _rigidbody = GetComponent<Body>();
}

void AddRotationForce::init() {
    const glm::vec3 torque = _rigidbody->object->Rotation() * force;
    _rigidbody->angularVelocity += glm::degrees(torque / _rigidbody->mass * static_cast<float>(Time::STEP));
}

void AddRotationForce::Describe(Fields& f) {
    Component::Describe(f);
    f("_rigidbody", _rigidbody);
    f("force", force);
    f.Call("init", &AddRotationForce::init);
}

// --- CameraShake ---

void CameraShake::OnLateUpdate() {
    if (shakeDuration <= 0 && !isShaking) return;
    if (!isShaking) originalPos = object->LocalPosition();
    isShaking = shakeDuration > 0;
    shakeDuration = std::max(shakeDuration - Time::delta, 0.f);
    object->SetLocalPosition(isShaking ? originalPos + Astray() * shakeAmount : originalPos);
}

// A random point within a ball of one metre.
glm::vec3 CameraShake::Astray() {
    for (;;) {
        const glm::vec3 point = glm::vec3(Random::drawing.NextReal(), Random::drawing.NextReal(), Random::drawing.NextReal()) * 2.f - 1.f;
        if (glm::dot(point, point) <= 1) return point;
    }
}

} // namespace game
