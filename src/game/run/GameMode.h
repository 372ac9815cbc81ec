#pragma once

#include <string_view>

namespace game {

// Stored by number. Everybody knows it as MapLevelSetting::GameMode.
enum class GameMode { NormalLevel, NightmareLevel, DailyLevel, DescendedLevel, HellLevel, BuiltLevel, RaidBoss, TrialMode, WorldEndLevel };

std::string_view NameOf(GameMode mode);         // empty for an unknown one
bool EnumFromText(std::string_view text, GameMode& value);

} // namespace game
