#pragma once

#include <string>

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
    enum class RewardType { Diamond, PlayerExp, Equipment, Minion };

    std::string missionDescription;
    MissionType missionType = MissionType::Login;
    int requireAmount = 1;
    int additionalRequireAmount = 0;
    bool isDailyMission = false;
    int subID = 0;  // 0 to 30: its bit in the record of its kind
    bool isEvent = false;
    std::string stringKey;
    RewardType rewardType = RewardType::Diamond;
    int rewardAmount = 0;
    int rewardSubAmount = 0;
    std::string startDate;  // "dd/MM/yyyy"
    std::string endDate;
    bool canShowMoreThanOne = false;

    void Describe(Fields& f);
};

// The missions of one event.
class EventMissionList : public Asset {
public:
    std::vector<std::shared_ptr<Mission>> missions;

    void Describe(Fields& f);
};

}  // namespace game
