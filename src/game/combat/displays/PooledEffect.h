#pragma once

#include <string>

#include "game/Prelude.h"

namespace game {

// Shows an effect from the pool at a place, as soon as it is loaded.
void ShowEffect(const std::string& key, const glm::vec3& position);
void ShowEffect(const Ref<Object>& original, const glm::vec3& position);

// A copy of a template from the pool, placed and switched on; none for no template.
Ref<Object> TakeFromPool(const Ref<Object>& original, const glm::vec3& position, const glm::quat& rotation = {1, 0, 0, 0});
Ref<Object> TakeFromPoolUnder(const Ref<Object>& original, const Ref<Object>& parent);  // where that is, and as that faces
void ReturnToPool(const Ref<Object>& item);                                             // does nothing while the scene goes, pool and all

}  // namespace game
