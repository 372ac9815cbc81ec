#pragma once

#include <string>

#include "game/Prelude.h"

namespace game {

// Shows an effect from the pool at a place, as soon as it is loaded.
void ShowEffect(const std::string& key, const glm::vec3& position);
void ShowEffect(const Ref<Object>& original, const glm::vec3& position);

}  // namespace game
