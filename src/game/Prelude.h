#pragma once

#include "engine/Engine.h"

// The game's one place that opens the engine's names.
namespace game {
using namespace engine;
using engine::NameOf;
}  // namespace game
