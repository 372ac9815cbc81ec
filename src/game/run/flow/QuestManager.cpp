// What others need of the run until it is built whole: its counters, its record, and the revival of minions.
#include "game/run/flow/QuestManager.h"

#include "engine/text/Numbers.h"
#include "game/NotBuilt.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/units/Hero.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/data/party/PartyManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/events/records/PeriodBonusEvent.h"
#include "game/run/ending/GameEndViewController.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(QuestManager);

static GameMode Mode() { return PlayerSaveDataManager::instance->currGameMode; }
static Ref<HeroGroup> Party() { return InputController::instance ? InputController::instance->players : nullptr; }

void QuestManager::OnCreate() {
    instance = this;
    tagEnemyKillCounts.assign(EnemyScriptData::TAG_COUNT, 0);
    if (!periodBonusEvent) periodBonusEvent = std::make_shared<PeriodBonusEvent>();
}

void QuestManager::OnUpdate() {
    if (GameManager::instance && GameManager::instance->currGameState == GameManager::GameState::Playing) CheckMinionRelive(false);
}

void QuestManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(HPBarPrefab, HPBarHeroPrefab, HPViewContainer, mainCanvas, DamageTextPrefab, DamageTextColors, coinContainer);
}

// --- Progress ---

void QuestManager::AddKillCount(const Ref<Enemy>& enemy) {
    const float each = InGameExpPerKill * (Party() ? Party()->groupInGameExpBuff : 1);
    if (enemy.As<Boss>()) uncalculatedExp += LevelManager::instance && LevelManager::instance->isLastLevel ? 0 : 5 * each;
    else if (!enemy->isSummoned) uncalculatedExp += enemy->isElite ? 3 * each : each;

    const auto table = EnemyGenerateManager::instance ? EnemyGenerateManager::instance->enemyDatabase : nullptr;
    const auto row = table ? table->datas[enemy->ID] : nullptr;
    if (!row) return;
    for (const EnemyScriptData::Tag tag : row->Tags) ++tagEnemyKillCounts.at(static_cast<std::size_t>(tag));
}

bool QuestManager::CheckLevelFixedDrop() {
    const Ref<MapManager> map = MapManager::instance;
    if (!map || map->currLevelMustDropEnemyIndex < 0 || map->currLevelMustDropped) return false;
    restartData.currLevelKillAmount = ++currLevelKillAmount;
    restartData.Save();
    map->currLevelMustDropped = currLevelKillAmount >= map->currLevelMustDropEnemyIndex;
    return map->currLevelMustDropped;
}

void QuestManager::AddInGameCoin(std::int64_t amount) { inGameCoin += amount; }
void QuestManager::AddDroppedLoot(const LootData& lootData) { eatenLoots.push_back(lootData); }

void QuestManager::DoubleBonusCount() {
    inGameCoin *= 2;
    if (gameEndViewController) gameEndViewController->AddEventToken(BonusCount, true);
    BonusCount *= 2;
}

void QuestManager::SaveInGameCoin(int multiplier, bool) {
    PlayerSaveDataManager::instance->UpdateCoin(inGameCoin * (multiplier - 1));
    inGameCoin *= multiplier;
    if (gameEndViewController) gameEndViewController->SwitchButton(GameEndViewController::ButtonType::Coin, 1);
}

void QuestManager::UpdateGameEndExp() {
    if (Mode() == GameMode::RaidBoss || Mode() == GameMode::TrialMode) return;
    const LevelManager& level = *LevelManager::instance;
    gainPlayerExp =
        RoundToInt(static_cast<float>(level.calculatedLevel + 1) * 0.35f * std::pow(static_cast<float>(level.subLevel + 1), 1.63f) *
                   (level.currDropRateData ? level.currDropRateData->expAmountMultiplier : 1) * (periodBonusEvent->PlayerExpBonus + 1));
}

// --- The party ---

void QuestManager::MinionWaitRelive(int id) {
    constexpr float LONGER = 10;  // seconds for each earlier death
    auto& [deaths, due] = minionReliveTime[id];
    due = static_cast<float>(Time::now) +
          UpgradeManager::MinionReliveTimeCalculate(id, static_cast<float>(deaths) * LONGER) * Party()->groupReviveBuff;
    ++deaths;
    minionReliveIcons[id] = nullptr;  // the icon comes with the run's display
}

void QuestManager::CheckMinionRelive(bool forceReliveAll) {
    std::vector<int> back;
    for (const auto& [id, icon] : minionReliveIcons)
        if (forceReliveAll || minionReliveTime[id].second < static_cast<float>(Time::now)) back.push_back(id);
    for (const int id : back) {
        minionReliveIcons.erase(id);
        PartyManager::instance->AddMinion(id, Party()->object->Position(), {});
    }
    if (!back.empty()) UpdatePartyHP(false);
}

void QuestManager::ClearMinionReliveCountDown() {
    minionReliveIcons.clear();
    minionReliveTime.clear();
    restartData.minionReliveTime.clear();
}

void QuestManager::PlayerFullHeal() {
    for (const Ref<Character>& member : std::vector(Party()->characters))
        if (member) member->Heal(member->Final(BuffType::MaxHP), false, true, true, true);
    CheckMinionRelive(true);
}

// --- The stored run ---

void QuestManager::UpdatePartyHP(bool) {
    if (Mode() == GameMode::RaidBoss || Mode() == GameMode::TrialMode || !Party()) return;
    restartData.partyHPs.clear();
    restartData.partySPs.clear();
    for (const Ref<Character>& member : Party()->characters) {
        if (!member) continue;
        const float sp = member->skillSystem ? member->skillSystem->currSP : 0;
        if (member == PartyManager::instance->SpawnedHero) {
            restartData.heroCurrHP = member->HP;
            restartData.heroCurrSP = sp;
        } else {
            restartData.partyHPs[member->ID] = member->HP;
            restartData.partySPs[member->ID] = sp;
        }
    }
    restartData.minionReliveTime = minionReliveTime;
    restartData.gameCurrentTime = static_cast<float>(Time::now);
    NewPlayerPrefs::SetString(RestartGameData::KEY, ToJson(restartData));  // reaches the file with the next flush
}

void QuestManager::SetUpLoseRestartData() {
    RestartGameData lost;
    lost.sortedLevelNames = restartData.sortedLevelNames;
    lost.level = restartData.level;
    lost.subLevel = restartData.subLevel;
    lost.inGameCoin = inGameCoin;
    lost.eatenLoots = eatenLoots;
    if (Mode() == GameMode::RaidBoss) {
        lost.RaidBossDamage = restartData.RaidBossDamage;
        lost.RaidBossEventKey = MapLevelSetting::instance->selectedDungeonLevelKey;
    }
    restartData = lost;
    restartData.Save();
}

void QuestManager::UpdateRaidBossHPRestartData(std::int64_t damage) { restartData.RaidBossDamage = damage; }

void QuestManager::GameEndMenuDisplay(bool isWin) {
    NewPlayerPrefs::SetBool("isLastGameLose", !isWin);
    PlayerSaveDataManager::instance->ClearLevel(isWin);
    PlayerSaveDataManager::instance->UpdateTagEnemyKillCounts(tagEnemyKillCounts);
    NewPlayerPrefs::DeleteKey(RestartGameData::KEY);
    BonusCount = 1;
    NotBuilt("QuestManager.GameEndMenuDisplay: the results screen");
}

void QuestManager::BackToTitle() { GameManager::instance->BackToTitle(false); }

// --- Bosses ---

void QuestManager::InitBoss(const Ref<Boss>& boss, bool isLast) {
    isLastBoss = isLast;
    isBossState = true;
    lastBoss = boss;
    NotBuilt("QuestManager.InitBoss: the boss's bar");
}

float QuestManager::CurrentBossHPBarAmount() const { return isBossState && lastBoss ? lastBoss->HP : 100; }

}  // namespace game
