#include "game/control/enemies/HeadLook.h"

namespace game {

REGISTER(HeadLook);

void HeadLook::OnCreate() {
    if (!head) head = object->FindDeep("Head");
}

float HeadLook::WantedDegrees() const {
    if (!target || glm::distance(*target, object->Position()) > sight) return 0;
    const glm::vec3 seen = object->InverseTransformPoint(*target);
    return std::clamp(glm::degrees(std::atan2(seen.x, seen.z)), -mostDegrees, mostDegrees);
}

void HeadLook::OnLateUpdate() {
    if (!head) return;
    const float step = degreesASecond * Time::delta;
    degrees += std::clamp(WantedDegrees() - degrees, -step, step);
    if (head->LocalRotation() != written) posed = head->LocalRotation();  // a clip has moved it
    head->SetLocalRotation(RotationOf({0, degrees, 0}) * posed);
    written = head->LocalRotation();
}

void HeadLook::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(head, mostDegrees, degreesASecond, sight);
}

}  // namespace game
