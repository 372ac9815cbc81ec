// Writes the player's own record and entries.
#include "engine/text/Numbers.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/events/minigame/MiniGameScoreManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

void RankingEventManager::EditMyRecord(const std::string& EventKey, EventType eventType,
                                       std::function<void(std::shared_ptr<LeaderboardRecord>)> edit) {
    const auto copy = [EventKey, eventType, edit = std::move(edit)](const Record& record) {
        // To begin anew after a failed read would wipe what the player has earned and bought.
        if (!record && !myRecords.contains(EventKey)) return edit(nullptr);
        if (eventType == EventType::MiniGame) return edit(std::make_shared<LeaderboardRecord>(record ? *record : LeaderboardRecord()));
        const auto raid = std::dynamic_pointer_cast<const RaidBossLeaderboardRecord>(record);
        edit(std::make_shared<RaidBossLeaderboardRecord>(raid ? *raid : RaidBossLeaderboardRecord()));
    };
    GetMyRecord(EventKey, eventType, copy, /*forceRefresh=*/false);
}

// --- Results ---

void RankingEventManager::UploadRecord(std::int64_t rawScore, EventType eventType, std::function<void(bool)> highScoreCB,
                                       int levelDifficulty) {
    // A raid run that was taken up after a restart has no current event.
    if (!currLoadedEvent)
        return UploadRecord(rawScore, eventType, MapLevelSetting::instance->selectedDungeonLevelKey, std::move(highScoreCB),
                            levelDifficulty);
    if (!currLoadedEvent->IsEventStopParticipating())
        return UploadRecord(rawScore, eventType, currLoadedEvent->EventKey, std::move(highScoreCB), levelDifficulty);
    ReferenceAssets::instance->DisplayFailureMessage("RankingEventEndedMessage", /*isSuccess=*/false);
    highScoreCB(false);
}

void RankingEventManager::UploadRecord(std::int64_t rawScore, EventType eventType, const std::string& EventKey,
                                       std::function<void(bool)> highScoreCB, int levelDifficulty) {
    RaidBossSingleRecord run;  // taken now: the run may be gone when the record has come
    if (eventType == EventType::RaidBoss) {
        run = RaidBossSingleRecord::OfThisRun(rawScore);
        currRankHeroID = run.heroID;
    }
    run.score = rawScore;
    run.heroID = currRankHeroID;
    EditMyRecord(EventKey, eventType, [=](const std::shared_ptr<LeaderboardRecord>& record) {
        if (!record) {
            if (!IsFightTime(EventKey) && ReferenceAssets::instance)
                ReferenceAssets::instance->DisplayFailureMessage("Ranking_UploadFailure", /*isSuccess=*/false);
            return highScoreCB(false);
        }
        const int points = RankingEvent::ScoreCalculate(static_cast<float>(rawScore), eventType, levelDifficulty);
        record->totalRewardScore = CappedSum(record->totalRewardScore, points);
        const bool isBest = AddResult(*record, run, EventKey);
        services::Get().database->Write(GetFullRecordKey(EventKey, FirebaseLoginManager::userID), ToValue(*record));
        myRecords[EventKey] = record;
        if (MiniGameScoreManager::instance) MiniGameScoreManager::instance->UpdateProgressBar(record);
        if (isBest) UploadBest(EventKey, run, highScoreCB);
        else highScoreCB(false);
    });
}

// Answers whether it is a new best: of its hero, in a raid.
bool RankingEventManager::AddResult(LeaderboardRecord& record, const RaidBossSingleRecord& run, const std::string& EventKey) {
    auto* raid = dynamic_cast<RaidBossLeaderboardRecord*>(&record);
    const std::int64_t best = raid ? raid->BestRecords.Get(run.heroID).score : record.bestRecord;
    const bool isBest = IsFightTime(EventKey) ? best == 0 || run.score < best : run.score > best;
    if (isBest) record.bestRecord = run.score;
    if (!raid) return isBest;
    if (isBest) raid->BestRecords[run.heroID] = run;
    Runs& last = raid->PreviousRecords[run.heroID];
    last.push_back(run);
    while (std::ssize(last) > PREVIOUSRECORD_MAX_COUNT) last.erase(last.begin());
    cachedPreviousRecords = last;
    return isBest;
}

void RankingEventManager::UploadBest(const std::string& EventKey, const RaidBossSingleRecord& run, std::function<void(bool)> highScoreCB) {
    ReadScoreData(EventKey, run.heroID, [=, asked = logOuts](const std::shared_ptr<ScoreData>& entry) {
        if (asked != logOuts) return highScoreCB(false);
        myScoreData = entry ? entry : std::make_shared<ScoreData>(ScoreData::Mine());
        myScoreData->score = run.score;
        myScoreData->dateTime_ms = DateTime::UtcNow().Milliseconds();
        myScoreData->avaterIndex = Save().pl_iconIndex;
        UploadScoreData(EventKey, run.heroID);
        cachedShortScoreList.clear();
        highScoreCB(true);
    });
}

void RankingEventManager::UploadScoreData(const std::string& EventKey, int heroID) {
    services::Get().database->Write(GetScoreListKey(EventKey, FirebaseLoginManager::userID, heroID), ToValue(*myScoreData));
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
    services::Get().database->Read(path, [=](const Answer& read, const Snapshot& entry) {
        if (!read) return Log::Error(read.message);
        if (!entry.Exists()) return;
        services::Get().database->Write(path + "/" + field, value, [EventKey, field](const Answer& written) {
            if (!written) return Log::Error(written.message);
            cachedShortScoreList.clear();
            Log::Info(std::string(field) + " is rewritten in " + EventKey);
        });
    });
}

// --- Bought levels ---

void RankingEventManager::UnlockBattlePassLevel(const std::shared_ptr<RankingEvent>& _event, int count,
                                                std::function<void(const std::string&)> cb) {
    EditMyRecord(_event->EventKey, _event->GetRankingEventType(), [=, asked = logOuts](const std::shared_ptr<LeaderboardRecord>& record) {
        if (!record) return cb("the record could not be read");
        record->totalRewardScore = _event->UnlockPassLevelUpdatedScore(record->totalRewardScore, count);
        const std::string path = GetFullRecordKey(_event->EventKey, FirebaseLoginManager::userID) + "/totalRewardScore";
        services::Get().database->Write(path, record->totalRewardScore, [=](const Answer& answer) {
            if (!answer) return cb(answer.message.empty() ? "the record could not be written" : answer.message);
            if (asked != logOuts) return cb("the player has logged out");
            myRecords[_event->EventKey] = record;  // not before: the next result would upload levels that nobody paid for
            cb({});
        });
    });
}

}  // namespace game
