#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "game/events/records/RankingEvent.h"
#include "services/Answer.h"

namespace services {
class Snapshot;
}

namespace game {

class BattlePassRewardViewController;
class Equipment;

// The online leaderboards, and what their screens share. docs/events.md shows the tree.
//
// Callbacks come once, also when a request fails, and may come after their screen has gone: see `WhileThere`. A read that failed answers
// so, and is no empty answer: see `UntilKnown`.
class RankingEventManager {
public:
    using EventType = RankingEvent::EventType;

    static constexpr const char* RANKING_EVENT_PATH = "Leaderboard/Live/";
    static constexpr int LEADERBOARD_MAX_DISPLAY_COUNT = 50;
    static constexpr int PREVIOUSRECORD_MAX_COUNT = 3;
    static constexpr int HERO_AMOUNT = 8;
    static constexpr float PATIENCE = 8;  // seconds that a screen waits for a result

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
        int boughtScore = 0;                    // the part of it that gems have bought; below 0: an older game wrote it, and doesn't tell
        std::vector<std::int64_t> lastResults;  // names of those that were added last

        virtual ~LeaderboardRecord() = default;
        virtual std::shared_ptr<LeaderboardRecord> Copy() const { return std::make_shared<LeaderboardRecord>(*this); }
        virtual std::int64_t BestWith(int /*heroID*/) const { return bestRecord; }  // 0: none
        virtual void Keep(const RaidBossSingleRecord& /*run*/, bool /*isBest*/) {}
        // The save tells what was bought: another copy of it may go on than the one that paid. False: the total holds all that was sent.
        bool FollowSave(int bought);
        virtual void Describe(Fields& f);
    };

    struct RaidBossLeaderboardRecord : LeaderboardRecord {
        OrderedMap<int, RaidBossSingleRecord> BestRecords;  // by hero
        OrderedMap<int, Runs> PreviousRecords;

        std::shared_ptr<LeaderboardRecord> Copy() const override { return std::make_shared<RaidBossLeaderboardRecord>(*this); }
        std::int64_t BestWith(int heroID) const override { return BestRecords.Get(heroID).score; }
        void Keep(const RaidBossSingleRecord& run, bool isBest) override;
        void Describe(Fields& f) override;
    };

    using Record = std::shared_ptr<const LeaderboardRecord>;  // none: the player has none yet, or the read has failed
    using RecordReply = services::Reply<Record>;
    using List = std::vector<ScoreData>;
    using ListReply = services::Reply<List>;

    // --- What the screens share ---
    static inline int PLAYER_TAG_INT = 0;                         // part of every path; from the save
    static inline std::shared_ptr<RankingEvent> currLoadedEvent;  // whose screens are open
    static inline int currRankHeroID = 1;                         // 0: the event ranks without heroes
    static inline OrderedMap<std::string, Record> myRecords;      // by event; an entry that holds none was read, and is absent
    static inline std::shared_ptr<ScoreData> myScoreData;
    static inline List cachedShortScoreList;   // the last list read
    static inline std::string cachedListPath;  // whose it is; empty once it is stale, or could not be read
    static inline int myRanking = -1;          // from 0; -1: none
    static inline Runs cachedPreviousRecords;  // of the hero that is shown
    static inline Ref<BattlePassRewardViewController> battlePassView;
    static inline Ref<Entity> rewardTool;  // while the operators' tool stands here, fight times are listed fastest first

    static std::string MyName();                                                        // as others see it
    static bool HasListOf(const std::string& EventKey);                                 // with the hero that is shown
    static void ForgetList();                                                           // it is stale
    static void ShowRankingOf(const std::shared_ptr<RankingEvent>& event, int heroID);  // as its screen opens
    static void SwitchHeroRank(int heroID);
    static void ShowRankingRewardPopUp();
    static void PassBought(int track);  // unlocks it on the pass screen, if that is open
    static void ClearAllCached();       // at log-out

    // --- Reading ---
    // Replies at once with what is known. If only its refresh fails, it replies with that, too.
    static void GetMyRecord(const std::string& EventKey, EventType eventType, RecordReply reply, bool forceRefresh);
    static void GetUserRecord(const std::string& userID, EventType eventType, RecordReply reply, const std::string& EventKey,
                              bool saveMyRecord);
    // Cancelled once another hero or event is shown.
    static void GetLeaderboardList(ListReply reply);                                                 // of the current event
    static void GetLeaderboardList(const std::string& eventKey, ListReply reply, bool checkMyRank);  // ranks only in the current one
    // The player's entry; none: there is none.
    static void GetScoreData(const std::string& EventKey, int heroID, services::Reply<std::shared_ptr<ScoreData>> reply);
    static void GetPreviousRecords(const std::string& EventKey, int heroId, std::function<void(const Runs&)> cb = {});
    // Of several entries with that score the player's own; -1: there is none.
    static int SearchMyRank(const std::vector<ScoreData>& sortedScoreList, std::int64_t score);

    // --- Writing ---
    // A result counts, and may be a new best, once the server has it. Until then it lies in the outbox, in the save, and after some
    // seconds the player is told so.
    //
    // Of that event, which takes none once it has ended.
    static void UploadRecord(std::int64_t rawScore, const RankingEvent& event, std::function<void(bool isHighScore)> highScoreCB,
                             int levelDifficulty);
    static void UploadRecord(std::int64_t rawScore, EventType eventType, const std::string& EventKey,
                             std::function<void(bool isHighScore)> highScoreCB, int levelDifficulty);
    struct Result {
        std::int64_t name = 0;  // by which the record knows it
        EventType eventType = EventType::RaidBoss;
        int points = 0;
        int gems = 0;              // above 0: no result, but levels of the pass, and what they cost
        bool isInSave = false;     // and these are in `rbb_boughtScores`, which older games don't know
        RaidBossSingleRecord run;  // of the mini-game only its score

        void Describe(Fields& f);
    };
    // Adds those that the player's record doesn't count yet.
    static void UploadScoreData(const std::string& EventKey, const std::vector<Result>& results, services::Reply<> reply);
    static void UploadEditedName(const std::string& EventKey, int heroID);
    static void UpdateAvatorIndex(const std::string& EventKey, int avaterIndex, int heroID);
    // Takes the gems in one write with the promise of the levels, and replies once these are the player's. An error: none were taken.
    // While earlier ones wait for the server, it only tells the player so.
    static void UnlockBattlePassLevel(const std::shared_ptr<RankingEvent>& _event, int count, int gems,
                                      std::function<void(const std::string& error)> cb);

    // --- Paths ---
    static std::string GetFullRecordKey(const std::string& EventKey, const std::string& userID);
    static std::string GetRecordKey(const std::string& EventKey, const std::string& userID, int heroID, bool previousRecord);
    static std::string GetScoreListKey(const std::string& EventKey);  // of the hero that is shown
    static std::string GetScoreListKey(const std::string& EventKey, const std::string& userID, int heroID);

private:
    struct Upload;

    static bool IsFightTime(const std::string& EventKey) { return EventKey.starts_with("BossFightRecord"); }
    // A game that has gone on with another account goes on from the total that it left, until it has a record here.
    static void ReadNode(const std::string& EventKey, const std::string& userID, services::Reply<services::Snapshot> reply);
    static std::shared_ptr<LeaderboardRecord> NewRecord(EventType eventType);
    static std::shared_ptr<LeaderboardRecord> ReadRecord(const services::Snapshot& node, EventType eventType);
    static std::shared_ptr<LeaderboardRecord> ReadOrBegin(const services::Snapshot& node, EventType eventType);
    static OrderedMap<int, RaidBossSingleRecord> BestRecordsDeserialize(const services::Snapshot& node);
    static OrderedMap<int, Runs> PreviousRecordsDeserialize(const services::Snapshot& node);
    static List ReadList(const services::Snapshot& node, const std::string& eventKey);
    static void KeepList(List list, const std::string& path, const ListReply& reply);
    static void FindMyRank(const List& list, const Record& record);

    static std::vector<Result> Unsent(const std::string& EventKey);
    static int BoughtAndSent(const std::string& EventKey);
    static void KeepUntilSent(const std::string& EventKey, Result result, std::function<void(bool)> sent, const char* whenLate);
    static void Tell(const char* term);
    static void RewriteEntry(const std::string& EventKey, int heroID, const char* field, Value value);

    static inline std::map<std::int64_t, std::function<void(bool isHighScore)>> awaited;  // by the result's name
    static inline int logOuts = 0;  // what was asked before the latest one is not kept
};

}  // namespace game
