// Which level is played, and the way through its sub-levels.
#include "game/run/levels/LevelManager.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/navigation/Agent.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/combat/units/Hero.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/abilities/RandomSkillDatabase.h"
#include "game/data/party/PartyManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/data/tables/Tables.h"
#include "game/events/raid/RaidBossInGameViewController.h"
#include "game/run/choice/RadialSelectSkill.h"
#include "game/run/choice/SelectAbilityCell.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/run/maps/MapManager.h"
#include "game/run/rooms/TutorialManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/adverts/AdsCell.h"

namespace game {

REGISTER(LevelManager);

namespace {

using Tracked = FacebookLogEvent::TrackingEvent;

constexpr int EVENT_TREASURE_UNIT = 100;

// Featured entries grow by the bonus, and the plain ones give up as much. Where those have less, the bonus shrinks: if all shares together
// grew, the last of the list would never drop.
void FavourFeatured(std::vector<SingleDropData>& entries, float bonus) {
    float plain = 0, gained = 0;
    for (const SingleDropData& entry : entries) {
        if (entry.showPriority < 1) plain += entry.dropRate;
        else gained += entry.dropRate * bonus;
    }
    if (gained > plain) {
        bonus *= plain / gained;
        gained = plain;
    }
    for (SingleDropData& entry : entries) {
        if (entry.showPriority >= 1) entry.dropRate *= 1 + bonus;
        else if (entry.showPriority == 0 && plain > 0) entry.dropRate *= (plain - gained) / plain;
    }
}

std::optional<glm::vec4> CaptionColour(GameMode mode) {
    switch (mode) {
        case GameMode::NightmareLevel: return glm::vec4(1, 0, 0, 1);
        case GameMode::HellLevel: return glm::vec4(1, 0, 0.6f, 1);
        case GameMode::WorldEndLevel: return glm::vec4(0.2f, 0.9f, 0.2f, 1);
        case GameMode::DailyLevel:
        case GameMode::BuiltLevel: return glm::vec4(1, 0.7f, 0.2f, 1);
        case GameMode::DescendedLevel: return glm::vec4(1, 0.1f, 0.2f, 1);
        default: return std::nullopt;
    }
}

}  // namespace

void LevelManager::OnCreate() {
    instance = this;
    abilityDatabase = Tables::Get<RandomSkillDatabase>();
    if (debugShowAllAbilitiesBtn) debugShowAllAbilitiesBtn->SetActive(GameManager::instance->isDebugMode);
}

int LevelManager::ExtraLevels(const LevelInfoData& act, ApplyLevel tier) {
    constexpr std::array OF_ALL_ACTS{NIGHTMARE_EXTRA_LEVEL, HELL_EXTRA_LEVEL, WORLDEND_EXTRA_LEVEL};
    if (tier == ApplyLevel::Normal) return 0;
    const std::size_t index = static_cast<std::size_t>(tier) - 1;
    const std::vector<int>& own = act.difficultyExtraLevels;
    return OF_ALL_ACTS[index] + (own.empty() ? 0 : own[index < own.size() ? index : 0]);
}

std::optional<ApplyLevel> LevelManager::DifficultyTier() {
    const auto found = std::ranges::find(MAIN_MODES, RunState::Mode());
    if (found == MAIN_MODES.end()) return std::nullopt;
    return static_cast<ApplyLevel>(found - MAIN_MODES.begin());
}

// --- Loading a level ---

void LevelManager::LoadLevel(int wantedLevel, int wantedSubLevel, bool isReload) {
    Log::Info("LevelManager.LoadLevel");
    if (RunState::IsFirstRun()) {
        SetUpFirstRun(isReload);
    } else if (RunState::IsTrial()) {
        SetUpTrial();
    } else {
        level = wantedLevel;
        subLevel = wantedSubLevel;
        SetUpCurrLevelData();
        if (!isReload) FacebookLogEvent::Tracking(Tracked::StartGame, {NameOf(RunState::Mode()), level, subLevel});
    }
    if (!currLevelData || !currDropRateData) {
        currLevelData = nullptr;
        return FirebaseUtility::ErrorMessageHandle(
            Format("LevelManager.LoadLevel Error Caught: {0} has no level {1}", NameOf(RunState::Mode()), level));
    }
    if (RunState::IsRaid()) SetUpRaid();
    SetUpDataAfterCalculateLevel();
}

void LevelManager::LoadLevel(const RestartGameData& data) {
    treasureEnemySpawnedIndex = data.treasureEnemySpawnedIndex;
    MapManager::instance->sortedLevelNames = data.sortedLevelNames;
    LoadLevel(data.level, data.subLevel, /*isReload=*/true);
}

void LevelManager::SetUpFirstRun(bool isReload) {
    level = subLevel = calculatedLevel = 0;
    if (!isReload) FacebookLogEvent::Tracking(Tracked::Tutorial, {"03_Start Game"});
    currLevelData = MapLevelSetting::instance->LevelData(GameMode::NormalLevel, 0);
    currDropRateData = Tables::Find<LevelDropRateScriptableObject>("OnlyCoinDropData");
}

void LevelManager::SetUpTrial() {
    PauseMenuTeleportButton->SetActive(false);
    PauseMenuRestartButton->SetActive(true);
    level = subLevel = 0;
    currLevelData = Tables::Find<LevelInfoData>("TrialModeLevelInfoData");
    if (!currLevelData) return;
    calculatedLevel = currLevelData->levelBase;
    ChooseDropTable();
}

void LevelManager::SetUpCurrLevelData() {
    currLevelData = MapLevelSetting::instance->LevelData(RunState::Mode(), level);
    if (!currLevelData) return;
    calculatedLevel = currLevelData->levelBase + (RunState::IsRaid() ? 0 : subLevel);
    if (const std::optional<ApplyLevel> tier = DifficultyTier()) calculatedLevel += ExtraLevels(*currLevelData, *tier);
    ChooseDropTable();
}

void LevelManager::ChooseDropTable() {
    const auto& tables = currLevelData->dropRateDatas;
    const auto tier = static_cast<std::size_t>(DifficultyTier().value_or(ApplyLevel::Normal));
    if (!tables.empty()) currDropRateData = tables[tier < tables.size() && tables[tier] ? tier : 0];
}

void LevelManager::SetUpRaid() {
    pauseMenuRaidBossPanel->SetActive(true);
    pauseMenuAbilityContainer->GetComponent<Container>()->align = Container::Align::Centre;
    OpenPopUp<RaidBossInGameViewController>("RaidBossInGameViewController", this, {}, [] {
        GameManager::instance->BackToTitle(/*showAds=*/false);  // nothing else would end the raid
    });
}

void LevelManager::SetUpDataAfterCalculateLevel() {
    EnterSubLevel();
    RunState::Party()->SetUpDropRate(currDropRateData);
    InitAbilityPool(PlayerSaveDataManager::instance->GetCurrHeroID());
    if (MapManager::instance->sortedLevelNames.empty()) MapManager::instance->ReArrangeLevel_v2(*currLevelData);
    MapManager::instance->InitMap(subLevel);
}

void LevelManager::EnterSubLevel() {
    isLastLevel = currLevelData->levelCount == subLevel + 1;
    CalculateEnemyLevel();
    GetCurrentSubLevelBuffs();
}

void LevelManager::CalculateEnemyLevel() {
    using Curve = LevelInfoData::SubLevelingCurve;
    constexpr float GROWTH = 1.04f;
    const std::vector<Curve>& curves = currLevelData->subLevelingCurve;
    const std::optional<ApplyLevel> tier = DifficultyTier();
    const auto index = static_cast<std::size_t>(tier.value_or(ApplyLevel::Normal));
    const Curve curve = index < curves.size() ? curves[index] : Curve::Times103;
    const auto number = static_cast<float>(calculatedLevel + currLevelData->levelExtra);
    if (curve == Curve::PlusOne) baseEnemyLevel = static_cast<int>(std::ceil(std::pow(std::max(number, 0.f), GROWTH)));
    else if (curve == Curve::Times103 || !tier)
        baseEnemyLevel = static_cast<int>(std::ceil(std::pow(GROWTH, static_cast<float>(subLevel + 1)) * number));
    Log::Info("baseEnemyLevel is :" + ToText(baseEnemyLevel));
}

void LevelManager::GetCurrentSubLevelBuffs() {
    SubLevelEnemyBuffs.clear();
    for (const auto& entry : currLevelData->difficultyEnemyBuffs) {
        if (entry.difficultyToApply != DifficultyTier() || entry.subLevelIndex != subLevel) continue;
        for (const std::shared_ptr<BuffScriptableObject>& script : entry.subLevelEnemyBuffs)
            if (script && script->buff) SubLevelEnemyBuffs.push_back(script->buff);
    }
}

void LevelManager::RecalculateCurrDropRateData(float dropRateBonus) {
    currDropRateData = std::make_shared<LevelDropRateScriptableObject>(*currDropRateData);  // the table's row is shared
    currDropRateData->dropRate_Equipment *= 1 + dropRateBonus;
    FavourFeatured(currDropRateData->dropData_Minion, dropRateBonus);
    FavourFeatured(currDropRateData->dropData_Equipment, dropRateBonus);
}

void LevelManager::UpdateLevelText() {
    if (!levelText) return;  // a run without a display
    const GameMode mode = RunState::Mode();
    if (IsMainMode(mode)) levelText->SetTerm("Main_Act", {Format("{0} - {1}", level + 1, subLevel + 1)});
    else if (mode == GameMode::TrialMode) levelText->SetTerm("TrialMode_Title");
    else if (mode != GameMode::RaidBoss)
        levelText->text = Format("{0} - {1}", Translations::Get("Difficulty_" + ToText(level)), subLevel + 1);
    if (const std::optional<glm::vec4> colour = CaptionColour(mode)) {
        levelText->color = *colour;
        if (colour->g < 0.5f) levelText->outlineColor = Theme::Color("cream");  // the usual dark rim would swallow red
    }
}

// --- Moving on ---

Routine LevelManager::MoveNextLevel() {
    if (std::exchange(isGoingToNextLevel, true)) co_return;
    RunState::Set(RunState::State::GameLoad);  // at once: no defeat or pause comes between the portal and the next map
    constexpr float SAFE = 3;                  // seconds in which nothing that is still on its way hurts the party
    for (const Ref<Character>& member : RunState::Party()->characters)
        if (member) member->immuneTimer = std::max(member->immuneTimer, SAFE);
    co_await NextFrame();
    EnemyGenerateManager::instance->ForceRemoveEnemies();
    QuestManager::instance->EatAllCoinImmediately();
    RecordFirstClear();
    triggerRoomCount = QuestManager::instance->currLevelKillAmount = 0;
    ++calculatedLevel;
    ++subLevel;
    if (subLevel >= currLevelData->levelCount || RunState::IsFirstRun()) {
        Win();
        co_return;
    }
    EnterSubLevel();
    QuestManager::instance->SaveRestartGameData(/*nextMap=*/true);
    MapManager::instance->InitMap(subLevel);
}

bool LevelManager::IsBeyondProgress() const {
    const PlayerSaveData& save = Save();
    if (const std::optional<ApplyLevel> tier = DifficultyTier()) {
        const std::array progress{save.normal_level, save.nightmare_level, save.hell_level, save.worldend_level};
        return progress[static_cast<std::size_t>(*tier)] <= currLevelData->levelBase + subLevel;
    }
    if (RunState::Mode() != GameMode::DescendedLevel) return !RunState::IsRaidOrTrial();
    const MapLevelSetting& levels = *MapLevelSetting::instance;
    return (save.clearedDescendedDungeons.Get(levels.ClearedKey(levels.selectedDungeonLevelKey)) &
            (1 << 2 * (levels.selectedLevelIndex & 15))) == 0;
}

void LevelManager::RecordFirstClear() {
    PlayerSaveData& save = Save();
    const std::string name = MapManager::CurrMapName();
    if (!IsBeyondProgress() || std::ranges::count(save.clearedLevelNames, name)) return;
    const int index = IsMainMode(RunState::Mode()) ? level : MapLevelSetting::instance->selectedLevelIndex;
    FacebookLogEvent::Tracking(Tracked::FirstClearWithSubLevel, {NameOf(RunState::Mode()), index, subLevel, name, save.pl_playerLevel});
    save.clearedLevelNames.push_back(name);
    SaveChanged(save.clearedLevelNames);
}

void LevelManager::Win() {
    const std::string map = TutorialManager::instance ? "Tutorial" : MapManager::CurrMapName();
    if (TutorialManager::instance) FacebookLogEvent::Tracking(Tracked::Tutorial, {"08_End Tutorial Level"});
    else FacebookLogEvent::Tracking(Tracked::Win, {NameOf(RunState::Mode()), level, subLevel, map});
    NewPlayerPrefs::SetString("LastMap", map);
    GameManager::instance->WinGame();
}

void LevelManager::LevelClear() {
    Log::Info("Level Clear");
    QuestManager::instance->UpdateGameEndExp();
    const Ref<Character> leader = PartyManager::instance->SpawnedHero;
    leader->isAgentDisable = Character::DEAD_HOLD;
    leader->agent->SetEnabled(false);
    for (const Ref<Character>& member : RunState::Party()->characters)
        if (member && member->agent && member->agent->OnMesh()) member->agent->SetDestination(leader->object->Position());
}

void LevelManager::RestartGame() {
    RunState::Set(RunState::State::GameLoad);
    SceneController::instance->ChangeMainScene(SceneController::eScene::InGame, /*showLoading=*/true);
}

// --- Rare enemies ---

int LevelManager::GetTreasureEnemySpawnedLevel(bool eventTreasure) const {
    return (eventTreasure ? treasureEnemySpawnedIndex / EVENT_TREASURE_UNIT : treasureEnemySpawnedIndex % EVENT_TREASURE_UNIT) - 1;
}

void LevelManager::SaveTreasureEnemySpawnedLevel(bool eventTreasure) {
    treasureEnemySpawnedIndex += (subLevel + 1) * (eventTreasure ? EVENT_TREASURE_UNIT : 1);
}

bool LevelManager::CheckTreasureMonsterAvailable(float prob, bool eventTreasure) {
    constexpr int SURE_SUB_LEVELS = 3;  // at the end of a level
    if (GetTreasureEnemySpawnedLevel(eventTreasure) >= 0 || GetTreasureEnemySpawnedLevel(!eventTreasure) == subLevel) return false;
    const PlayerSaveData& save = Save();
    if ((eventTreasure ? save.tm_todayEventTreasureCount : save.tm_todayTreasureCount) <= 0) return false;
    if (subLevel < currLevelData->levelCount - SURE_SUB_LEVELS && Random::Value() > prob) return false;
    SaveTreasureEnemySpawnedLevel(eventTreasure);
    return true;
}

// The first one heals, and comes once in a sub-level. Enlarged enemies get neither of the first two.
int LevelManager::GetHellAbailityIndex(bool enlarged) {
    const int first = enlarged ? 2 : lastHealBuffLevel >= subLevel ? 1 : 0;
    const int index = Random::Range(first, static_cast<int>(ReferenceAssets::instance->HellRandomAbility.size()));
    if (index == 0) lastHealBuffLevel = subLevel;
    return index;
}

void LevelManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(levelText, SelectAbilityView, radialSelectSkill, selectAbilityCells, rerollAdsCell);
    FIELDS(abilityEffectTextGO, abilityEffectBlockText, abilityDescriptionRect, abilityDescriptionAnim, abilityDescriptionBlockText);
    FIELDS(pauseMenuRaidBossPanel, pauseMenuRaidBossTimeText, pauseMenuRaidBossDamageText, pauseMenuRaidBossStarText);
    FIELDS(PauseMenuTeleportButton, PauseMenuRestartButton, pauseMenuAbilityContainer, AbilityIconPrefab, pauseMenuDescriptionText);
    FIELDS(debugShowAllAbilitiesBtn, debugShowAllAbilitiesView, debugShowAllAbilitiesContainer, debugAbilityBtnPrefab);
    CALLS(RestartGame, DebugShowAllAbilities);
}

}  // namespace game
