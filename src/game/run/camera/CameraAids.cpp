#include "game/run/camera/CameraAids.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/models/Material.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/views/input/Input.h"
#include "game/run/camera/CameraController.h"

namespace game {

REGISTER(CameraShaker);
REGISTER(CameraMoveControl);
REGISTER(CameraRotator);
REGISTER(PortalCamera);
REGISTER(PortalTextureSetup);

void CameraShaker::OnEnable() {
    if (CameraController::instance) CameraController::instance->ShakeBy(value);  // none: an effect that is shown outside a run
}

void CameraShaker::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(value);
}

void CameraMoveControl::OnUpdate() {
    const bool wasDown = std::exchange(isMouseDown, Input::PointerHeld());
    if (!isMouseDown) return;
    inputDiff = std::exchange(oriMousePos, Input::PointerPosition()) - Input::PointerPosition();
    if (wasDown) object->Translate(glm::vec3(inputDiff.x, 0, inputDiff.y) * speed);
}

void CameraMoveControl::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(speed);
}

void CameraRotator::OnUpdate() { object->Rotate({0, speed * Time::delta, 0}); }

void CameraRotator::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(speed);
}

void PortalCamera::OnUpdate() {
    constexpr float SAME = 0.999999f;
    object->SetPosition(portal->Position() + (playerCamera->Position() - otherPortal->Position()));
    const float likeness = std::abs(glm::dot(portal->Rotation(), otherPortal->Rotation()));
    const float degrees = likeness > SAME ? 0 : glm::degrees(2 * std::acos(likeness));
    object->LookAt(object->Position() + RotationOf({0, degrees, 0}) * playerCamera->Forward());
}

void PortalCamera::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(playerCamera, portal, otherPortal);
}

void PortalTextureSetup::OnStart() {
    cameraB->target = Picture::Blank(Screen::pixels.x, Screen::pixels.y);
    cameraMatB->picture = cameraB->target;
}

void PortalTextureSetup::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(cameraB, cameraMatB);
}

}  // namespace game
