#include "game/events/minigame/lanes/MiniGameProps.h"

#include "engine/drawing/models/Material.h"
#include "engine/drawing/renderers/Particles.h"
#include "engine/physics/Collider.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(MiniGameEscapeExit);
REGISTER(MiniGameFeverGround);
REGISTER(MiniGameAnimationEvents);

void MiniGameEscapeExit::OnTriggerEnter(Collider& other) { PoolingManager::instance->HideGameObject(other.object); }

void MiniGameFeverGround::OnCreate() { material = GetComponent<Renderer>()->OwnMaterial(); }

void MiniGameFeverGround::OnUpdate() { material->offset.y = glm::fract(material->offset.y + ScrollSpeed * Time::delta); }

void MiniGameFeverGround::Fade(float duration, bool fadeIn) {
    object->SetActive(true);
    fading.Kill();
    material->colour.a = fadeIn ? 0 : 1;
    fading = Tween::Value(this, material->colour.a, fadeIn ? 1 : 0, duration, [this](float alpha) { material->colour.a = alpha; });
    fading.Ease(Ease::Linear);
    if (!fadeIn) fading.Then([this] { object->SetActive(false); });
}

void MiniGameFeverGround::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ScrollSpeed);
}

void MiniGameAnimationEvents::PlayEffect(std::string sibling) { object->Parent()->Child(sibling)->GetComponent<Particles>()->Play(); }

void MiniGameAnimationEvents::Describe(Fields& f) {
    Component::Describe(f);
    CALLS(PlayEffect);
}

}  // namespace game
