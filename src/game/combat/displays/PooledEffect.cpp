#include "game/combat/displays/PooledEffect.h"

#include "game/shell/scenes/PoolingManager.h"

namespace game {

namespace {

void Show(const Ref<Object>& effect, const glm::vec3& position) {
    if (!effect) return;
    effect->SetPosition(position);
    effect->SetActive(true);
}

}  // namespace

void ShowEffect(const std::string& key, const glm::vec3& position) {
    if (!PoolingManager::instance) return;
    PoolingManager::instance->GetGameObject(key, [position](const Ref<Object>& effect) { Show(effect, position); });
}

void ShowEffect(const Ref<Object>& original, const glm::vec3& position) {
    if (PoolingManager::instance && original) Show(PoolingManager::instance->GetGameObject(original), position);
}

}  // namespace game
