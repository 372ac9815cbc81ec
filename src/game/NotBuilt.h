#pragma once

#include <string>
#include <string_view>

#include "engine/core/Log.h"

namespace game {

// Said by operations whose subsystem is still to come, so that none passes for done.
inline void NotBuilt(std::string_view operation) { engine::Log::Warning("not built yet: " + std::string(operation)); }

}  // namespace game
