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

    struct ScoreData {
        std::int64_t score = 0;
        std::string userID;
        std::string userName;
        int avaterIndex = 0;
        std::int64_t dateTime_ms = 0;
    };
    static inline std::shared_ptr<ScoreData> myScoreData;  // none: the player has no entry
    static inline int myRanking = -1;

    static void UploadEditedName(const std::string& eventKey, int heroID);
    static void UpdateAvatorIndex(const std::string& eventKey, int avaterIndex, int heroID);
    static void PassBought(int track);  // unlocks it on the pass screen, if that is open
    static void ClearAllCached();
    static void UploadRecord(std::int64_t rawScore, RankingEvent::EventType eventType, const std::string& EventKey,
                             std::function<void(bool isHighScore)> highScoreCB, int levelDifficulty);
};

}  // namespace game
