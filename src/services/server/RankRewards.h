#pragma once

#include "engine/text/DateTime.h"
#include "services/server/Tree.h"

namespace services {

// Sends each player what their place in an event's ranking has won, as a gift, once the event has ended. To be called on each day.
void SendRankRewards(Tree& tree, const engine::DateTime& today);

}  // namespace services
