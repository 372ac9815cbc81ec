#pragma once

#include "game/Prelude.h"

namespace game {

class RaidBossEvent;

// The raid boss's screen on the world page. It exists only while it is open.
class RaidBossViewController : public Component {
public:
    static inline Ref<RaidBossViewController> instance;
    static inline std::shared_ptr<RaidBossEvent> cachedEvent;  // stays during a raid run

    static void GenerateInstance();
    static void EventDifficultyUpdate(int index);
};

}  // namespace game
