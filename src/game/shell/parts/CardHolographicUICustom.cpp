#include "game/shell/parts/CardHolographicUICustom.h"

#include "engine/drawing/models/Material.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/views/widgets/Image.h"

namespace game {

REGISTER(CardHolographicUICustom);

// A picture that covers all of `parent`.
Ref<Image> CardHolographicUICustom::AddLayer(const std::string& name, const Ref<Object>& parent,
                                             const std::shared_ptr<Material>& material) {
    const Ref<Image> layer = Object::Create(name, parent)->AddComponent<Image>();
    layer->solid = false;
    layer->stretch = true;
    layer->picture = material->Texture();
    layer->rect->SetAnchor("fill");
    return layer;
}

void CardHolographicUICustom::OnStart() {
    if (fadeMaterial && targetPos) {
        fadeLayer = AddLayer("FadeLayer", targetPos, fadeMaterial);
        fadeLayer->color = glm::vec4(1, 1, 1, 0.2f);
    }
    if (starMaterial) starLayer = AddLayer("StarLayer", object, starMaterial);
    SetOffset(fadeDefaultValue);
    if (fadeLayer) StartFade();
}

void CardHolographicUICustom::SetOffset(float x) {
    fadeOffset.x = x;
    if (fadeLayer) fadeLayer->textureOffset = fadeOffset;
}

// One sweep at a time: the one that runs begins anew.
void CardHolographicUICustom::StartFade() {
    StopRoutine(sweep);
    sweep = StartRoutine(Sweep());
}

Routine CardHolographicUICustom::Sweep() {
    constexpr int STEPS = 40;
    for (;;) {
        for (int step = 1; step <= STEPS; ++step) {
            SetOffset(0.02f * static_cast<float>(step));
            co_await NextFrame();
        }
        co_await Seconds(5);
    }
}

void CardHolographicUICustom::OnUpdate() {
    if (!starLayer || starTextures.empty()) return;
    starTick += Time::delta;
    if (starTick < starInterval) return;
    starTick = 0;
    starIndex = (starIndex + 1) % starTextures.size();
    starLayer->picture = starTextures[starIndex];
}

void CardHolographicUICustom::OnPointerLeave(const Pointer&) { SetOffset(fadeDefaultValue); }

void CardHolographicUICustom::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(fadeMaterial, fadeDefaultValue, starMaterial, starTextures, starInterval, targetPos);
    CALLS(StartFade);
}

}  // namespace game
