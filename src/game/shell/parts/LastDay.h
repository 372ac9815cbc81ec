#pragma once

#include "engine/text/DateTime.h"
#include "engine/text/Translations.h"
#include "game/Prelude.h"

namespace game {

// What ends at that moment is told by its last day, as the player's language writes it.
inline std::string LastDayBefore(const DateTime& end) { return end.AddSeconds(-1).Format(Translations::Get("ShortDateForm")); }

}  // namespace game
