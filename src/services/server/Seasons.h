#pragma once

#include "engine/text/DateTime.h"
#include "services/server/Tree.h"

namespace services {

// Fills the tree from what content/server/tree.json authors: a new one with all of it, and later ones with the live events that come again
// in each season. To be called on each day.
void BeginSeason(Tree& tree, const engine::Value& authored, const engine::DateTime& today);

}  // namespace services
