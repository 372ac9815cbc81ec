#include "game/cloud/FirebaseUtility.h"

namespace game {

DateTime FirebaseUtility::GetDateTime() {
    if (serverAdditionSecond > NOT_SYNCHRONISED) return DateTime::UtcNow().AddSeconds(serverAdditionSecond);
    Log::Warning("Datetime not init!");
    return serverAdditionSecond == NOT_SYNCHRONISED ? DateTime(1970, 1, 1) : DateTime();
}

std::string FirebaseUtility::GetDateTimeString() { return GetDateTime().Format("yyyy-MM-dd HH:mm:ss"); }

} // namespace game
