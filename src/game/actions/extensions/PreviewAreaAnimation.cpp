#include "game/actions/extensions/PreviewAreaAnimation.h"

#include "engine/drawing/renderers/GroundPreview.h"
#include "engine/motion/MotionValue.h"
#include "engine/physics/Physics.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/units/Character.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(PreviewAreaAnimation);

void PreviewAreaAnimation::OnEnable() { Begin(); }

void PreviewAreaAnimation::Active() {
    if (object->ActiveSelf()) Begin();
    else object->SetActive(true);
}

void PreviewAreaAnimation::Begin() {
    if (OnFinishAnimation) OnFinishAnimation->SetActive(false);
    StopRoutine(animation);
    animation = StartRoutine(Animate());
}

Routine PreviewAreaAnimation::Animate() {
    const float steps = duration / static_cast<float>(Time::STEP);
    for (float step = 0; step < steps; ++step) {
        if (std::exchange(IgnoreFirstStart, false)) step = std::trunc(steps);
        AnimationUpdate(step / steps);
        co_await Seconds(Time::STEP);
    }
    AnimationUpdate(1);
    if (OnFinishAnimation) OnFinishAnimation->SetActive(true);
    if (!AutoSwitchOffSelf) co_return;
    co_await Seconds(0.3);
    object->SetActive(false);
}

void PreviewAreaAnimation::EndAtWall() {
    constexpr glm::vec3 ABOVE{0, 0.6f, 0};  // metres
    const RayHit wall = Physics::Ray(object->Position() + ABOVE, object->Forward(), lane, ReferenceAssets::COVER_LAYER);
    area->GetComponent<GroundPreview>()->size.y = (wall ? wall.distance : lane) / area->WorldScale().z;  // a shot doesn't grow with its foe
}

void PreviewAreaAnimation::AnimationUpdate(float rate) {
    if (lane > 0) EndAtWall();
    switch (animationType) {
        case AnimationType::Fill: MotionValue::Find(area, "fill").value().Set(glm::vec4(rate)); return;
        case AnimationType::Scale: area->SetLocalScale(rate); return;
        case AnimationType::Enable: area->SetActive(rate >= 1); return;
    }
}

void PreviewAreaAnimation::SetMaster(const Ref<CharactorAction>& action) {
    const Ref<Object> parent = object->Parent();
    parent->SetParent(nullptr);
    master = action->character->object;
    parent->SetEulerAngles({-90, 0, 160});
    parent->SetLocalScale(0.04f);
}

void PreviewAreaAnimation::OnUpdate() {
    if (master) object->Parent()->SetPosition(master->Position() + glm::vec3(0, 0.3f, 0));
}

void PreviewAreaAnimation::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(area, animationType, duration, lane, OnFinishAnimation, AutoSwitchOffSelf, IgnoreFirstStart, master);
    CALLS(Active, SetMaster, AnimationUpdate);
}

}  // namespace game
