#include "game/run/camera/CameraController.h"

#include "engine/drawing/models/Material.h"
#include "engine/drawing/renderers/Renderer.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/sound/Haptics.h"
#include "game/control/input/InputController.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(CameraController);

// --- Following ---

void CameraController::OnLateUpdate() {
    if (target && GameManager::IsPlaying()) Follow();
}

void CameraController::ResetPosition() {
    if (!target) return;
    Follow();
    currentStrength = 0;
}

void CameraController::Follow() {
    desiredPosition = glm::mix(target->Position(), glancedAt, glanceShare) + offset * offsetFloat;
    cameraStand->SetPosition(desiredPosition);
}

void CameraController::GlanceAt(const glm::vec3& place, float seconds) {
    constexpr float MOST = 0.55f;  // of the way
    glance.Kill();
    glancedAt = place;
    glance = Tween::Value<float>(this, 0, 1, seconds, [this](float share) { glanceShare = MOST * std::sin(share * glm::pi<float>()); })
                 .Ease(Ease::Linear)
                 .RealTime();
}

void CameraController::Fade() { fadeGameobject->Play(); }

// --- Zoom ---

void CameraController::SetZoomOutEffect(bool isZoomOut, float speed) {
    constexpr float FAR_OUT = 1.3f;
    StopRoutine(zoomCoroutine);
    zoomCoroutine = StartRoutine(Zoom(isZoomOut ? FAR_OUT : 1, speed, /*endsExactly=*/!isZoomOut));
}

void CameraController::SetZoomOutEffect(float factor, float speed) {
    StopRoutine(zoomCoroutine);
    zoomCoroutine = StartRoutine(Zoom(factor, speed, /*endsExactly=*/false));
}

Routine CameraController::Zoom(float aim, float speed, bool endsExactly) {
    constexpr float NEAR_ENOUGH = 0.02f;
    zoomAim = aim;
    while (std::abs(aim - offsetFloat) > NEAR_ENOUGH) {
        offsetFloat += (aim - offsetFloat) * std::clamp(speed, 0.f, 1.f);
        co_await NextFrame();
    }
    if (endsExactly) offsetFloat = aim;
}

// --- Shakes ---

void CameraController::Shake(float time, float strength) {
    InputController::RepelHaptic(strength);
    if (!shaking || strength >= currentStrength) StartShake(time, strength, /*rank=*/strength);
}

void CameraController::LongShake(float time, float strength) {
    Haptics::Rumble(hapticClip.amplitude, hapticClip.frequency, hapticClip.seconds);
    if (shaking && currentStrength == LONG_SHAKE) return;
    StartShake(time, strength, LONG_SHAKE);
    tiltTween = Tween::ShakeRotation(object, time * 0.5f, strength);
}

void CameraController::ShakeBy(float strength) {
    constexpr float STRONG = 0.7f;
    if (strength > STRONG) LongShake(0.5f, strength);
    else Shake(0.3f, strength);
}

void CameraController::StartShake(float time, float strength, float rank) {
    if (shaking) ResetPosition();
    CentreOnStand();
    shaking = true;
    currentStrength = rank;
    currentTween = Tween::ShakePosition(object, time, strength).Then([this] {
        shaking = false;
        currentStrength = 0;
        CentreOnStand();
    });
}

void CameraController::CentreOnStand() {
    currentTween.Kill();
    tiltTween.Kill();
    object->SetLocalPosition(glm::vec3(0));
    object->SetLocalEulerAngles(glm::vec3(0));
}

// --- What stands in the way ---

void CameraController::Init() {
    StopRoutine(transparentUpdate);
    transparentUpdate = StartRoutine(WatchView());
}

Routine CameraController::WatchView() {
    while (true) {
        if (target) FadeWhatHides();
        co_await Seconds(0.5);
    }
}

void CameraController::FadeWhatHides() {
    constexpr float REACH = 100, FADED = 0.3f, SECONDS = 0.5f;
    const auto fade = [this](const std::shared_ptr<Material>& material, float alpha) {
        Tween::Value<float>(this, material->colour.a, alpha, SECONDS, [material](float now) { material->colour.a = now; });
    };
    auto before = std::exchange(transformMaterialMap, {});
    const glm::vec3 eye = object->Position();
    for (const RayHit& hit : Physics::RayAll(eye, target->Position() - eye, REACH, Layers::Mask({"TransparentFX"}))) {
        for (const Ref<Renderer>& renderer : hit.collider->object->GetComponentsInChildren<Renderer>()) {
            const std::shared_ptr<Material>& material = renderer->OwnMaterial();
            const std::string key = std::to_string(renderer.Number()) + material->key;
            if (transformMaterialMap.emplace(key, material).second && before.erase(key) == 0) fade(material, FADED);
        }
    }
    for (const auto& [key, material] : before) fade(material, 1);
}

void CameraController::Rumble::Describe(Fields& f) { FIELDS(amplitude, frequency, seconds); }

void CameraController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(cameraStand, offset, offsetFloat, target, CollectCoinTrans, CollectCardTrans, fadeGameobject, hapticClip);
}

}  // namespace game
