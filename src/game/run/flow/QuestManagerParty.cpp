// Minions that come back, the party's one revive, and the end of the run.
#include "game/run/flow/QuestManager.h"

#include "game/cloud/database/FacebookLogEvent.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/units/Minion.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/party/PartyManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/events/records/LimitEvent.h"
#include "game/run/ending/GameEndViewController.h"
#include "game/run/ending/PlayerReliveCountDownView.h"
#include "game/run/flow/RunState.h"
#include "game/run/hud/MinionReliveIcon.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/maps/MapManager.h"
#include "game/run/rooms/TutorialManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/PoolingManager.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/purchases/IAPManager.h"

namespace game {

namespace {

void TrackAtThisMap(FacebookLogEvent::TrackingEvent kind) {
    const LevelManager& levels = *LevelManager::instance;
    FacebookLogEvent::Tracking(kind, {NameOf(RunState::Mode()), levels.level, levels.subLevel, MapManager::CurrMapName()});
}

void ShowMinionIsBack(const Ref<Minion>& minion) {
    if (minion) ShowEffect(ReferenceAssets::GetMinionEffectKey, minion->object->Position());
}

}  // namespace

// --- Minions ---

void QuestManager::MinionWaitRelive(int id) {
    auto& [deaths, due] = minionReliveTime[id];
    const float seconds = UpgradeManager::MinionReliveTimeCalculate(id, static_cast<float>(deaths) * BASE_MINION_RELIVE_TIME);
    due = static_cast<float>(Time::now) + seconds * RunState::Party()->groupReviveBuff;
    ++deaths;
    ShowReliveIcon(id);
}

void QuestManager::ShowReliveIcon(int id) {
    Ref<MinionReliveIcon>& icon = minionReliveIcons[id];
    if (icon) icon->HideObject();
    if (!MinionReliveIconPrefab) return;
    icon = PoolingManager::instance->GetGameObject(MinionReliveIconPrefab, MinionReliveIconContainer)->GetComponent<MinionReliveIcon>();
    icon->Init(id);
}

void QuestManager::CheckMinionRelive(bool forceReliveAll) {
    std::vector<int> due;
    for (const auto& [id, icon] : minionReliveIcons) {
        const float left = minionReliveTime.Get(id).second - static_cast<float>(Time::now);
        if (left < 0 || forceReliveAll) due.push_back(id);
        else if (icon) icon->ShowSeconds(left);
    }
    for (const int id : due) {
        if (const Ref<MinionReliveIcon> icon = minionReliveIcons.Get(id)) icon->MoveOut();
        minionReliveIcons.erase(id);
        PartyManager::instance->AddMinion(id, RunState::Party()->object->Position(), &ShowMinionIsBack);
    }
    if (!due.empty()) UpdatePartyHP(/*forceUpdate=*/false);
}

void QuestManager::ClearMinionReliveCountDown() {
    for (const auto& [id, icon] : minionReliveIcons)
        if (icon) icon->MoveOut();
    minionReliveIcons.clear();
    minionReliveTime.clear();
    if (restartData) restartData->minionReliveTime.clear();
}

void QuestManager::PlayerFullHeal() {
    RunState::Party()->HealAll();
    CheckMinionRelive(/*forceReliveAll=*/true);
}

// --- The revive ---

void QuestManager::ShowRelivePopUp(bool afterAdvert) {
    const auto fill = [this, afterAdvert](PlayerReliveCountDownView& view) {
        playerReliveView = &view;
        view.OnFocus(!isAway);
        view.Init(afterAdvert);
    };
    OpenPopUp<PlayerReliveCountDownView>("PlayerReliveView", this, fill, [this] { GameEndMenuDisplay(/*isWin=*/false); });
}

void QuestManager::PlayerRelive() {
    if (ending != Ending::NotYet || !RunState::Is(RunState::State::GameOver)) return;
    if (Save().iap_gem < RELIVE_GEMS) return playerReliveView->StopReliveCountDown(/*enoughGem=*/false);
    FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::SpendCurrency, {"Gem", RELIVE_GEMS, "Gameplay", "Revive"});
    PlayerSaveDataManager::instance->UpdateGem(RELIVE_GEMS, /*add=*/false);
    PlayerReliveCore();
}

void QuestManager::PlayerReliveCore() {
    if (ending != Ending::NotYet || !RunState::Is(RunState::State::GameOver)) return;
    Log::Info("Relive Core");
    if (playerReliveView) playerReliveView->StopPlayerReliveCountDown(/*gameOver=*/false);
    RunState::Set(RunState::State::GameLoad);
    // Not what was left shortly before the defeat, unless the box that sells gems stood open until the fallen one's memory went.
    const Ref<Hero> fallen = PartyManager::instance->SpawnedHero;
    if (restartData && fallen.IsReadable()) restartData->heroCurrHP = fallen->Final(BuffType::MaxHP);
    PartyManager::instance->ReInitPlayerSnake();
    EnemyGenerateManager::instance->RestartAllSnake();
    ++playerReliveCount;
    if (restartData) {
        restartData->playerReliveCount = playerReliveCount;
        const float wheelState = restartData->LoadOtherParameters(killedTreasureMonsterKey, 0);
        restartData->perLiveParameters.clear();
        if (!killedTreasureMonsterKey.empty()) restartData->perLiveParameters[killedTreasureMonsterKey] = wheelState;
        restartData->partyHPs.clear();
    }
    WriteRestartData();  // and what it has cost, in one write
    UpdatePartyHP(/*forceUpdate=*/true);
    StopRoutine(getInGameExpCoroutine);
    EnemyGenerateManager::instance->isCheckingEmptyEnemy = true;
    if (isBossState && lastBoss) AudioManager::instance->PlayBossMusic(lastBoss->object->name);
    else AudioManager::instance->StartLevelMusic();
    TrackAtThisMap(FacebookLogEvent::TrackingEvent::Relive);
}

// --- The end ---

void QuestManager::GameEndMenuDisplay(bool isWin) {
    if (ending != Ending::NotYet) return;
    ending = Ending::Begun;
    isWon = isWin;
    if (TutorialManager::instance) TutorialManager::instance->HideView();
    BonusCount = 1;
    restartData.reset();  // the store keeps its last state until the rewards are given
    OpenEndScreen(isWin);
    GameOverBlackScreen->SetActive(!isWin);
    InputController::instance->GameEndHide(isWin);
    AudioManager::instance->PlayResultMusic(isWin);
}

// The save with its rewards and the end of the stored run reach the disk in one write: whenever the game is killed,
// and also when the screen fails, they are given exactly once.
void QuestManager::OpenEndScreen(bool isWin) {
    const auto write = [] {
        RestartGameData::Forget();
        PlayerSaveDataManager::instance->Write();
    };
    const auto fill = [=, this](GameEndViewController& view) {
        RecordEnd(isWin);
        gameEndViewController = &view;
        view.Init(isWin);
        write();
    };
    OpenPopUp<GameEndViewController>("GameEndView", this, fill, [=, this] {
        RecordEnd(isWin);
        GrantRewards();
        write();
        BackToTitle();
    });
}

// The run stays stored, and the title offers it at once. One that was lost before only owes its end screen.
void QuestManager::EndWithoutMap() {
    if (!startsRun) return;
    if (restartData && Approximately(restartData->heroCurrHP, 0) && !RunState::IsRaidOrTrial()) return EndLostRun();
    constexpr float READING_SECONDS = 2;  // for the message that says why
    CallLater(READING_SECONDS, [this] { BackToTitle(); });
}

void QuestManager::EndLostRun() {
    ApplyPeriodBonus();
    UpdateGameEndExp();
    GameEndMenuDisplay(/*isWin=*/false);
}

void QuestManager::GrantRewards() {
    if (std::exchange(ending, Ending::Rewarded) == Ending::Rewarded || RunState::IsTrial()) return;
    PlayerSaveDataManager::instance->SaveFinshGameData();
    eventTokens = AddEventToken(1);
}

int QuestManager::AddEventToken(int multiplier) {
    tokenEvent = LimitEvent::DroppingTokens();
    if (!tokenEvent && IAPManager::instance->eventInited) return 0;
    const bool isKnown = tokenEvent && IAPManager::instance->passes;  // which add to them
    const std::string event = isKnown ? tokenEvent->EventKey : LimitEvent::NOT_KNOWN_YET;
    return PlayerSaveDataManager::instance->GetAndSaveEventMP(isWon, event, multiplier);
}

void QuestManager::RecordEnd(bool isWin) {
    if (ending >= Ending::Recorded) return;
    ending = Ending::Recorded;
    NewPlayerPrefs::SetBool("isLastGameLose", !isWin);
    PlayerSaveDataManager::instance->ClearLevel(isWin);
    PlayerSaveDataManager::instance->UpdateTagEnemyKillCounts(tagEnemyKillCounts);
    if (isWin && RunState::IsFirstRun()) {
        Save().t_tutorialPhase = 1;
        SaveChanged(Save().t_tutorialPhase);
    }
    if (isWin || RunState::IsRaidOrTrial()) return;
    TrackAtThisMap(FacebookLogEvent::TrackingEvent::Lose);
    NewPlayerPrefs::SetString("LastMap", MapManager::CurrMapName());
}

void QuestManager::BackToTitle() { GameManager::instance->BackToTitle(/*showAds=*/false); }

}  // namespace game
