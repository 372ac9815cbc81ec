#pragma once

#include "game/events/leaderboards/RankingEventManager.h"
#include "game/events/raid/RaidBossEventButton.h"

namespace game {

class BattlePassPlayerProgressBar;
class LeaderboardPlayerIcon;
class UIHold;

// The raid boss's screen on the world page. It exists only while it is open.
class RaidBossViewController : public Component {
public:
    static constexpr const char* INTRO_KEY = "RaidBossIntro";  // preference: the event whose rules were read

    static inline Ref<RaidBossViewController> instance;
    static inline std::shared_ptr<RaidBossEvent> cachedEvent;  // stays during a raid run, after which the title opens it again

    Ref<BattlePassPlayerProgressBar> TopProgressBar;
    Ref<Text> RemainTimeText;
    Ref<Text> EventNameText;
    Ref<Text> BossNameText;
    std::vector<Ref<Object>> DifficultyScoreRateObjs;
    std::vector<Ref<Text>> DifficultyScoreRateTexts;
    Ref<Object> EventEndObj;  // covers the play button
    Ref<Object> RewardNotiObj;
    Ref<LeaderboardPlayerIcon> TopIcon;  // the title's

    static void GenerateInstance(const Ref<RaidBossEventButton>& button = nullptr);  // none: after a run
    static void ShowDetailPopUp(const Ref<RaidBossEventButton>& button);             // none: only to read the rules
    static void EventDifficultyUpdate(int index);

    void CloseEventView();
    void RefreshData();
    void RefreshRewardNoti();
    void UpdateMyRank(int rank);

    void EventInfoButtonOnClick();
    void ShowRewardView();
    void ShowLeaderBoardView();

    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    void InitView(const Ref<RaidBossEventButton>& button);
    Routine WaitForLandmarkInit(Ref<RaidBossEventButton> button, std::shared_ptr<UIHold> hold);
    Routine WaitForCountdown(std::shared_ptr<RaidBossEvent> event);
    Routine Close();
    void ShowStanding(const RankingEventManager::Record& record);
    static void LeaveRaidMode();

    bool hasArrived = false;  // at the boss's landmark
    bool isClosing = false;
};

}  // namespace game
