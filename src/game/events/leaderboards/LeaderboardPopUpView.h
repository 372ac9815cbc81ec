#pragma once

#include "game/Prelude.h"

namespace engine {
class Text;
}

namespace game {

class LeaderboardPlayerIcon;

// A line of a leaderboard.
class LeaderboardCell : public Component {
public:
    Ref<Text> NameText;
    Ref<LeaderboardPlayerIcon> Icon;
};

// The ranks of an event.
class LeaderboardPopUpView : public Component {
public:
    Ref<LeaderboardCell> SelfLeaderboardCell;

    // That of PlayerScoreRewardViewController, else that of MiniGameLeaderboardPopUpView; none while neither is open.
    static Ref<LeaderboardPopUpView> Opened();

    Ref<LeaderboardCell> GetCell(int index);  // none for a rank that isn't listed
};

}  // namespace game
