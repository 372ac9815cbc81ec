#pragma once

#include <optional>

#include "game/events/leaderboards/RankingEventManager.h"
#include "game/shell/screens/BackEntry.h"

namespace game {

class LeaderboardPlayerIcon;

// One of the player's last raid runs.
class PreviousRecordCell : public Component {
public:
    Ref<Text> ScoreText;
    Ref<Object> ShowBuildButtonObj;

    void Init(int index);
    void ShowRankPlayerDetail();

    void Describe(Fields& f) override;

private:
    std::optional<RankingEventManager::RaidBossSingleRecord> data;
};

// A line of a leaderboard.
class LeaderboardCell : public Component {
public:
    Ref<LeaderboardPlayerIcon> Icon;
    Ref<Text> ScoreText;
    Ref<Text> NameText;
    Ref<Object> ShowBuildButtonObj;   // only a raid has line-ups
    Ref<ClipPlayer> PastRecordsAnim;  // only the player's own line has these two
    std::vector<Ref<PreviousRecordCell>> PastRecordsCell;

    void Init(const RankingEventManager::ScoreData& scoreData, int rank);
    void Init();  // the player's own
    void ShowRankPlayerDetail();
    void ShowPastRecords();  // or hides them
    void HidePastRecords();

    void Describe(Fields& f) override;

private:
    RankingEventManager::ScoreData data;
    bool isShowingPastRecords = false;
    BackEntry pastRecordsBack;
};

}  // namespace game
