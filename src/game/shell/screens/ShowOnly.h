#pragma once

#include "game/Prelude.h"

namespace game {

// Shows the one at `index` and hides the others; all of them when there is no such one.
inline void ShowOnly(const std::vector<Ref<Object>>& objects, int index) {
    for (int i = 0; i < static_cast<int>(objects.size()); ++i) objects[i]->SetActive(i == index);
}

}  // namespace game
