#include "game/actions/marks/LauraMark.h"

#include "engine/drawing/renderers/Line.h"
#include "engine/drawing/renderers/Particles.h"
#include "game/actions/summons/SummonPatterns.h"

namespace game {

REGISTER(LauraMark);

void LauraMark::Init(const Ref<CharactorAction>& action) {
    TakeNumbers(action);
    if (InitFX) InitFX->Play();
    onInit.Invoke();
}

void LauraMark::Reposition(const glm::vec3& pos) {
    object->SetPosition(pos);
    Init(characterAction);
}

void LauraMark::HideMark() {
    if (hideCoroutine) return;
    if (HideFX) HideFX->Play();
    hideCoroutine = StartRoutine(HideAfter(waitForAnimationEnd));
}

void LauraMark::OnUpdate() {
    const Ref<SummonLauraMark> spell = characterAction.As<SummonLauraMark>();
    if (RopeRenderer && spell && spell->RopeStartPoint)
        RopeRenderer->SetPoint(1, RopeRenderer->object->InverseTransformPoint(spell->RopeStartPoint->Position()));
}

void LauraMark::Describe(Fields& f) {
    Projectile::Describe(f);
    FIELDS(InitFX, HideFX, waitForAnimationEnd, RopeRenderer);
    CALLS(HideMark);
}

}  // namespace game
