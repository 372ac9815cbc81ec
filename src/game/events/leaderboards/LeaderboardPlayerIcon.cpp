#include "game/events/leaderboards/LeaderboardPlayerIcon.h"

#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/title/profile/PlayerAvatar.h"

namespace game {

REGISTER(LeaderboardPlayerIcon);

void LeaderboardPlayerIcon::IconRefresh() {
    PlayerAvatar::AvatarImageHandle(Save().pl_iconIndex, FirebaseLoginManager::userID, IconImage, IconImageRectTrans);
}

void LeaderboardPlayerIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(IconImage, IconImageRectTrans);
}

}  // namespace game
