#pragma once

#include "game/events/raid/RaidBossEventButton.h"

namespace game {

// The raid boss's screen on the world page. It exists only while it is open.
class RaidBossViewController : public Component {
public:
    static inline Ref<RaidBossViewController> instance;
    static inline std::shared_ptr<RaidBossEvent> cachedEvent;  // stays during a raid run

    static constexpr const char* INTRO_KEY = "RaidBossIntro";

    static void GenerateInstance(const Ref<RaidBossEventButton>& button = nullptr);
    static void ShowDetailPopUp(const Ref<RaidBossEventButton>& button);
    void CloseEventView(const Ref<RaidBossEventButton>& button);
    static void EventDifficultyUpdate(int index);
};

}  // namespace game
