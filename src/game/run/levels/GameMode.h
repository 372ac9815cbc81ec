#pragma once

#include <algorithm>
#include <array>

namespace game {

// Stored by number.
enum class GameMode { NormalLevel, NightmareLevel, DailyLevel, DescendedLevel, HellLevel, BuiltLevel, RaidBoss, TrialMode, WorldEndLevel };

// The acts of the world map, by difficulty.
inline constexpr std::array MAIN_MODES{GameMode::NormalLevel, GameMode::NightmareLevel, GameMode::HellLevel, GameMode::WorldEndLevel};

inline bool IsMainMode(GameMode mode) { return std::ranges::count(MAIN_MODES, mode) > 0; }

}  // namespace game
