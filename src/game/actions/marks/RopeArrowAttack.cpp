#include "engine/drawing/renderers/Line.h"
#include "game/actions/marks/LauraRopeArrow.h"
#include "game/actions/range/RangeAttack.h"

namespace game {

REGISTER(RopeArrowAttack);

void RopeArrowAttack::Cast(const Ref<Character>& target) {
    if (!currentRope) RangeAttack::Cast(target);
}

Ref<Projectile> RopeArrowAttack::SpawnProjectile(const glm::vec3& targetPos) {
    const Ref<Projectile> arrow = RangeAttack::SpawnProjectile(targetPos);
    currentRope = arrow.As<LauraRopeArrow>();
    return arrow;
}

void RopeArrowAttack::OnLateUpdate() {
    if (!currentRope || !ropeRenderer) return;
    if (StartPoint) ropeRenderer->object->SetPosition(StartPoint->Position());
    ropeRenderer->SetPoint(1, ropeRenderer->object->InverseTransformPoint(currentRope->object->Position()));
}

void RopeArrowAttack::Describe(Fields& f) {
    RangeAttack::Describe(f);
    FIELDS(ropeRenderer, StartPoint);
}

}  // namespace game
