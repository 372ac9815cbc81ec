#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/events/records/RankingEvent.h"

namespace services {
class Snapshot;
}

namespace game {

class BattlePassRewardViewController;
class Equipment;

// The online leaderboards, and what their screens share. docs/events.md shows the tree.
//
// Callbacks come once, also when a request fails, and may come after their screen has gone: see `WhileThere`.
class RankingEventManager {
public:
    using EventType = RankingEvent::EventType;

    static constexpr const char* RANKING_EVENT_PATH = "Leaderboard/Live/";
    static constexpr int LEADERBOARD_MAX_DISPLAY_COUNT = 50;
    static constexpr int PREVIOUSRECORD_MAX_COUNT = 3;
    static constexpr int HERO_AMOUNT = 8;

    // --- What is stored ---

    // A player's entry in a list.
    struct ScoreData {
        std::int64_t score = 0;  // the best raw result
        std::string userID;
        std::string userName;
        int avaterIndex = 0;
        std::int64_t dateTime_ms = 0;  // by the device's clock

        static ScoreData Mine();  // without a score
        void Describe(Fields& f);
    };

    struct MinionRecordData {
        int ID = 0;
        int level = 0;

        void Describe(Fields& f);
    };

    // A raid run with its line-up. Another player's may name anything.
    struct RaidBossSingleRecord {
        std::vector<std::shared_ptr<Equipment>> equipments;  // by slot; an empty one has no definition
        std::array<int, 10> skins{};
        std::vector<std::pair<int, int>> selectedSkills;  // list and ability
        int heroID = 0;
        int heroLevel = 0;
        int playerLevel = 0;
        std::vector<MinionRecordData> minions;
        std::int64_t score = 0;  // damage

        static RaidBossSingleRecord OfThisRun(std::int64_t damage);
        void Describe(Fields& f);
    };
    using Runs = std::vector<RaidBossSingleRecord>;  // oldest first

    // What a player has done in an event.
    struct LeaderboardRecord {
        std::int64_t bestRecord = 0;
        int totalRewardScore = 0;

        virtual ~LeaderboardRecord() = default;
        virtual void Describe(Fields& f);
    };

    struct RaidBossLeaderboardRecord : LeaderboardRecord {
        OrderedMap<int, RaidBossSingleRecord> BestRecords;  // by hero
        OrderedMap<int, Runs> PreviousRecords;

        void Describe(Fields& f) override;
    };

    using Record = std::shared_ptr<const LeaderboardRecord>;  // none: absent, or it could not be read
    using RecordCallback = std::function<void(const Record&)>;
    using ListCallback = std::function<void(const std::vector<ScoreData>&)>;

    // --- What the screens share ---
    static inline int PLAYER_TAG_INT = 0;                         // part of every path; from the save
    static inline std::shared_ptr<RankingEvent> currLoadedEvent;  // whose screens are open
    static inline int currRankHeroID = 1;                         // 0: the event ranks without heroes
    static inline OrderedMap<std::string, Record> myRecords;      // by event; an entry that holds none was read, and is absent
    static inline std::shared_ptr<ScoreData> myScoreData;
    static inline std::vector<ScoreData> cachedShortScoreList;  // emptied when it is stale
    static inline bool hasListFailed = false;                   // it is empty because it could not be read
    static inline int myRanking = -1;                           // from 0; -1: none
    static inline Runs cachedPreviousRecords;                   // of the hero that is shown
    static inline Ref<BattlePassRewardViewController> battlePassView;
    static inline Ref<Entity> rewardTool;  // while the operators' tool stands here, fight times are listed fastest first

    static std::string MyName();  // as others see it
    static void SwitchHeroRank(int heroID);
    static void ShowRankingRewardPopUp();
    static void PassBought(int track);  // unlocks it on the pass screen, if that is open
    static void ClearAllCached();       // at log-out

    // --- Reading ---
    static void GetMyRecord(RecordCallback cb, bool forceRefresh);  // of the current event
    static void GetMyRecord(const std::string& EventKey, EventType eventType, RecordCallback cb, bool forceRefresh);
    static void GetUserRecord(const std::string& userID, EventType eventType, RecordCallback cb, const std::string& EventKey,
                              bool saveMyRecord);
    static void GetLeaderboardList(const std::shared_ptr<RankingEvent>& rankingEvent, ListCallback cb);  // makes it the current one
    static void GetLeaderboardList(const std::string& eventKey, ListCallback cb, bool checkMyRank);
    static void GetScoreData(const std::string& EventKey, std::function<void(const std::shared_ptr<ScoreData>&)> cb);
    static void GetPreviousRecords(const std::string& EventKey, int heroId, std::function<void(const Runs&)> cb = {});
    // Of several entries with that score the player's own; -1: there is none.
    static int SearchMyRank(const std::vector<ScoreData>& sortedScoreList, std::int64_t score);

    // --- Writing ---
    // A result of the current event, which is refused once that has ended.
    static void UploadRecord(std::int64_t rawScore, EventType eventType, std::function<void(bool isHighScore)> highScoreCB,
                             int levelDifficulty);
    static void UploadRecord(std::int64_t rawScore, EventType eventType, const std::string& EventKey,
                             std::function<void(bool isHighScore)> highScoreCB, int levelDifficulty);
    static void UploadScoreData(const std::string& EventKey, int heroID);
    static void UploadEditedName(const std::string& EventKey, int heroID);
    static void UpdateAvatorIndex(const std::string& EventKey, int avaterIndex, int heroID);
    // The error is empty when the levels are the player's.
    static void UnlockBattlePassLevel(const std::shared_ptr<RankingEvent>& _event, int count,
                                      std::function<void(const std::string& error)> cb);

    // --- Paths ---
    static std::string GetFullRecordKey(const std::string& EventKey, const std::string& userID);
    static std::string GetRecordKey(const std::string& EventKey, const std::string& userID, int heroID, bool previousRecord);
    static std::string GetScoreListKey(const std::string& EventKey);  // of the hero that is shown
    static std::string GetScoreListKey(const std::string& EventKey, const std::string& userID, int heroID);

private:
    static bool IsFightTime(const std::string& EventKey) { return EventKey.starts_with("BossFightRecord"); }
    static Record ReadRecord(const services::Snapshot& node, EventType eventType);
    static OrderedMap<int, RaidBossSingleRecord> BestRecordsDeserialize(const services::Snapshot& node);
    static OrderedMap<int, Runs> PreviousRecordsDeserialize(const services::Snapshot& node);
    static std::vector<ScoreData> ReadList(const services::Snapshot& node, const std::string& eventKey);
    static void ReadScoreData(const std::string& EventKey, int heroID, std::function<void(const std::shared_ptr<ScoreData>&)> cb);
    static void KeepList(std::vector<ScoreData> list, const ListCallback& cb);
    static void FindMyRank(const std::vector<ScoreData>& list, const Record& record);

    // Hands over a copy of the player's record to change, or a new one; none when it could not be read.
    static void EditMyRecord(const std::string& EventKey, EventType eventType,
                             std::function<void(std::shared_ptr<LeaderboardRecord>)> edit);
    static bool AddResult(LeaderboardRecord& record, const RaidBossSingleRecord& run, const std::string& EventKey);
    static void UploadBest(const std::string& EventKey, const RaidBossSingleRecord& run, std::function<void(bool)> highScoreCB);
    static void RewriteEntry(const std::string& EventKey, int heroID, const char* field, Value value);

    static inline int logOuts = 0;  // what was asked before the latest one is not kept
};

}  // namespace game
