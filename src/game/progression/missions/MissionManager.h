#pragma once

#include <array>
#include <vector>

#include "game/Prelude.h"
#include "game/progression/missions/Mission.h"

namespace game {

// Holds the missions; everybody tells it of progress. One for the whole application.
class MissionManager : public Component {
public:
    using Missions = std::vector<std::shared_ptr<Mission>>;

    static inline Ref<MissionManager> instance;
    static constexpr std::array<int, 7> DAILY_MISSION_ENUM_INDEXES{0, 1, 2, 3, 9, 12, 13};  // of Mission::MissionType
    static bool IsDailyKind(Mission::MissionType type);                                     // the others are achievements

    Missions missions;  // by their targets, as in each list of the next
    OrderedMap<Mission::MissionType, Missions> missionDictionary;
    int maxHeroLevel = 0;              // from 1
    std::vector<int> maxLevelMisions;  // minions that are known to have their highest level

    OrderedMap<std::string, std::shared_ptr<EventMissionList>> eventMissionDictionary;  // by event

    void Init();  // for each save that is loaded
    // `value`: for UpgradeHeroTo the new level from 0, for UpgradeMinionToMax the minion.
    static void UpdateMissionStatus(Mission::MissionType type, int value);
    void CheckChangeDay();
    void DescendedMissionUpdate();
    void CheckAll();  // for what nobody reports: kills, and the dates

    void OnCreate() override;

private:
    void Note(Mission::MissionType type, int value);
    void CheckKind(Mission::MissionType type);
};

}  // namespace game
