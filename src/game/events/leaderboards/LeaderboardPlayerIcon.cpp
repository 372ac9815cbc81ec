#include "game/events/leaderboards/LeaderboardPlayerIcon.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/title/profile/PlayerAvatar.h"

namespace game {

REGISTER(LeaderboardPlayerIcon);

void LeaderboardPlayerIcon::Init(const RankingEventManager::ScoreData* scoreData, int rank, bool self) {
    IconImage->object->SetActive(false);
    if (scoreData) PlayerAvatar::AvatarImageHandle(scoreData->avaterIndex, scoreData->userID, IconImage, IconImageRectTrans);
    else if (self) IconRefresh();
    UpdateRank(rank);
}

void LeaderboardPlayerIcon::Init(const LeaderboardPlayerIcon& copyFrom) {
    IconImage->picture = copyFrom.IconImage->picture;
    IconImage->object->SetLocalScale(copyFrom.IconImage->object->LocalScale());
    IconImageRectTrans->SetPosition(copyFrom.IconImageRectTrans->Position());
    RankText->text = copyFrom.RankText->text;
}

void LeaderboardPlayerIcon::UpdateRank(int rank) { RankText->text = rank < 0 ? "-" : ToText(rank + 1); }

void LeaderboardPlayerIcon::IconRefresh() {
    PlayerAvatar::AvatarImageHandle(Save().pl_iconIndex, FirebaseLoginManager::userID, IconImage, IconImageRectTrans);
}

void LeaderboardPlayerIcon::OpenLeaderBoard() {
    if (RaidBossViewController::instance) RaidBossViewController::instance->ShowLeaderBoardView();
}

void LeaderboardPlayerIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(IconImage, IconImageRectTrans, RankText);
    CALLS(OpenLeaderBoard);
}

}  // namespace game
