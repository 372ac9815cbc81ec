#pragma once

#include <memory>
#include <vector>

#include "engine/views/input/Pointer.h"
#include "game/Prelude.h"

namespace game {

// The sweeping shine and the glitter of a rare card.
class CardHolographicUICustom : public Component, public PointerHandler {
public:
    std::shared_ptr<Material> fadeMaterial;  // none: no shine
    float fadeDefaultValue = -0.19f;         // where the shine rests, outside the card
    std::shared_ptr<Material> starMaterial;  // none: no glitter
    std::vector<std::shared_ptr<Picture>> starTextures;
    float starInterval = 0.1f;  // seconds for each frame of the glitter
    Ref<Object> targetPos;      // parent of the shine

    void StartFade();

    void OnPointerLeave(const Pointer&) override;
    void OnStart() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    Ref<Image> AddLayer(const std::string& name, const Ref<Object>& parent, const std::shared_ptr<Material>& material);
    void SetOffset(float x);
    Routine Sweep();

    Ref<Image> fadeLayer;
    Ref<Image> starLayer;
    Routine sweep;
    std::size_t starIndex = 0;
    float starTick = 0;
    glm::vec2 fadeOffset{0};
};

}  // namespace game
