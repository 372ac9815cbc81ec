// Writes the player's own record and entries.
#include "engine/text/Numbers.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/requests/Outbox.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/events/minigame/MiniGameScoreManager.h"
#include "game/events/pass/BattlePassRewardViewController.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

constexpr const char* RESULTS = "EventResults";  // of the outbox: its key is the event
constexpr std::size_t KEPT_RESULTS = 16;         // names in a record, or as many as came at once

static const Outbox::Kind resultsOfEvents(RESULTS, [](const std::string& eventKey, const Value& waiting, services::Reply<> reply) {
    std::vector<RankingEventManager::Result> results;
    FromValue(waiting, results);
    RankingEventManager::UploadScoreData(eventKey, results, std::move(reply));
});

// --- Results ---

void RankingEventManager::UploadRecord(std::int64_t rawScore, const RankingEvent& event, std::function<void(bool)> highScoreCB,
                                       int levelDifficulty) {
    if (!event.IsEventStopParticipating())
        return UploadRecord(rawScore, event.GetRankingEventType(), event.EventKey, std::move(highScoreCB), levelDifficulty);
    Tell("RankingEventEndedMessage");
    highScoreCB(false);
}

void RankingEventManager::UploadRecord(std::int64_t rawScore, EventType eventType, const std::string& EventKey,
                                       std::function<void(bool)> highScoreCB, int levelDifficulty) {
    Result result;
    result.name = DateTime::UtcNow().Milliseconds();
    result.eventType = eventType;
    result.points = RankingEvent::ScoreCalculate(static_cast<float>(rawScore), eventType, levelDifficulty);
    if (eventType == EventType::RaidBoss) {
        result.run = RaidBossSingleRecord::OfThisRun(rawScore);
        currRankHeroID = result.run.heroID;
    }
    result.run.score = rawScore;
    if (IsFightTime(EventKey)) {  // one that gets lost costs nobody anything
        awaited[result.name] = std::move(highScoreCB);
        return UploadScoreData(EventKey, {result}, {});
    }
    KeepUntilSent(EventKey, std::move(result), std::move(highScoreCB), "Ranking_UploadWaits");
}

std::vector<RankingEventManager::Result> RankingEventManager::Unsent(const std::string& EventKey) {
    std::vector<Result> unsent;
    if (const Value waiting = Outbox::Waiting(RESULTS, EventKey); !waiting.IsNull()) FromValue(waiting, unsent);
    return unsent;
}

// Levels are the player's once the server has them.
int RankingEventManager::BoughtAndSent(const std::string& EventKey) {
    int bought = Save().rbb_boughtScores.Get(EventKey);
    for (const Result& waiting : Unsent(EventKey))
        if (waiting.isInSave) bought -= waiting.points;
    return bought;
}

void RankingEventManager::KeepUntilSent(const std::string& EventKey, Result result, std::function<void(bool)> sent, const char* whenLate) {
    const std::int64_t name = result.name;
    awaited[name] = std::move(sent);
    std::vector<Result> unsent = Unsent(EventKey);
    unsent.push_back(std::move(result));
    Outbox::Put(RESULTS, EventKey, ToValue(unsent));
    GameManager::instance->CallLater(PATIENCE, [name, whenLate] {
        if (awaited.contains(name)) Tell(whenLate);
    });
}

void RankingEventManager::Tell(const char* term) {
    if (ReferenceAssets::instance) ReferenceAssets::instance->DisplayFailureMessage(term, /*isSuccess=*/false);
}

void RankingEventManager::Result::Describe(Fields& f) { FIELDS(name, eventType, points, gems, isInSave, run); }

static void AddBought(const std::string& eventKey, int points) {
    Save().rbb_boughtScores[eventKey] += points;
    SaveEntryChanged(Save().rbb_boughtScores, eventKey);
}

// --- The write ---

// Results that go into the player's record.
struct RankingEventManager::Upload {
    const std::string EventKey;
    const std::vector<Result> results;
    const std::shared_ptr<LeaderboardRecord> record;
    std::set<std::int64_t> news = {};         // names of those that are a new best, or were bought
    OrderedMap<int, ScoreData> entries = {};  // of the lists, by hero

    void CountResults();
    void Count(const Result& result, bool followsSave);
    bool IsBest(const Result& result) const;  // of its hero, in a raid
    Value::Members Values(const std::string& user) const;
    void End(bool isTaken) const;
    void GiveBack() const;
};

// The record and the list go in one write: a list that lacks a best would never get it.
void RankingEventManager::UploadScoreData(const std::string& EventKey, const std::vector<Result>& results, services::Reply<> reply) {
    const std::string user = FirebaseLoginManager::userID;
    if (user.empty()) return reply(Answer::Failed(services::UNAUTHENTICATED, "nobody is signed in"));
    ReadNode(EventKey, user, [=, asked = logOuts](const Answer& read, const Snapshot& node) {
        if (!read) return reply(read);
        Upload upload{EventKey, results, ReadOrBegin(node, results.front().eventType)};
        upload.CountResults();
        services::Get().database->Update(RANKING_EVENT_PATH + EventKey, upload.Values(user), [=](const Answer& written) {
            const bool isRefused = written.code == services::PERMISSION_DENIED || written.code == services::INVALID_ARGUMENT;
            if (asked != logOuts || (!written && !isRefused)) return reply(written);
            upload.End(static_cast<bool>(written));
            reply({});
        });
    });
}

void RankingEventManager::Upload::CountResults() {
    const bool followsSave = record->FollowSave(Save().rbb_boughtScores.Get(EventKey));
    for (const Result& result : results) Count(result, followsSave);
    // An older copy of the save may bring them once more, from another device.
    std::vector<std::int64_t>& names = record->lastResults;
    for (const Result& result : results) {
        std::erase(names, result.name);
        names.push_back(result.name);
    }
    while (names.size() > std::max(KEPT_RESULTS, results.size())) names.erase(names.begin());
}

void RankingEventManager::Upload::Count(const Result& result, bool followsSave) {
    const bool hasArrived = std::ranges::count(record->lastResults, result.name) > 0;  // only the answer was lost
    const int hero = result.run.heroID;
    const bool isNews = result.gems > 0 || (hasArrived ? record->BestWith(hero) == result.run.score : IsBest(result));
    if (isNews) news.insert(result.name);
    if (hasArrived || (result.isInSave && followsSave)) return;
    record->totalRewardScore = CappedSum(record->totalRewardScore, result.points);
    if (result.gems > 0) return;
    record->Keep(result.run, isNews);
    if (!isNews) return;
    record->bestRecord = result.run.score;
    ScoreData& entry = entries[hero] = ScoreData::Mine();
    entry.score = result.run.score;
    entry.dateTime_ms = DateTime::UtcNow().Milliseconds();
}

bool RankingEventManager::Upload::IsBest(const Result& result) const {
    const std::int64_t best = record->BestWith(result.run.heroID), score = result.run.score;
    return IsFightTime(EventKey) ? best == 0 || score < best : score > best;
}

Value::Members RankingEventManager::Upload::Values(const std::string& user) const {
    const auto below = [event = RANKING_EVENT_PATH + EventKey](const std::string& path) { return path.substr(event.size()); };
    Value::Members values{{below(GetFullRecordKey(EventKey, user)), ToValue(*record)}};
    for (const auto& [hero, entry] : entries) values.emplace_back(below(GetScoreListKey(EventKey, user, hero)), ToValue(entry));
    return values;
}

// Taken or refused, either is final.
void RankingEventManager::Upload::End(bool isTaken) const {
    if (isTaken) {
        myRecords[EventKey] = record;
        ForgetList();
        if (RaidBossViewController::instance) RaidBossViewController::instance->RefreshData();
        const Ref<MiniGameScoreManager> miniGame = MiniGameScoreManager::instance;
        if (miniGame && miniGame->cachedEvent->EventKey == EventKey) miniGame->UpdateProgressBar(record);
        if (battlePassView && battlePassView->cachedEvent->EventKey == EventKey) battlePassView->ShowNewScore();
    } else {
        GiveBack();
    }
    for (const Result& result : results)
        if (const auto callback = awaited.extract(result.name)) callback.mapped()(isTaken && news.contains(result.name));
}

void RankingEventManager::Upload::GiveBack() const {
    for (const Result& result : results) {
        if (result.gems > 0) PlayerSaveDataManager::instance->UpdateGem(result.gems);
        if (result.isInSave) AddBought(EventKey, -result.points);
    }
    if (!IsFightTime(EventKey)) Tell("Ranking_UploadFailure");
}

void RankingEventManager::RaidBossLeaderboardRecord::Keep(const RaidBossSingleRecord& run, bool isBest) {
    if (isBest) BestRecords[run.heroID] = run;
    Runs& last = PreviousRecords[run.heroID];
    last.push_back(run);
    while (std::ssize(last) > PREVIOUSRECORD_MAX_COUNT) last.erase(last.begin());
}

// --- Name and avatar ---

void RankingEventManager::UploadEditedName(const std::string& EventKey, int heroID) {
    RewriteEntry(EventKey, heroID, "userName", MyName());
}

void RankingEventManager::UpdateAvatorIndex(const std::string& EventKey, int avaterIndex, int heroID) {
    RewriteEntry(EventKey, heroID, "avaterIndex", avaterIndex);
}

// Who has no entry gets none.
void RankingEventManager::RewriteEntry(const std::string& EventKey, int heroID, const char* field, Value value) {
    const std::string path = GetScoreListKey(EventKey, FirebaseLoginManager::userID, heroID);
    GetScoreData(EventKey, heroID, [=](const Answer&, const std::shared_ptr<ScoreData>& entry) {
        if (!entry) return;
        services::Get().database->Write(path + "/" + field, value, [EventKey, field](const Answer& written) {
            if (!written) return Log::Error(written.message);
            ForgetList();
            Log::Info(std::string(field) + " is rewritten in " + EventKey);
        });
    });
}

// --- Bought levels ---

void RankingEventManager::UnlockBattlePassLevel(const std::shared_ptr<RankingEvent>& _event, int count, int gems,
                                                std::function<void(const std::string&)> cb) {
    const auto buy = [=](const Answer& answer, const Record& known) {
        const std::string& key = _event->EventKey;
        if (!answer) return cb("the record could not be read");
        if (std::ranges::any_of(Unsent(key), [](const Result& waiting) { return waiting.gems > 0; })) return Tell("Pass_LevelsWait");
        const int total = known ? known->totalRewardScore : 0;
        Result levels{
            .name = DateTime::UtcNow().Milliseconds(), .eventType = _event->GetRankingEventType(), .gems = gems, .isInSave = true};
        levels.points = _event->UnlockPassLevelUpdatedScore(total, count) - total;
        PlayerSaveDataManager::instance->UpdateGem(gems, /*add=*/false);
        AddBought(key, levels.points);
        KeepUntilSent(
            key, std::move(levels), [cb](bool areBought) { cb(areBought ? "" : "the server has refused them"); }, "Pass_LevelsWait");
    };
    GetMyRecord(_event->EventKey, _event->GetRankingEventType(), buy, /*forceRefresh=*/false);
}

}  // namespace game
