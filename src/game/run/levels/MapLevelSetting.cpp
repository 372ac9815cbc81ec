#include "game/run/levels/MapLevelSetting.h"

#include "engine/content/Content.h"
#include "game/SingleInstance.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/Tables.h"
#include "game/events/raid/RaidBossInGameViewController.h"
#include "game/events/records/RankingEvent.h"
#include "game/progression/missions/MissionManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RestartGameData.h"
#include "game/run/flow/RunState.h"
#include "game/run/rooms/TutorialManager.h"
#include "game/shell/start/StartLoadingViewController.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/special/SpecialLevelViewController.h"

namespace game {

REGISTER(MapLevelSetting);

namespace {

template <class T> const T* At(const std::vector<T>& list, int index) {
    return index >= 0 && index < static_cast<int>(list.size()) ? &list[static_cast<std::size_t>(index)] : nullptr;
}

std::shared_ptr<LevelInfoData> Difficulty(const std::shared_ptr<SpecialLevelInfoData>& dungeon, int difficulty) {
    const auto* data = dungeon ? At(dungeon->datas, difficulty) : nullptr;
    return data ? *data : nullptr;
}

int End(const LevelInfoData& act) { return act.levelBase + act.levelCount; }

}  // namespace

void MapLevelSetting::OnCreate() {
    if (!BecomeOnlyInstance(*this)) return;
    if (levelInfos.empty()) Content::ReadTable("world", *this);
    std::erase(levelInfos, nullptr);
    const auto act = [this](int number) {
        return levelInfos.empty() ? LevelInfoData()
                                  : *levelInfos[std::min<std::size_t>(static_cast<std::size_t>(number), levelInfos.size() - 1)];
    };
    NIGHTMARE_UNLOCK_LEVEL = act(4).levelBase;
    HELL_UNLOCK_LEVEL = act(10).levelBase;
    WORLDEND_UNLOCK_LEVEL = End(act(12));
}

void MapLevelSetting::Init() {
    isRestartDataChecked = false;
    shownActs.fill(-1);
    if (NewPlayerPrefs::HasKey("isDisplayingNightmare")) {
        displayingModeIndex = NewPlayerPrefs::GetBool("isDisplayingNightmare") ? 1 : 0;
        NewPlayerPrefs::DeleteKey("isDisplayingNightmare");
        NewPlayerPrefs::SetInt("displayingModeIndex", displayingModeIndex);
        NewPlayerPrefs::Flush();
    } else {
        displayingModeIndex = NewPlayerPrefs::GetInt("displayingModeIndex", 0);
    }
    selectedDungeonLevelKey = NewPlayerPrefs::GetString("selectedDescendedLevelKey").value_or("");
    selectedBuiltLevelIndex = NewPlayerPrefs::GetInt("selectedBuiltLevelIndex");
    gameMaxLevel = levelInfos.empty() ? 0 : End(*levelInfos.back());
    DescendedLevelInited = false;
    descendedLevels.clear();
    ReadDescendedLevels();
}

// The operators may have taken some away. Without a clock none are known.
static void EndWithdrawn(const MapLevelSetting::DescendedLevels& known, const MapLevelSetting::DescendedLevels& read) {
    for (const auto& [key, level] : known)
        if (!read.empty() && !read.contains(key)) level->EndDate = std::min(level->EndDate, FirebaseUtility::GetDateTime());
}

void MapLevelSetting::ReadDescendedLevels() {
    // A stored run may be in a dungeon that only the server knows of.
    const bool needsAll =
        !DescendedLevelInited && NewPlayerPrefs::HasKey(RestartGameData::KEY) && RunState::Mode() == GameMode::DescendedLevel;
    const auto read = [this, needsAll](const services::Answer& answer, const DescendedLevels& levels) {
        if (answer) EndWithdrawn(descendedLevels, levels);
        if (answer || !needsAll) DescendedLevelHandle(levels);
    };
    UntilKnown<DescendedLevels>(&FirebaseUtility::CheckDescendedLevel, {this, read});
}

void MapLevelSetting::LoadMissingDungeons() {
    if (std::exchange(isDungeonMissing, false)) ReadDescendedLevels();
}

// --- Descended dungeons ---

void MapLevelSetting::DescendedLevelHandle(const DescendedLevels& levels) {
    StopRoutine(dungeonWatch);
    std::vector<std::shared_ptr<DescendedLevel>> added;
    for (const auto& [key, level] : levels) {
        const std::shared_ptr<DescendedLevel> known = descendedLevels.Get(key);
        if (!known || known->StartDate != level->StartDate || known->EndDate != level->EndDate) added.push_back(level);
    }
    pendingDescended += static_cast<int>(added.size());
    if (pendingDescended == 0) return DescendedLevelInitFinishHandle();
    for (const std::shared_ptr<DescendedLevel>& level : added) LoadDescendedLevel(level);
}

// It joins the others once it is whole. Those that have ended stay: a run in one may still go on.
void MapLevelSetting::LoadDescendedLevel(const std::shared_ptr<DescendedLevel>& level) {
    const std::string& key = level->LevelInfoKey;
    if (!Tables::Find<SpecialLevelInfoData>(key)) {  // the live settings may name a dungeon of a later version
        Log::Warning("Descended Level: " + key + " not found");
        if (--pendingDescended == 0) DescendedLevelInitFinishHandle();
        return;
    }
    Content::Load<SpecialLevelInfoData>(key, this, [this, key, level](const ContentHandle& loaded) {
        isDungeonMissing |= loaded.Failed();
        if (const auto data = loaded.Failed() ? nullptr : loaded.Get<SpecialLevelInfoData>()) {
            level->SpecialLevelInfo = data;
            descendedLevels[key] = level;
            for (const int difficulty : data->DefaultLockedDifficulties) {
                std::vector<int>& locked = LockedDungeonRecord[key];
                if (!std::ranges::count(locked, difficulty) && !std::ranges::count(locked, -difficulty)) locked.push_back(difficulty);
            }
        }
        if (--pendingDescended == 0) DescendedLevelInitFinishHandle();
    });
}

void MapLevelSetting::DescendedLevelInitFinishHandle() {
    DescendedLevelInited = true;
    StopRoutine(dungeonWatch);
    dungeonWatch = StartRoutine(FollowDescendedLevels());
    if (!isRestartDataChecked) CheckRestartData();
    if (MissionManager::instance) MissionManager::instance->DescendedMissionUpdate();
}

void MapLevelSetting::CheckDescendedLevelsTime() {
    if (!FirebaseUtility::IsClockSet()) return;  // offline they stay as they were
    const DateTime now = FirebaseUtility::GetDateTime();
    for (const auto& [key, level] : descendedLevels) level->isAvailable = level->StartDate <= now && now < level->EndDate;
}

// Until nothing more will begin or end.
Routine MapLevelSetting::FollowDescendedLevels() {
    while (true) {
        CheckDescendedLevelsTime();
        ShowDescendedLevels();
        const std::optional<DateTime> change = NextDescendedChange();
        if (!change) co_return;
        // The clock jumps when the device has slept.
        while (!FirebaseUtility::HasCome(*change)) co_await RealSeconds(1);
    }
}

std::optional<DateTime> MapLevelSetting::NextDescendedChange() const {
    const DateTime now = FirebaseUtility::GetDateTime();
    std::optional<DateTime> next;
    for (const auto& [key, level] : descendedLevels)
        for (const DateTime& date : {level->StartDate, level->EndDate})
            if (date > now && (!next || date < *next)) next = date;
    return next;
}

void MapLevelSetting::ShowDescendedLevels() {
    specialDungeonButtonIndex = 0;
    for (const auto& [key, level] : descendedLevels)
        if (level->isAvailable) specialDungeonButtonIndex = std::max(specialDungeonButtonIndex, key.find("Descended") == key.npos ? 2 : 1);
    if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->UpdateSpecialDungeonButtonIcon();
    if (SpecialLevelViewController::instance) SpecialLevelViewController::instance->ShowDescendedLevels();
}

void MapLevelSetting::UnlockDungeon(const std::shared_ptr<LimitEventBase>& event) {
    std::vector<int>& record = LockedDungeonRecord[event->UnlockDungeonKey];
    for (const int difficulty : event->UnlockDungeonDifficulties) {
        const auto locked = std::ranges::find(record, -difficulty);
        if (locked != record.end()) *locked = difficulty;
        else record.push_back(difficulty);
    }
}

void MapLevelSetting::LockDungeon(const std::string& key) {
    const std::shared_ptr<DescendedLevel> dungeon = descendedLevels.Get(key);
    LockedDungeonRecord[key] = dungeon ? dungeon->SpecialLevelInfo->DefaultLockedDifficulties : std::vector<int>();
}

void MapLevelSetting::InitRaidBossLevel(const std::shared_ptr<RaidBossEvent>& event) {
    if (raidBossLevels.contains(event->EventKey)) return;
    ++waitingRaidBossDataCount;
    Content::Load<SpecialLevelInfoData>(event->LevelInfoKey, this, [this, key = event->EventKey](const ContentHandle& loaded) {
        if (!loaded.Failed() && !raidBossLevels.contains(key)) raidBossLevels[key] = loaded.Get<SpecialLevelInfoData>();
        if (--waitingRaidBossDataCount == 0) RestartWaitForRaidBossDataFinishHandle();
    });
}

// --- A run that was interrupted ---

static void ContinueStartUp() {
    if (StartLoadingViewController::instance) StartLoadingViewController::instance->RestartDataFinishHandle();
}

static bool IsRaidStored() { return RunState::IsRaid() && NewPlayerPrefs::HasKey(RestartGameData::KEY); }

static RestartGameData ReadStoredRun() {
    try {
        return RestartGameData::Load().value();
    } catch (const std::exception& error) {
        Log::Error(std::string("!!! MapLevelSetting.Init - JsonConvert error: ") + error.what());
        throw;
    }
}

void MapLevelSetting::CheckRestartData() {
    if (Save().level >= 1 && Save().normal_level == 0) RestartGameData::Forget();
    bool showsStoredAct = false;
    try {
        showsStoredAct = NewPlayerPrefs::HasKey(RestartGameData::KEY) && UseRestartData();
    } catch (const std::exception& error) {
        FirebaseUtility::ErrorMessageHandle(std::string("MapLevelSetting.Init error: ") + error.what());
        RestartGameData::Forget();
    }
    if (!showsStoredAct) landmarkIndex = GetLevelFromInt(DisplayedProgress()).x;
    isRestartDataChecked = true;
    if (!IsRaidStored()) ContinueStartUp();
    else if (areRaidLevelsKnown) RestartWaitForRaidBossDataFinishHandle();
}

// The day of the stored run's dungeon may be over: the run goes on all the same.
static void KeepEndedDungeon(MapLevelSetting::DescendedLevels& levels, const std::string& key) {
    const std::shared_ptr<SpecialLevelInfoData> data = Tables::Find<SpecialLevelInfoData>(key);
    if (!data || levels.contains(key)) return;
    const auto level = std::make_shared<DescendedLevel>();
    level->LevelInfoKey = key;
    level->SpecialLevelInfo = data;
    levels[key] = level;
}

// Throws when the stored run fits no level. True: the world map shows the act of that run.
bool MapLevelSetting::UseRestartData() {
    const RestartGameData stored = ReadStoredRun();
    const GameMode mode = RunState::Mode();
    if (IsMainMode(mode)) {
        if (!At(levelInfos, stored.level)) throw std::runtime_error("Level out of range");
        landmarkIndex = stored.level;
        return true;
    }
    if (mode == GameMode::DescendedLevel) KeepEndedDungeon(descendedLevels, selectedDungeonLevelKey);
    if (mode == GameMode::DescendedLevel && !LevelData(mode, stored.level)) throw std::runtime_error("Descended level fail to load");
    if (mode == GameMode::RaidBoss) {
        selectedDungeonLevelKey = stored.RaidBossEventKey.value_or("");
        selectedLevelIndex = stored.level;
    }
    return false;
}

// A stored raid needs both its record and its event's levels, which come in any order. It goes with its event, but counts when only
// the levels could not be loaded.
void MapLevelSetting::RestartWaitForRaidBossDataFinishHandle() {
    areRaidLevelsKnown = true;
    if (!isRestartDataChecked) return;
    if (IsRaidStored() && !QuestManager::instance && !raidBossLevels.contains(selectedDungeonLevelKey)) {
        const bool isEventLive =
            std::ranges::count(IAPManager::instance->eventBases, selectedDungeonLevelKey, &LimitEventBase::EventKey) > 0;
        if (isEventLive) RaidBossInGameViewController::HandInStoredRun();
        else RestartGameData::Forget();
    }
    ContinueStartUp();
}

// --- Answers ---

int MapLevelSetting::DisplayedProgress() const {
    const PlayerSaveData& save = *PlayerSaveDataManager::data;
    const std::array progress{save.normal_level, save.nightmare_level, save.hell_level, save.worldend_level};
    return progress[static_cast<std::size_t>(std::clamp(displayingModeIndex, 0, 3))];
}

glm::ivec2 MapLevelSetting::GetLevelFromInt(int level) {
    cachedIsBossLevel = false;
    if (TutorialManager::instance || levelInfos.empty()) return {0, 0};
    const auto without =
        std::ranges::find_if(levelInfos, [this](const auto& act) { return static_cast<int>(act->MainActMaxLevel) < displayingModeIndex; });
    const int cap = std::max(static_cast<int>(without - levelInfos.begin()) - 1, 0);
    for (int act = 0; act <= cap; ++act) {
        const LevelInfoData& data = *levelInfos[static_cast<std::size_t>(act)];
        if (level >= End(data)) continue;
        cachedIsBossLevel = level == data.levelBase && level > 0;
        return {act, level - data.levelBase};
    }
    return {cap, levelInfos[static_cast<std::size_t>(cap)]->levelCount};
}

bool MapLevelSetting::IsLevelMaxLevel(int level) {
    GetLevelFromInt(level);
    return cachedIsBossLevel;
}

int MapLevelSetting::GetDisplayMaxLevelLandmark() {
    const int act = GetLevelFromInt(DisplayedProgress()).x;
    return TitleViewMenuManager::instance ? std::min(act, TitleViewMenuManager::instance->currMaxLevel) : act;
}

std::shared_ptr<SpecialLevelInfoData> MapLevelSetting::Dungeon(GameMode mode) const {
    switch (mode) {
        case GameMode::DailyLevel: {
            const auto* dungeon = At(dailyQuestInfos, PlayerSaveDataManager::instance->startGameWeekday);
            return dungeon ? *dungeon : nullptr;
        }
        case GameMode::BuiltLevel: {
            const LevelInfos* dungeon = At(moreQuestInfos, selectedBuiltLevelIndex);
            return dungeon ? dungeon->infoData : nullptr;
        }
        case GameMode::DescendedLevel: {
            const auto dungeon = descendedLevels.Get(selectedDungeonLevelKey);
            return dungeon ? dungeon->SpecialLevelInfo : nullptr;
        }
        case GameMode::RaidBoss: return raidBossLevels.Get(selectedDungeonLevelKey);
        default: return nullptr;
    }
}

std::string MapLevelSetting::ClearedKey(const std::string& dungeon) const {
    const std::shared_ptr<DescendedLevel> open = descendedLevels.Get(dungeon);
    return open && !open->ClearedKey.empty() ? open->ClearedKey : dungeon;
}

std::shared_ptr<LevelInfoData> MapLevelSetting::LevelData(GameMode mode, int level) const {
    if (!IsMainMode(mode) && mode != GameMode::TrialMode) return Difficulty(Dungeon(mode), level);
    const auto* act = At(levelInfos, level);
    return act ? *act : nullptr;
}

int MapLevelSetting::CurrLevelMaxCount(bool titleViewPreview, int specificMode) const {
    const GameMode mode = specificMode < 0 ? RunState::Mode() : static_cast<GameMode>(specificMode);
    if (mode == GameMode::RaidBoss) return 1;
    std::shared_ptr<LevelInfoData> data;
    if (mode == GameMode::DailyLevel && titleViewPreview) {
        const auto* dungeon = At(dailyQuestInfos, FirebaseUtility::GetDateTime().DayOfWeek());
        data = dungeon ? Difficulty(*dungeon, selectedLevelIndex) : nullptr;
    } else {
        const bool isAct = IsMainMode(mode) || mode == GameMode::TrialMode;
        data = LevelData(mode, isAct && titleViewPreview ? landmarkIndex : selectedLevelIndex);
    }
    return data ? data->levelCount : 0;
}

const LevelReward& MapLevelSetting::GetLevelReward(int level) const {
    static const LevelReward none;
    if (rewardsData.empty()) return none;
    return rewardsData[std::min<std::size_t>(static_cast<std::size_t>(std::max(displayingModeIndex, 0)), rewardsData.size() - 1)].GetReward(
        level);
}

GameMode MapLevelSetting::GetDisplayingGameMode() const {
    return displayingModeIndex >= 0 && displayingModeIndex < static_cast<int>(MAIN_MODES.size())
               ? MAIN_MODES[static_cast<std::size_t>(displayingModeIndex)]
               : GameMode::NormalLevel;
}

void MapLevelSetting::LevelInfos::Describe(Fields& f) { FIELDS(infoData, avaliableDays); }

void MapLevelSetting::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(levelInfos, dailyQuestInfos, moreQuestInfos, rewardsData);
}

}  // namespace game
