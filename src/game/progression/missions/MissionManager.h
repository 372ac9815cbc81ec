#pragma once

#include <array>
#include <vector>

#include "game/Prelude.h"
#include "game/progression/missions/Mission.h"

namespace game {

// Holds the missions; everybody tells it of progress. One for the whole application.
class MissionManager : public Component {
public:
    static inline Ref<MissionManager> instance;
    static constexpr std::array<int, 7> DAILY_MISSION_ENUM_INDEXES{0, 1, 2, 3, 9, 12, 13};  // of Mission::MissionType

    std::vector<int> maxLevelMisions;  // minions that are known to have their highest level

    OrderedMap<std::string, std::shared_ptr<EventMissionList>> eventMissionDictionary;  // by event

    void Init();
    void CheckChangeDay();
    void DescendedMissionUpdate();
    static void UpdateMissionStatus(Mission::MissionType type, int value);

    void OnCreate() override;
};

}  // namespace game
