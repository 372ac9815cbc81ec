#pragma once

namespace script {

// The title's map is shown, and nothing lies on it.
bool IsMapInFront();
// That, and nothing is blocked or under way.
bool IsHome();
// The back key would ask whether to quit the game, or quit it.
bool WouldBackKeyQuit();

}  // namespace script
