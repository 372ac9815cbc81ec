#include "game/data/abilities/Attaching.h"

#include "game/shell/scenes/SceneController.h"

namespace game {

void AttachWithOwnScale(const Ref<Object>& object, const Ref<Object>& parent) {
    const glm::vec3 scale = object->LocalScale();
    object->SetParent(nullptr, Attach::KeepWorld);
    object->SetLocalScale(scale);
    object->SetParent(parent, Attach::KeepWorld);
}

void ReleaseWithScene(const ContentHandle& loaded) {
    std::vector<ContentHandle>& list = SceneController::instance->releaseList;
    if (std::ranges::find(list, loaded) == list.end()) list.push_back(loaded);
}

}  // namespace game
