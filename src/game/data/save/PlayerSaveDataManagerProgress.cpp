// What a run and its end give: experience, levels, heroes, loot, event tokens.
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/HeroScriptData.h"
#include "game/events/records/LimitEvent.h"
#include "game/progression/missions/MissionManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/run/maps/MapManager.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/map/MainDifficulty.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

// --- Experience ---

int PlayerSaveDataManager::PlayerRequiredExp(int level) {
    const float square = static_cast<float>(level) * static_cast<float>(level);
    if (level <= 4) return static_cast<int>(square + 10);
    const int required = static_cast<int>(3 * square - 60);
    return level <= 90 ? required : required * (level / 15 - 1);
}

int PlayerSaveDataManager::PlayerRequiredExp() { return PlayerRequiredExp(data->pl_playerLevel); }

void PlayerSaveDataManager::GainPlayerExp(int amount) {
    bool levelUp = false;
    GainPlayerExp(amount, levelUp);
}

void PlayerSaveDataManager::GainPlayerExp(int amount, bool& levelUp) {
    levelUp = false;
    data->pl_playerExp = CappedSum(data->pl_playerExp, amount);
    while (data->pl_playerExp >= playerRequiredExp) {
        if (data->pl_playerLevel >= PLAYER_MAX_LEVEL) {
            data->pl_playerExp = playerRequiredExp - 1;
            break;
        }
        levelUp = true;
        LevelUp();
    }
    SaveChanged(data->pl_playerExp, data->pl_playerLevel);
}

void PlayerSaveDataManager::LevelUp() {
    data->pl_playerExp -= playerRequiredExp;
    TitleViewMenuManager::GrowStamina();
    const int cap = MaxStamina();
    ++data->pl_playerLevel;
    TitleViewMenuManager::StaminaAddCount += MaxStamina() - cap;
    playerRequiredExp = PlayerRequiredExp(data->pl_playerLevel);
    for (const auto& [product, level] : IAPManager::LEVEL_BUNDLE_REQUIREMENT) {
        if (level != data->pl_playerLevel) continue;
        showLevelBundlePopUp = static_cast<int>(product);
        break;
    }
    if (TitleViewMenuManager::instance) {
        TitleViewMenuManager::instance->StaminaRefill(/*levelupRefill=*/true);
        if (ShopViewController::instance) ShopViewController::instance->UpdateShopCellPriceText();  // packs grow with the level
        return;
    }
    data->s_stamina = CappedSum(data->s_stamina, MaxStamina());
    SaveChanged(data->s_stamina);
    StaminaIsFull();
}

int PlayerSaveDataManager::UpdateNewLevel(int level) const {
    constexpr std::array OLD_ACT_STARTS{0, 8, 16, 26, 36, 46, 56, 66, 76, 86, 96, 104, 112};
    std::size_t act = 0;
    while (act + 1 < OLD_ACT_STARTS.size() && OLD_ACT_STARTS[act + 1] <= level) ++act;
    Log::Info(Format("Level: {0}, act: {1}", level, act));
    if (MapLevelSetting::instance->levelInfos.empty()) {
        Log::Error("MapLevelSetting is not ready!");
        return 0;
    }
    const auto& acts = MapLevelSetting::instance->levelInfos;
    return act < acts.size() ? acts[act]->levelBase : acts.back()->levelBase + acts.back()->levelCount;
}

// --- Heroes ---

int PlayerSaveDataManager::GetCurrHeroID() const {
    const int trialHero = MapLevelSetting::instance->selectedLevelIndex;
    return currGameMode == GameMode::TrialMode && trialHero > 0 ? trialHero : data->h_leader;
}

bool PlayerSaveDataManager::UnlockHero(int heroID) {
    if (data->h_heroLevels.contains(heroID)) {
        const auto hero = PartyManager::instance->heroDatabase->datas[heroID];
        if (hero && hero->unlockRequirement == UnlockRequirement::Gems) UpdateGem(static_cast<std::int64_t>(hero->unlockRequireAmount));
        return false;
    }
    PartyManager::instance->UnlockHero(heroID);
    MissionManager::UpdateMissionStatus(Mission::MissionType::GetHero, 0);
    SaveChanged(data->h_heroLevels, data->eq_hero_equippings);
    return true;
}

// --- Levels ---

int PlayerSaveDataManager::RunLevelNumber() const {
    return LevelManager::instance->currLevelData->levelBase + LevelManager::instance->subLevel;
}

static void TrackFirstClear(GameMode mode, int level) {
    FacebookLogEvent::Tracking(
        FacebookLogEvent::TrackingEvent::FirstClear,
        {NameOf(mode), level, LevelManager::instance->subLevel, MapManager::CurrMapName(), PlayerSaveDataManager::data->pl_playerLevel});
}

void PlayerSaveDataManager::ClearLevel(bool isWin) {
    if (const MainDifficulty* difficulty = MainDifficulty::Of(currGameMode)) {
        // The reward of an act that was won on another device may still wait.
        if (isWin || data->notRedeemLevel < 0) RecordMainLevel(difficulty->Reached());
        return;
    }
    switch (currGameMode) {
        case GameMode::DailyLevel:
            data->clearedDailyMission |= std::int64_t(1) << ((startGameWeekday + 7 * MapLevelSetting::instance->selectedLevelIndex) & 63);
            MissionManager::UpdateMissionStatus(Mission::MissionType::DailyQuest, 0);
            SaveChanged(data->clearedDailyMission);
            return RecordMapName();
        case GameMode::BuiltLevel: MissionManager::UpdateMissionStatus(Mission::MissionType::DailyQuest, 0); return RecordMapName();
        case GameMode::DescendedLevel:
            if (isWin) RecordDescendedLevel();
            return;
        case GameMode::TrialMode:
            if (!isWin) return;
            data->m_trialModeClearHeroField |= static_cast<int>(1u << (GetCurrHeroID() & 31));
            SaveChanged(data->m_trialModeClearHeroField);
            MissionManager::UpdateMissionStatus(Mission::MissionType::ClearHeroTrialMode, 0);
            return;
        default: return;
    }
}

// The progress itself rises when the title scene hands out the reward.
void PlayerSaveDataManager::RecordMainLevel(const int& progress) {
    const int reached = RunLevelNumber();
    const bool isTutorial = data->t_tutorialPhase == 0;
    if (reached <= progress && !(currGameMode == GameMode::NormalLevel && isTutorial)) {
        if (currGameMode == GameMode::WorldEndLevel) RecordWorldEndCatchUp(reached);
        return;
    }
    const Ref<MapLevelSetting> levels = MapLevelSetting::instance;
    if (LevelManager::instance->subLevel == levels->CurrLevelMaxCount(/*titleViewPreview=*/false, -1)) {
        if (!isTutorial) TrackFirstClear(currGameMode, LevelManager::instance->level);
        const auto reward = levels->GetLevelReward(levels->landmarkIndex).reward;
        if (reward && reward->contentType == BundleContent::ContentType::Hero) UnlockHero(reward->firstValue);
    }
    data->notRedeemLevel = reached;
    data->notRedeemMode = static_cast<int>(currGameMode);
    SaveChanged(data->notRedeemLevel, data->notRedeemMode);
}

// Who had finished the last act of an older version, goes on with the acts that were added since.
void PlayerSaveDataManager::RecordWorldEndCatchUp(int reached) {
    const int last = LastOpenAct(MainDifficulty::WORLD_END), ofAll = static_cast<int>(MapLevelSetting::instance->levelInfos.size()) - 1;
    if (last == ofAll || reached != ActEnd(last)) return;
    data->worldend_level = reached;
    SaveChanged(data->worldend_level);
}

void PlayerSaveDataManager::RecordMapName() {
    const std::string name = MapManager::CurrMapName();
    if (std::ranges::count(data->clearedLevelNames, name)) return;
    data->clearedLevelNames.push_back(name);
    SaveChanged(data->clearedLevelNames);
    TrackFirstClear(currGameMode, MapLevelSetting::instance->selectedLevelIndex);
}

void PlayerSaveDataManager::RecordDescendedLevel() {
    const Ref<MapLevelSetting> levels = MapLevelSetting::instance;
    const int bit = static_cast<int>(1u << (2 * (levels->selectedLevelIndex & 15)));
    int& cleared = data->clearedDescendedDungeons[levels->ClearedKey(levels->selectedDungeonLevelKey)];
    if (cleared & bit) return;
    cleared |= bit;
    TrackFirstClear(currGameMode, levels->selectedLevelIndex);
    SaveChanged(data->clearedDescendedDungeons);
    MissionManager::UpdateMissionStatus(Mission::MissionType::DescendedDungeon, 0);
}

void PlayerSaveDataManager::UpdateTagEnemyKillCounts(const std::vector<int>& counts) {
    if (data->m_tagEnemyKillCounts.size() < counts.size()) data->m_tagEnemyKillCounts.resize(counts.size());
    for (std::size_t i = 0; i < counts.size(); ++i) data->m_tagEnemyKillCounts[i] += counts[i];
    SaveChanged(data->m_tagEnemyKillCounts);
}

// --- Loot and tokens ---

void PlayerSaveDataManager::SaveFinshGameData(bool ExtraReward) {
    Log::Info("Save Finish Game Data");
    const Ref<QuestManager> run = QuestManager::instance;
    run->Takings().Give();
    if (ExtraReward) run->DoubleBonusCount();
}

int PlayerSaveDataManager::EventTokens(bool isWin) const {
    const int level = LevelManager::instance->level, subLevel = LevelManager::instance->subLevel;
    switch (currGameMode) {
        case GameMode::NormalLevel: return level + subLevel + (isWin ? 9 : 7);
        case GameMode::NightmareLevel: return 2 * (level + subLevel) + (isWin ? 18 : 14);
        case GameMode::DailyLevel:
        case GameMode::BuiltLevel: return 2 * level + subLevel + (isWin ? 7 : 5);
        case GameMode::HellLevel: return 2 * (level + subLevel) + (isWin ? 32 : 26);
        case GameMode::WorldEndLevel: return 3 * (level + subLevel) + (isWin ? 74 : 66);
        case GameMode::DescendedLevel: {
            const auto dungeon = MapLevelSetting::instance->LevelData(GameMode::DescendedLevel, level);
            return dungeon ? (3 * level + 2 * subLevel + (isWin ? 5 : 0)) * (dungeon->requiredStamina / 5) : 0;
        }
        default: return 0;
    }
}

int PlayerSaveDataManager::GetAndSaveEventMP(bool isWin, const std::string& eventKey, int multiplier) {
    int tokens = EventTokens(isWin);
    if (eventKey != LimitEvent::NOT_KNOWN_YET) tokens = LimitEvent::WithPassBonus(tokens);  // else it comes as they are paid out
    tokens *= multiplier;
    int& held = data->mp_eventMPRecords[eventKey];
    held = CappedSum(held, tokens);
    SaveChanged(data->mp_eventMPRecords);
    return tokens;
}

}  // namespace game
