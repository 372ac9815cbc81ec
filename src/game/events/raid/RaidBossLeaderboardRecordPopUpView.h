#pragma once

#include <memory>
#include <vector>

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class Equipment;

// A leaderboard's line-up, while it is open.
class RaidBossLeaderboardRecordPopUpView : public PopUpViewBase {
public:
    static inline Ref<RaidBossLeaderboardRecordPopUpView> instance;

    struct Record {
        std::vector<std::shared_ptr<Equipment>> equipments;
    };
    Record cachedRecord;

    void OnCreate() override;
};

}  // namespace game
