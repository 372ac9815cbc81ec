// The records of the leaderboards' tree, and where they lie.
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/run/levels/LevelManager.h"

namespace game {

std::string RankingEventManager::MyName() {
    return Save().pl_playerName.value_or("").empty() ? PlayerSaveData::GetDefaultName() : *Save().pl_playerName;
}

RankingEventManager::ScoreData RankingEventManager::ScoreData::Mine() {
    if (FirebaseLoginManager::userID.empty()) return {};
    return {.userID = FirebaseLoginManager::userID, .userName = MyName(), .avaterIndex = Save().pl_iconIndex};
}

RankingEventManager::RaidBossSingleRecord RankingEventManager::RaidBossSingleRecord::OfThisRun(std::int64_t damage) {
    RaidBossSingleRecord run;
    run.score = damage;
    run.heroID = Save().h_leader;
    run.heroLevel = Save().h_heroLevels.Get(run.heroID);
    run.playerLevel = Save().pl_playerLevel;
    for (const int id : Save().GetCurrEquippings()) {
        Log::Info("Equippings: " + ToText(id));
        const std::shared_ptr<Equipment> worn = id == 0 ? nullptr : Save().eq_equipments.Get(id);
        run.equipments.push_back(worn ? std::make_shared<Equipment>(*worn) : std::make_shared<Equipment>());
    }
    for (int slot = 0; slot < std::ssize(run.skins); ++slot) run.skins.at(slot) = Save().SkinAt(run.heroID, slot);
    for (const int id : Save().p_usingMinion)
        if (id != PlayerSaveData::EMPTY_MINION) run.minions.push_back({id, Save().p_minionLevels.Get(id)});
    if (LevelManager::instance)
        for (const auto& ability : LevelManager::instance->selectedAbilities) run.selectedSkills.emplace_back(ability->ListID, ability->ID);
    return run;
}

void RankingEventManager::ScoreData::Describe(Fields& f) { FIELDS(score, userID, userName, avaterIndex, dateTime_ms); }
void RankingEventManager::MinionRecordData::Describe(Fields& f) { FIELDS(ID, level); }
void RankingEventManager::LeaderboardRecord::Describe(Fields& f) { FIELDS(bestRecord, totalRewardScore, boughtScore, lastResults); }

bool RankingEventManager::LeaderboardRecord::FollowSave(int bought) {
    const int before = std::exchange(boughtScore, bought);
    if (before >= 0) totalRewardScore = CappedSum(totalRewardScore, bought - before);
    return before >= 0;
}

void RankingEventManager::RaidBossSingleRecord::Describe(Fields& f) {
    FIELDS(equipments, skins, selectedSkills, heroID, heroLevel, playerLevel, minions, score);
}

void RankingEventManager::RaidBossLeaderboardRecord::Describe(Fields& f) {
    LeaderboardRecord::Describe(f);
    FIELDS(BestRecords, PreviousRecords);
}

// --- Paths ---

static std::string ListPath(const std::string& eventKey, int heroID) {
    const std::string list =
        Format("{0}{1}/ScoreList/{2}", RankingEventManager::RANKING_EVENT_PATH, eventKey, RankingEventManager::PLAYER_TAG_INT);
    return heroID > 0 ? list + "/" + ToText(heroID) : list;
}

std::string RankingEventManager::GetFullRecordKey(const std::string& EventKey, const std::string& userID) {
    return Format("{0}{1}/Record/{2}/{3}", RANKING_EVENT_PATH, EventKey, PLAYER_TAG_INT, userID);
}

std::string RankingEventManager::GetRecordKey(const std::string& EventKey, const std::string& userID, int heroID, bool previousRecord) {
    return GetFullRecordKey(EventKey, userID) + (previousRecord ? "/PreviousRecords" : "/BestRecords") + "/" + ToText(heroID);
}

std::string RankingEventManager::GetScoreListKey(const std::string& EventKey) { return ListPath(EventKey, currRankHeroID); }

std::string RankingEventManager::GetScoreListKey(const std::string& EventKey, const std::string& userID, int heroID) {
    return ListPath(EventKey, heroID) + "/" + userID;
}

}  // namespace game
