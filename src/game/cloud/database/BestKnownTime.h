#pragma once

#include "engine/text/SteadyClock.h"
#include "game/cloud/database/FirebaseUtility.h"

namespace game {

// For a stored wait that begins now: the connection, and the game's clock with it, may be lost at any moment. The device's does then.
inline DateTime BestKnownTime() { return FirebaseUtility::IsClockSet() ? FirebaseUtility::GetDateTime() : SteadyClock::Now(); }

}  // namespace game
