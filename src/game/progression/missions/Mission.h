#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/Prelude.h"

namespace game {

// A goal that counts the player's progress and pays when it is reached.
class Mission : public Asset {
public:
    enum class MissionType {
        Login,
        OpenChest,
        UpgradeHero,
        PlayGame,
        ClearStage,
        UpgradeHeroTo,
        UpgradeMinionToMax,
        GetHero,
        GetMinion,
        DailyQuest,
        DescendedDungeon,
        ClearNightmare,
        UpgradeEquipment,
        DailyTreasureEnemy,
        ClearHell,
        KillTagEnemy,
        ClearHeroTrialMode,
        ClearWorldEnd,
        ClearOtherMissions,
    };
    static constexpr int MISSION_TYPE_COUNT = 19;
    static constexpr const char* DATE_FORM = "dd/MM/yyyy";
    enum class RewardType { Diamond, PlayerExp, Equipment, Minion };
    enum State { READY, IN_PROGRESS, REDEEMED };  // in the order of a page

    struct RequiredMissionIndex {
        MissionType missionType = MissionType::Login;
        int missionID = 0;

        void Describe(Fields& f);
    };

    // --- Authored ---
    std::string missionDescription;  // a term or words for the text of its row
    MissionType missionType = MissionType::Login;
    int requireAmount = 1;                                   // of DescendedDungeon: the difficulty
    int additionalRequireAmount = 0;                         // an enemy tag, or a hero
    std::vector<RequiredMissionIndex> requiredMissionIndex;  // of ClearOtherMissions
    bool isDailyMission = false;
    int subID = 0;  // of a daily one, 0 to 30: its bit in the record of its kind
    bool isEvent = false;
    std::string stringKey;  // the dungeon or event that must be open; "Event_Harvest" in each season
    RewardType rewardType = RewardType::Diamond;
    int rewardAmount = 0;     // or the ID
    int rewardSubAmount = 0;  // a rarity
    std::string startDate;    // first and last day; empty: any
    std::string endDate;
    bool canShowMoreThanOne = false;  // it doesn't keep the next one of its kind waiting
    std::shared_ptr<Picture> missionIconSprite;

    // --- As of the latest CheckStatus, but for its ID ---
    int missionID = 0;  // its place in the table, by which saves remember it
    bool isClear = false;
    bool isRedeemed = false;
    bool isHidden = false;
    int currValue = 0;
    State stateIndex = IN_PROGRESS;

    bool IsReady() const { return !isHidden && isClear && !isRedeemed; }
    void CheckStatus();
    void Redeem();  // nothing unless it is ready

    void Describe(Fields& f);

private:
    bool IsKeyOpen() const;
    bool IsInSeason() const;
    int Progress() const;
    int ClearRequiredCount() const;
    std::string ClearedKey() const;
    void CheckIsClear();
    bool IsRememberedByID() const;
    bool CheckIsRedeemed() const;
    void SetRedeemed();
    void GiveReward();
};

// All missions, in the order of their table.
class MissionDatabase : public Asset {
public:
    std::vector<std::shared_ptr<Mission>> missions;
};

// The missions of one event.
class EventMissionList : public Asset {
public:
    std::vector<std::shared_ptr<Mission>> missions;

    void Describe(Fields& f);
};

}  // namespace game
