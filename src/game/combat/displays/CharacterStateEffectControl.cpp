#include "game/combat/displays/CharacterStateEffectControl.h"

#include "engine/drawing/models/Material.h"
#include "engine/drawing/models/Model.h"
#include "engine/drawing/renderers/Part.h"
#include "engine/drawing/renderers/Particles.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/enemies/Enemy.h"
#include "game/shell/scenes/PoolingManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(CharacterStateEffectControl);

namespace {

void Settle(const Ref<Object>& effect) {
    effect->SetLocalScale(1);
    effect->SetLocalRotation(glm::quat(1, 0, 0, 0));
    effect->SetActive(true);
}

}  // namespace

void CharacterStateEffectControl::OnCreate() {
    const Ref<Character> unit = GetComponentInParent<Character>();
    if (unit && !unit->stateEffectControl) unit->stateEffectControl = this;
}

Ref<Object> CharacterStateEffectControl::Place(BuffVisualEffect effectType) const {
    const auto index = static_cast<std::size_t>(effectType);
    return index < effectTrans.size() ? effectTrans[index] : nullptr;
}

// --- Effects ---

void CharacterStateEffectControl::DisplayEffect(BuffVisualEffect effectType, const std::string& key, bool particleStopWithoutRemove) {
    if (key.empty()) DisplayOwnEffect(effectType);
    else DisplayByKey(effectType, key, particleStopWithoutRemove);
}

void CharacterStateEffectControl::DisplayOwnEffect(BuffVisualEffect effectType) {
    const std::string name(NameOf(effectType));
    if (generatedParticleEffects.contains(name)) return;
    if (effectType == BuffVisualEffect::None && !GetComponentInParent<Enemy>()) return;
    const Ref<Object> place = Place(effectType);
    const auto index = static_cast<std::size_t>(effectType);
    if (!place || place->ChildCount() > 0 || !PoolingManager::instance || !ReferenceAssets::instance) return;
    const std::vector<Ref<Object>>& originals = ReferenceAssets::instance->CharacterFXs;
    if (index >= originals.size() || !originals[index]) return;
    const Ref<Object> effect = PoolingManager::instance->GetGameObject(originals[index], place);
    Settle(effect);
    generatedParticleEffects[name] = {effect};
}

void CharacterStateEffectControl::DisplayByKey(BuffVisualEffect effectType, const std::string& key, bool particleStopWithoutRemove) {
    if (const auto shown = generatedParticleEffects.find(key); shown != generatedParticleEffects.end()) {
        if (!particleStopWithoutRemove || shown->second.isPlaying || !shown->second.effect) return;
        for (const Ref<Particles>& particles : shown->second.effect->GetComponentsInChildren<Particles>()) particles->Play();
        shown->second.isPlaying = true;
        return;
    }
    if (!PoolingManager::instance) return;
    generatedParticleEffects[key] = {};
    const Ref<CharacterStateEffectControl> self = this;
    PoolingManager::instance->GetGameObject(
        key,
        [self, key](const Ref<Object>& effect) {
            if (self) self->Arrived(key, effect);
            else ReturnToPool(effect);
        },
        Place(effectType));
}

void CharacterStateEffectControl::Arrived(const std::string& key, const Ref<Object>& effect) {
    const auto shown = generatedParticleEffects.find(key);
    if (shown == generatedParticleEffects.end() || shown->second.effect) {
        ReturnToPool(effect);  // hidden meanwhile, or asked for twice
        return;
    }
    Settle(effect);
    shown->second = {effect, true};
}

// An effect that came with the model, as on the copy of a unit.
Ref<Object> CharacterStateEffectControl::Unrecorded(BuffVisualEffect effectType) const {
    const Ref<Object> place = Place(effectType);
    if (!place) return nullptr;
    for (const Ref<Object>& child : place->Children())
        if (std::none_of(generatedParticleEffects.begin(), generatedParticleEffects.end(),
                         [&](const auto& entry) { return entry.second.effect == child; }))
            return child;
    return nullptr;
}

void CharacterStateEffectControl::HideEffect(BuffVisualEffect effectType, const std::string& key, bool particleStopWithoutRemove) {
    const std::string name = key.empty() ? std::string(NameOf(effectType)) : key;
    const auto shown = generatedParticleEffects.find(name);
    if (shown == generatedParticleEffects.end()) {
        ReturnToPool(Unrecorded(effectType));
        return;
    }
    const Ref<Object> effect = shown->second.effect;
    if (effect && particleStopWithoutRemove) {
        for (const Ref<Particles>& particles : effect->GetComponentsInChildren<Particles>()) particles->Stop();
        shown->second.isPlaying = false;
        return;
    }
    generatedParticleEffects.erase(shown);
    ReturnToPool(effect);
}

// --- Materials over the body ---

void CharacterStateEffectControl::DisplayMaterialFX(const std::shared_ptr<Material>& material) {
    if (!material) return;
    overlays.push_back(material);
    if (materials.empty())
        for (const Ref<Renderer>& renderer : Body()) materials.emplace_back(renderer, renderer->SharedMaterial());
    ShowOverlay();
}

void CharacterStateEffectControl::HideMaterialFX(const std::shared_ptr<Material>& material) {
    const auto found = std::find(overlays.rbegin(), overlays.rend(), material);
    if (!material || found == overlays.rend()) return;
    overlays.erase(std::next(found).base());
    ShowOverlay();
    if (overlays.empty()) materials.clear();
}

// The newest overlay, with each part's own picture, and its own colour as far as the overlay's alpha lets it through.
// Without an overlay the parts' own materials.
void CharacterStateEffectControl::ShowOverlay() {
    for (const auto& [renderer, own] : materials) {
        if (!renderer) continue;
        if (overlays.empty()) {
            renderer->SetMaterial(own);
            continue;
        }
        const std::shared_ptr<Material> copy = overlays.back()->Clone();
        copy->look = own->look;
        copy->colour = glm::vec4(glm::mix(glm::vec3(own->colour), glm::vec3(copy->colour), copy->colour.a), own->colour.a);
        if (own->Texture()) copy->SetTexture("_MainTex", own->Texture());
        renderer->SetMaterial(copy);
    }
}

std::vector<Ref<Renderer>> CharacterStateEffectControl::Body() const {
    const Ref<Character> unit = GetComponentInParent<Character>();
    const Ref<Model> model = unit ? unit->GetComponentInChildren<Model>() : nullptr;
    return model ? model->Renderers() : std::vector<Ref<Renderer>>();
}

void CharacterStateEffectControl::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(effectTrans, shadow);
}

}  // namespace game
