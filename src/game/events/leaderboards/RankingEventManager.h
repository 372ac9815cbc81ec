#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "game/events/records/RankingEvent.h"

namespace game {

// The online leaderboards.
class RankingEventManager {
public:
    static inline int PLAYER_TAG_INT = 0;  // part of every path; from the save

    static void ClearAllCached();
    static void UploadRecord(std::int64_t rawScore, RankingEvent::EventType eventType, const std::string& EventKey,
                             std::function<void(bool isHighScore)> highScoreCB, int levelDifficulty);
};

}  // namespace game
