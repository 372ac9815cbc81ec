#include "game/cloud/FirebaseUtility.h"

namespace game {

std::string FirebaseUtility::GetEventKey() { return std::string("GameSetting/Live/") + EVENT_TYPE + "/Event"; }
std::string FirebaseUtility::GetEditorPath() { return std::string("GameSetting/Editor/") + EVENT_TYPE + "/"; }

} // namespace game
