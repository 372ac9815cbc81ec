#pragma once

namespace script {

// The title's map is shown, nothing lies on it, and a run could be started.
bool IsHome();
// The back key would ask whether to quit the game, or quit it.
bool WouldBackKeyQuit();

}  // namespace script
