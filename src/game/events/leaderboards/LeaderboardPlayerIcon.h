#pragma once

#include "game/events/leaderboards/RankingEventManager.h"

namespace game {

// A player's avatar in its frame, with a rank.
class LeaderboardPlayerIcon : public Component {
public:
    Ref<Image> IconImage;
    Ref<Rect> IconImageRectTrans;
    Ref<Text> RankText;  // none where no rank is shown

    void Init(const RankingEventManager::ScoreData* scoreData, int rank, bool self);  // without an entry only the player has an avatar
    void Init(const LeaderboardPlayerIcon& copyFrom);
    void UpdateRank(int rank);  // from 0; below that: none
    void IconRefresh();         // shows the player's own
    void OpenLeaderBoard();

    void Describe(Fields& f) override;
};

}  // namespace game
