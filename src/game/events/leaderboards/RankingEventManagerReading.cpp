// Reads the leaderboards. All of it was written by players' games, so that any node may be anything.
#include "engine/text/Texts.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

namespace {
constexpr const char* JSON_ERROR = "!!! JsonConvert error: ";

// None, and a line in the log, when it is no such thing.
template <class T> std::optional<T> TryRead(const Value& written, const char* complaint = JSON_ERROR) {
    try {
        T record;
        FromValue(written, record);
        return record;
    } catch (const std::exception& error) {
        Log::Error(complaint + std::string(error.what()));
        return {};
    }
}

// The database gives a map with such small keys as an object or as a list.
template <class T> OrderedMap<int, T> ReadByHero(const Snapshot& node) {
    constexpr std::size_t MOST_HEROES = 100;  // more than there will be; a stranger's record may name thousands
    OrderedMap<int, T> byHero;
    std::vector<Snapshot> children = node.Children();
    children.resize(std::min(children.size(), MOST_HEROES));
    for (const Snapshot& child : children) {
        const std::optional<int> hero = ParseInt(child.Key());
        std::optional<T> entry = TryRead<T>(child.Get(), "!!! ConvertEquipment - JsonConvert error: ");
        if (hero && entry) byHero[*hero] = std::move(*entry);
    }
    return byHero;
}

std::string OneShortLine(std::string name) {
    constexpr std::size_t MOST_BYTES = 64;  // more than the profile allows
    std::size_t end = std::min(name.size(), MOST_BYTES);
    while (end > 0 && (name[end] & 0xC0) == 0x80) --end;  // not within a letter
    name.resize(end);
    std::erase_if(name, [](unsigned char letter) { return letter < ' '; });
    return name;
}

// What a game that has gone on with another account takes along. The lists know its bests under the former account alone, and what that
// one has begun since is somebody else's.
Snapshot TotalLeftIn(const Snapshot& record) {
    const Value &results = record.Get()["lastResults"], &first = results[0];
    if (!first.IsWhole() || first.Whole() >= FirebaseLoginManager::UserCreationTime()) return {};
    Value::Members left;
    for (const char* field : {"totalRewardScore", "boughtScore", "lastResults"})
        if (const Value& value = record.Get()[field]; !value.IsNull()) left.emplace_back(field, value);
    return {record.Key(), std::move(left)};
}

bool HasFailed(const char* reader, const Answer& answer) {
    if (!answer) FirebaseUtility::ErrorMessageHandle(std::string(reader) + " Error Caught: " + answer.message);
    return !answer;
}
}  // namespace

// --- Records ---

void RankingEventManager::ReadNode(const std::string& EventKey, const std::string& userID, services::Reply<Snapshot> reply) {
    const auto readFormer = [EventKey, reply](const Answer& answer, const Snapshot& formerUser) {
        if (!answer || !formerUser.Exists()) return reply(answer, formerUser);
        services::Get().database->Read(GetFullRecordKey(EventKey, formerUser.Text()),
                                       [reply](const Answer& read, const Snapshot& record) { reply(read, TotalLeftIn(record)); });
    };
    services::Get().database->Read(GetFullRecordKey(EventKey, userID), [=](const Answer& answer, const Snapshot& node) {
        const bool hasMoved = userID == FirebaseLoginManager::userID && !Save().former_ids.empty();
        if (!answer || node.Exists() || !hasMoved) return reply(answer, node);
        services::Get().database->Read("UserID/" + Save().former_ids.back(), readFormer);
    });
}

OrderedMap<int, RankingEventManager::RaidBossSingleRecord> RankingEventManager::BestRecordsDeserialize(const Snapshot& node) {
    return ReadByHero<RaidBossSingleRecord>(node);
}

OrderedMap<int, RankingEventManager::Runs> RankingEventManager::PreviousRecordsDeserialize(const Snapshot& node) {
    return ReadByHero<Runs>(node);
}

std::shared_ptr<RankingEventManager::LeaderboardRecord> RankingEventManager::NewRecord(EventType eventType) {
    if (eventType == EventType::MiniGame) return std::make_shared<LeaderboardRecord>();
    return std::make_shared<RaidBossLeaderboardRecord>();
}

std::shared_ptr<RankingEventManager::LeaderboardRecord> RankingEventManager::ReadOrBegin(const Snapshot& node, EventType eventType) {
    const std::shared_ptr<LeaderboardRecord> record = ReadRecord(node, eventType);
    return record ? record : NewRecord(eventType);
}

// A broken run or number costs neither the others nor the total.
std::shared_ptr<RankingEventManager::LeaderboardRecord> RankingEventManager::ReadRecord(const Snapshot& node, EventType eventType) {
    if (!node.Exists()) return nullptr;
    LeaderboardRecord totals;
    totals.boughtScore = -1;
    const auto skip = [](const std::string& field, const std::string& message) {
        Log::Error(JSON_ERROR + field + ": " + message);
        return true;
    };
    if (node.Get().IsObject()) FromValue(node.Get(), totals, skip);
    if (eventType == EventType::MiniGame) return std::make_shared<LeaderboardRecord>(totals);
    auto raid = std::make_shared<RaidBossLeaderboardRecord>();
    static_cast<LeaderboardRecord&>(*raid) = totals;
    raid->BestRecords = BestRecordsDeserialize(node.Child("BestRecords"));
    raid->PreviousRecords = PreviousRecordsDeserialize(node.Child("PreviousRecords"));
    return raid;
}

void RankingEventManager::GetMyRecord(const std::string& EventKey, EventType eventType, RecordReply reply, bool forceRefresh) {
    const Record known = myRecords.Get(EventKey);
    if (myRecords.contains(EventKey) && (!forceRefresh || !known)) return reply({}, known);
    if (FirebaseLoginManager::userID.empty()) return reply(Answer::Failed(services::UNAUTHENTICATED, "nobody is signed in"), nullptr);
    GetUserRecord(FirebaseLoginManager::userID, eventType, std::move(reply), EventKey, /*saveMyRecord=*/true);
}

void RankingEventManager::GetUserRecord(const std::string& userID, EventType eventType, RecordReply reply, const std::string& EventKey,
                                        bool saveMyRecord) {
    const Record before = myRecords.Get(EventKey);
    ReadNode(EventKey, userID, [=, asked = logOuts](const Answer& answer, const Snapshot& node) {
        const bool hasFailed = HasFailed("GetMyRecord", answer);
        if (asked != logOuts) return reply(Answer::Cancelled(), nullptr);
        if (hasFailed && !(saveMyRecord && myRecords.contains(EventKey))) return reply(answer, nullptr);
        if (!saveMyRecord) return reply({}, ReadRecord(node, eventType));
        const bool isOvertaken = myRecords.Get(EventKey) != before;  // by a result that came in meanwhile
        if (!hasFailed && !isOvertaken) {
            const std::shared_ptr<LeaderboardRecord> record = ReadRecord(node, eventType);
            if (record) record->FollowSave(BoughtAndSent(EventKey));
            myRecords[EventKey] = record;
        }
        reply({}, myRecords.Get(EventKey));
    });
}

void RankingEventManager::GetPreviousRecords(const std::string& EventKey, int heroId, std::function<void(const Runs&)> cb) {
    if (heroId == 0) return cb ? cb({}) : void();
    const std::string path = GetRecordKey(EventKey, FirebaseLoginManager::userID, heroId, /*previousRecord=*/true);
    services::Get().database->Read(path, [=, cb = std::move(cb), asked = logOuts](const Answer& answer, const Snapshot& node) {
        const bool isWanted = asked == logOuts && heroId == currRankHeroID;  // or another hero's runs are on their way
        if (!HasFailed("GetPreviousRecords", answer) && isWanted) cachedPreviousRecords = TryRead<Runs>(node.Get()).value_or(Runs());
        if (cb) cb(cachedPreviousRecords);
    });
}

// --- Entries and lists ---

void RankingEventManager::GetScoreData(const std::string& EventKey, int heroID, services::Reply<std::shared_ptr<ScoreData>> reply) {
    const std::string path = GetScoreListKey(EventKey, FirebaseLoginManager::userID, heroID);
    services::Get().database->Read(path, [reply = std::move(reply)](const Answer& answer, const Snapshot& node) {
        const bool isThere = !HasFailed("GetScoreData", answer) && node.Exists();
        const std::optional<ScoreData> entry = isThere ? TryRead<ScoreData>(node.Get()) : std::nullopt;
        reply(answer, entry ? std::make_shared<ScoreData>(*entry) : nullptr);
    });
}

// All who have scored, the best first.
RankingEventManager::List RankingEventManager::ReadList(const Snapshot& node, const std::string& eventKey) {
    List list;
    if (!node.Get().IsObject()) return list;
    for (const auto& [user, written] : node.Get().Fields()) {
        std::optional<ScoreData> entry = TryRead<ScoreData>(written);
        if (!entry || entry->score == 0) continue;
        entry->userID = user;  // only its owner can write below that key, while the field may name anybody
        entry->userName = OneShortLine(std::move(entry->userName));
        list.push_back(std::move(*entry));
    }
    std::ranges::sort(list, [](const ScoreData& a, const ScoreData& b) {
        return a.score != b.score ? a.score > b.score : a.dateTime_ms < b.dateTime_ms;
    });
    if (rewardTool && IsFightTime(eventKey)) std::ranges::reverse(list);
    return list;
}

void RankingEventManager::GetLeaderboardList(ListReply reply) {
    GetLeaderboardList(currLoadedEvent->EventKey, std::move(reply), /*checkMyRank=*/true);
}

void RankingEventManager::GetLeaderboardList(const std::string& eventKey, ListReply reply, bool checkMyRank) {
    const std::string path = GetScoreListKey(eventKey);
    const std::shared_ptr<RankingEvent> rankedIn =
        checkMyRank && currLoadedEvent && currLoadedEvent->EventKey == eventKey ? currLoadedEvent : nullptr;
    // Once another hero or event is shown, its list must not give way to this one.
    const auto isWanted = [eventKey, path, rankedIn, asked = logOuts] {
        return asked == logOuts && GetScoreListKey(eventKey) == path && (!rankedIn || currLoadedEvent == rankedIn);
    };
    const auto failed = [reply](const Answer& answer) {
        ForgetList();
        reply(answer, {});
    };
    services::Get().database->Read(path, [=](const Answer& answer, const Snapshot& node) {
        if (!isWanted()) return reply(Answer::Cancelled(), {});
        if (HasFailed("GetLeaderboardList", answer)) return failed(answer);
        List list = ReadList(node, eventKey);
        const auto mine = std::ranges::find(list, FirebaseLoginManager::userID, &ScoreData::userID);
        myScoreData = std::make_shared<ScoreData>(mine != list.end() ? *mine : ScoreData::Mine());
        if (!node.Exists()) myRanking = -1;
        if (!rankedIn) return KeepList(std::move(list), path, reply);
        const auto rank = [=, list = std::move(list)](const Answer& known, const Record& record) {
            if (!isWanted()) return reply(Answer::Cancelled(), {});
            if (!known) return failed(known);  // nobody knows the player's rank
            FindMyRank(list, record);
            KeepList(list, path, reply);
        };
        GetMyRecord(eventKey, rankedIn->GetRankingEventType(), rank, /*forceRefresh=*/true);
    });
}

void RankingEventManager::KeepList(List list, const std::string& path, const ListReply& reply) {
    if (std::ssize(list) > LEADERBOARD_MAX_DISPLAY_COUNT) list.resize(LEADERBOARD_MAX_DISPLAY_COUNT);
    cachedShortScoreList = list;
    cachedListPath = path;
    reply({}, list);
}

void RankingEventManager::FindMyRank(const List& list, const Record& record) {
    const std::int64_t best = record ? record->BestWith(currRankHeroID) : 0;
    myRanking = best == 0 ? -1 : SearchMyRank(list, best);
}

int RankingEventManager::SearchMyRank(const std::vector<ScoreData>& sortedScoreList, std::int64_t score) {
    const auto equals = std::ranges::equal_range(sortedScoreList, score, std::greater(), &ScoreData::score);
    const auto mine = std::ranges::find(equals, FirebaseLoginManager::userID, &ScoreData::userID);
    const auto index = static_cast<int>((mine != equals.end() ? mine : equals.begin()) - sortedScoreList.begin());
    if (!equals.empty()) return index;
    if (index > 0 && index < std::ssize(sortedScoreList))
        Log::Error(Format("SearchMyRank Fail, final index: {0}, score: {1}, final index score: {2}", index, score, equals.begin()->score));
    return -1;
}

}  // namespace game
