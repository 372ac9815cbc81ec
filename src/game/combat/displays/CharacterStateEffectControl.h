#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "game/Prelude.h"
#include "game/combat/buffs/BuffType.h"

namespace game {

// Shows a unit's states on its model: an effect for each kind, the ring under a target, a material over the body.
class CharacterStateEffectControl : public Component {
public:
    std::vector<Ref<Object>> effectTrans;  // where each kind of effect sits
    Ref<Object> shadow;

    // `key`: of the effect in content; empty: the kind's own one.
    void DisplayEffect(BuffVisualEffect effectType, const std::string& key, bool particleStopWithoutRemove);
    void HideEffect(BuffVisualEffect effectType, const std::string& key, bool particleStopWithoutRemove);
    void DisplayEnemyRing() { DisplayEffect(BuffVisualEffect::None, "", /*particleStopWithoutRemove=*/false); }
    void HideEnemyRing() { HideEffect(BuffVisualEffect::None, "", /*particleStopWithoutRemove=*/false); }
    void DisplayMaterialFX(const std::shared_ptr<Material>& material);
    void HideMaterialFX(const std::shared_ptr<Material>& material);

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    struct Shown {
        Ref<Object> effect;  // none while it loads
        bool isPlaying = true;
    };
    Ref<Object> Place(BuffVisualEffect effectType) const;
    Ref<Object> Unrecorded(BuffVisualEffect effectType) const;
    void DisplayOwnEffect(BuffVisualEffect effectType);
    void DisplayByKey(BuffVisualEffect effectType, const std::string& key, bool particleStopWithoutRemove);
    void Arrived(const std::string& key, const Ref<Object>& effect);
    void ShowOverlay();
    std::vector<Ref<Renderer>> Body() const;

    std::unordered_map<std::string, Shown> generatedParticleEffects;             // by the kind's name or by key
    std::vector<std::pair<Ref<Renderer>, std::shared_ptr<Material>>> materials;  // before the first overlay
    std::vector<std::shared_ptr<Material>> overlays;                             // that are on, the newest last
};

}  // namespace game
