#include "game/shell/parts/SpawnOnTargetPos.h"

namespace game {

REGISTER(SpawnOnTargetPos);

void SpawnOnTargetPos::OnEnable() {
    if (!targetTransform) return;
    object->SetPosition(targetTransform->Position());
    object->SetRotation(targetTransform->Rotation());
}

void SpawnOnTargetPos::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(targetTransform);
}

}  // namespace game
