#pragma once

#include "game/Prelude.h"

namespace game {

// The table of expeditions.
class ExpeditionDatabase : public Asset {
public:
    static int MaxPlayerExpeditionCount();  // teams that may be away at the same time
};

}  // namespace game
