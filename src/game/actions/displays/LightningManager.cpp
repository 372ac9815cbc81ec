#include "game/actions/displays/LightningManager.h"

#include "engine/content/Content.h"
#include "engine/drawing/renderers/Line.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"
#include "game/shell/audio/AudioManager.h"

namespace game {

REGISTER(LightningManager);

constexpr glm::vec3 CHEST{0, 0.8f, 0};  // above a unit's place, which is at its feet

void LightningManager::Make() {
    if (instance || !QuestManager::instance) return;
    Content::Instantiate("LightningManager", LevelManager::instance ? LevelManager::instance->object : nullptr, QuestManager::instance);
}

void LightningManager::OnCreate() {
    if (instance) return Destroy(object);
    instance = this;
    if (ThunderSound && AudioManager::instance) AudioManager::instance->InitSound(ThunderSound);
}

void LightningManager::CastBeam(const Ref<Object>& from, const Ref<Object>& to, float time) {
    if (hidBeams.empty()) hidBeams.push_back(Instantiate(lightningPrefab, object)->GetComponent<Line>());
    activatedBeams.push_back({hidBeams.back(), from, to, Time::now + time});
    hidBeams.pop_back();
    activatedBeams.back().Stretch();
    activatedBeams.back().beam->object->SetActive(true);
    if (const Ref<Object> effect = TakeFromPoolUnder(LightningEffectPrefab, to)) effect->Translate(CHEST);
}

void LightningManager::OnUpdate() {
    std::erase_if(activatedBeams, [this](const LightingChain& chain) {
        if (chain.endTime >= Time::now) return false;
        chain.beam->object->SetActive(false);
        hidBeams.push_back(chain.beam);
        return true;
    });
    for (const LightingChain& chain : activatedBeams) chain.Stretch();
}

void LightningManager::LightingChain::Stretch() const {
    if (!from || !to) return;
    beam->SetPoint(0, from->Position() + CHEST);
    beam->SetPoint(1, to->Position() + CHEST);
}

void LightningManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(lightningPrefab, LightningEffectPrefab, ThunderSound);
}

}  // namespace game
