#pragma once

#include <string_view>

namespace game {

// Stored by number. Everybody knows it as MapLevelSetting::GameMode.
enum class GameMode { NormalLevel, NightmareLevel, DailyLevel, DescendedLevel, HellLevel, BuiltLevel, RaidBoss, TrialMode, WorldEndLevel };

}  // namespace game
