#pragma once

#include <memory>

#include "game/Prelude.h"

namespace game {

// Shows the picture large, shrinks its frame back and fades it.
void PopIcon(const Ref<Image>& icon, const std::shared_ptr<Picture>& sprite, float scale);

}  // namespace game
