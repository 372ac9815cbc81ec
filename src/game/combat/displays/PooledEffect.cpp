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

Ref<Object> TakeFromPool(const Ref<Object>& original, const glm::vec3& position, const glm::quat& rotation) {
    if (!original) return nullptr;
    const Ref<Object> item = PoolingManager::instance->GetGameObject(original);
    item->SetRotation(rotation);
    Show(item, position);
    return item;
}

Ref<Object> TakeFromPoolUnder(const Ref<Object>& original, const Ref<Object>& parent) {
    if (!original) return nullptr;
    const Ref<Object> item = PoolingManager::instance->GetGameObject(original, parent);
    item->SetRotation(parent->Rotation());
    Show(item, parent->Position());
    return item;
}

void ReturnToPool(const Ref<Object>& item) {
    if (item && PoolingManager::instance) PoolingManager::instance->HideGameObject(item);
}

}  // namespace game
