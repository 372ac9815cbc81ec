#pragma once

#include "engine/content/Content.h"
#include "game/Prelude.h"

namespace game {

// Puts an object under another where it stands, with its own local scale as its scale in the world.
void AttachWithOwnScale(const Ref<Object>& object, const Ref<Object>& parent);

// Gives the content back at the next change of scenes.
void ReleaseWithScene(const ContentHandle& loaded);

}  // namespace game
