#include "game/actions/utility/SceneActions.h"

#include "engine/drawing/Light.h"
#include "engine/drawing/models/Material.h"
#include "engine/drawing/renderers/WorldPicture.h"
#include "engine/motion/Animator.h"
#include "engine/motion/BehaviourTree.h"
#include "engine/motion/Tween.h"

namespace game {

REGISTER(AnimatorAction);
REGISTER(LightAction);
REGISTER(EnvironmentalAction);
REGISTER(SetGameObjectActiveAction);
REGISTER(ChangeGameObjectActiveAction);
REGISTER(TimeCountAction);
REGISTER(EmptyAction);
REGISTER(PandaAction);

void AnimatorAction::Cast(const Ref<Character>&) {
    if (animator) animator->SetTrigger(trigger);
    SetUpWhenCast();
}

void AnimatorAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(animator, trigger);
}

// --- Light and colour ---

void LightAction::Cast(const Ref<Character>&) {
    if (mainlight) Tween::Value(mainlight, &Daylight::strength, internsity, time);
}

void LightAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(mainlight, internsity, time);
}

void EnvironmentalAction::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    for (const Ref<Renderer>& surface : changesColor) {
        if (!surface) continue;
        const std::shared_ptr<Material> material = surface->OwnMaterial();
        Tween::Value(surface, material->colour, targetColor, speed, [material](glm::vec4 colour) { material->colour = colour; });
    }
    for (const Ref<WorldPicture>& picture : spritesR)
        if (picture) Tween::Color(picture, targetColorSprite, speed);
}

void EnvironmentalAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(changesColor, targetColor, spritesR, targetColorSprite, speed);
}

// --- Switches ---

void SetGameObjectActiveAction::Cast(const Ref<Character>&) {
    for (const Ref<Object>& switched : targets)
        if (switched) switched->SetActive(tf);
    SetUpWhenCast();
}

void SetGameObjectActiveAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(targets, tf);
}

void SetGameObjectActive::Describe(Fields& f) { FIELDS(target, SetActive); }

void ChangeGameObjectActiveAction::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    for (const SetGameObjectActive& entry : targets)
        if (entry.target) entry.target->SetActive(entry.SetActive);
}

void ChangeGameObjectActiveAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(targets);
}

// --- Time ---

void TimeCountAction::Cast(const Ref<Character>&) {
    if (counting) return;
    SetUpWhenCast();
    counting = StartRoutine(Count());
}

Routine TimeCountAction::Count() {
    co_await Seconds(TimeLimit);
    ActionWhenTimesUp.Invoke();
}

void TimeCountAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(TimeLimit, ActionWhenTimesUp);
}

void PandaAction::Describe(Fields& f) {
    EmptyAction::Describe(f);
    FIELDS(pandaBehaviour);
}

}  // namespace game
