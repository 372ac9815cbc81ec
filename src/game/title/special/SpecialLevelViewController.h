#pragma once

#include <memory>
#include <string>

#include "game/Prelude.h"

namespace game {

class DescendedLevel;

// The screen of daily and descended dungeons.
class SpecialLevelViewController : public Component {
public:
    static inline Ref<SpecialLevelViewController> instance;

    void DateChangeUpdateDailyQuest();
    void UpdateRemainTimer();
    void AddNewDescendedLevel(const std::shared_ptr<DescendedLevel>& level);
    void RemoveDescendedLevel(const std::string& key);

    void OnCreate() override;
};

}  // namespace game
