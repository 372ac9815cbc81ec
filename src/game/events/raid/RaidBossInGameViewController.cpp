#include "game/events/raid/RaidBossInGameViewController.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/control/input/InputController.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/events/leaderboards/Waiting.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/run/choice/AbilityIcon.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shop/purchases/IAPManager.h"

namespace game {

REGISTER(RaidBossInGameViewController);

static int RaidDifficulty() { return MapLevelSetting::instance->selectedLevelIndex; }

void RaidBossInGameViewController::OnCreate() {
    instance = this;
    RemainTimeText->text = GetRemainTimeString(START_TIME);
    RemainTimeText->color = {0.8f, 0.8f, 0.8f, 1};
    TopScorePanel->SetActive(false);
}

// --- The clock ---

std::string RaidBossInGameViewController::GetRemainTimeString(float time) {
    if (time <= 0) return "0:00:00";
    const int whole = static_cast<int>(time), hundredths = static_cast<int>((time - static_cast<float>(whole)) * 100);
    return Format("{0}:{1}:{2}", whole / 60, ToText(whole % 60, "00"), ToText(hundredths, "00"));
}

void RaidBossInGameViewController::StartTimer() {
    RemainTimeText->color = glm::vec4(1);
    remainTime = START_TIME;
    TopScorePanel->SetActive(true);
}

void RaidBossInGameViewController::OnUpdate() {
    if (!GameManager::IsPlaying() || Time::scale <= 0 || remainTime <= 0) return;
    remainTime -= Time::delta;
    RemainTimeText->text = GetRemainTimeString(remainTime);
    if (remainTime > 0) ShowClock();
    else GameManager::instance->GameOver(2);
}

void RaidBossInGameViewController::ShowClock() {
    constexpr float FLASHES_FROM = 10, COUNTS_FROM = 5;  // seconds
    if (remainTime >= FLASHES_FROM) return;
    const float pale = 1 - (remainTime - std::floor(remainTime));
    RemainTimeText->color = {1, pale, pale, 1};
    const int digit = static_cast<int>(std::ceil(remainTime));
    if (remainTime >= COUNTS_FROM || std::exchange(lastCountDownInt, digit) == digit) return;
    CountDownText->object->SetActive(true);
    CountDownText->text = ToText(digit);
    CountDownTextAnim->Play("RaidCountDown");
}

// --- The score ---

void RaidBossInGameViewController::UpdateBossTakenDamage(float totalDamage) {
    if (hasEnded) return;  // a burn that goes on changes no result
    damage = static_cast<std::int64_t>(totalDamage);
    ScoreText->text = ToText(damage, "N0");
    QuestManager::instance->UpdateRaidBossHPRestartData(damage);
    currScore = RankingEvent::ScoreCalculate(totalDamage, RankingEvent::EventType::RaidBoss, RaidDifficulty());
    CurrStarText->text = "x" + ToText(currScore);

    const bool isAtLimit = RaidBossEvent::IsAtScoreLimit(currScore, RaidDifficulty());
    const float from = RaidBossEvent::GetRequiredDamage(currScore - 1), to = RaidBossEvent::GetRequiredDamage(currScore);
    CurrStarMaxObj->SetActive(isAtLimit);
    ScoreProgressBar->fill = isAtLimit ? 1 : currScore == 0 ? 0 : (totalDamage - from) / (to - from);
}

void RaidBossInGameViewController::SetUpFromRestartData(float _damage) {
    RemainTimeText->text = GetRemainTimeString(0);
    RemainTimeText->color = {1, 0.3f, 0.3f, 1};
    UpdateBossTakenDamage(_damage);
    LevelManager::instance->LoadRestartGameAbilities(/*apply=*/false);
}

void RaidBossInGameViewController::PauseGameMenuUpdate() {
    const LevelManager& level = *LevelManager::instance;
    level.pauseMenuRaidBossDamageText->text = ScoreText->text;
    level.pauseMenuRaidBossStarText->text = CurrStarText->text;
    level.pauseMenuRaidBossTimeText->text = RemainTimeText->text;
}

// --- The end ---

void RaidBossInGameViewController::GameEnd() {
    if (std::exchange(hasEnded, true)) return;
    ShowResult();
    ShowLineUp();
    if (InputController::instance) InputController::instance->GameEndHide(true);
    AudioManager::instance->PlayResultMusic(/*isWin=*/remainTime <= 0);

    HandInResult();
    RestartGameData::Forget();
    PlayerSaveDataManager::instance->Write();  // the result takes the run's place in one write
}

// The schedule tells whether the event still takes results. Where that couldn't be read, they count.
static void HandIn(std::int64_t damage, const std::string& eventKey, int difficulty, std::function<void(bool)> done) {
    const auto& events = IAPManager::instance->eventBases;
    const auto found = std::ranges::find(events, eventKey, &LimitEventBase::EventKey);
    const auto event = found == events.end() ? nullptr : std::dynamic_pointer_cast<RaidBossEvent>(*found);
    if (event) return RankingEventManager::UploadRecord(damage, *event, std::move(done), difficulty);
    RankingEventManager::UploadRecord(damage, RankingEvent::EventType::RaidBoss, eventKey, std::move(done), difficulty);
}

void RaidBossInGameViewController::HandInResult() {
    if (damage <= 0) return Conclude(/*isNewBest=*/false);
    CallLater(RankingEventManager::PATIENCE, [this] { ShowWayBack(); });
    HandIn(damage, MapLevelSetting::instance->selectedDungeonLevelKey, RaidDifficulty(),
           WhileThere(this, [this](bool isBest) { Conclude(isBest); }));
}

void RaidBossInGameViewController::HandInStoredRun() {
    const RestartGameData run = RestartGameData::Load().value();
    if (run.RaidBossDamage > 0) HandIn(run.RaidBossDamage, run.RaidBossEventKey.value_or(""), run.level, [](bool) {});
    RestartGameData::Forget();
    PlayerSaveDataManager::instance->Write();
}

void RaidBossInGameViewController::ShowResult() {
    constexpr std::array<std::pair<const char*, glm::vec4>, 3> DIFFICULTIES{
        {{"RaidBoss_Normal", {0, 0.65f, 0.95f, 1}}, {"Main_Nightmare", {1, 0.07f, 0.07f, 1}}, {"Difficulty_4", {0.9f, 0.35f, 1, 1}}}};
    GameEndViewObject->SetActive(true);
    remainTime = std::max(remainTime, 0.f);
    GameStatusTitleText->SetTerm(remainTime > 0 ? "Raid_Finish" : "Raid_TimeUp");
    GameEndScoreText->text = ScoreText->text;
    GameEndStarText->text = CurrStarText->text;
    GameEndStarMaxObj->SetActive(RaidBossEvent::IsAtScoreLimit(currScore, RaidDifficulty()));
    GameEndRemainTimeText->text = GetRemainTimeString(START_TIME - remainTime);
    if (RaidDifficulty() < 0 || RaidDifficulty() >= std::ssize(DIFFICULTIES)) return;
    LevelTitleText->SetTerm(DIFFICULTIES[RaidDifficulty()].first);
    LevelTitleText->color = DIFFICULTIES[RaidDifficulty()].second;
}

void RaidBossInGameViewController::ShowLineUp() {
    const PlayerSaveData& save = Save();
    CharacterCells.at(0)->SimpleInit(save.h_leader, /*_isHero=*/true, save.h_heroLevels.Get(save.h_leader), save.pl_playerLevel);
    for (std::size_t slot = 0; slot < save.p_usingMinion.size(); ++slot) {
        const int minion = save.p_usingMinion[slot];
        const Ref<CharacterCell> cell = CharacterCells.at(slot + 1);
        if (minion == PlayerSaveData::EMPTY_MINION) cell->object->SetActive(false);
        else cell->SimpleInit(minion, /*_isHero=*/false, save.p_minionLevels.Get(minion), save.pl_playerLevel);
    }
    const std::vector<LevelManager::Ability>& chosen = LevelManager::instance->selectedAbilities;
    for (std::size_t i = 0; i < AbilityIcons.size(); ++i) {
        if (i < chosen.size()) AbilityIcons[i]->Init(chosen[i]);
        else AbilityIcons[i]->object->SetActive(false);
    }
}

void RaidBossInGameViewController::Conclude(bool isNewBest) {
    NewHighScoreObj->SetActive(isNewBest);
    CallLater(isNewBest ? 3 : 2.5f, [this] { ShowWayBack(); });
}

void RaidBossInGameViewController::ShowWayBack() {
    if (std::exchange(hasWayBack, true)) return;
    BackToTitleButtonObj->SetActive(true);
    back.Push(this, [this] { EndGameBackButtonOnClick(); });
}

void RaidBossInGameViewController::EndGameBackButtonOnClick() {
    back.Pop();
    BackToTitleButtonObj->SetActive(false);
    QuestManager::instance->BackToTitle();
}

void RaidBossInGameViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(RemainTimeText, TopScorePanel, ScoreText, CurrStarText, ScoreProgressBar, CurrStarMaxObj, CountDownText, CountDownTextAnim);
    FIELDS(GameEndViewObject, GameStatusTitleText, LevelTitleText, CharacterCells, AbilityIcons, GameEndScoreText, GameEndStarText,
           GameEndRemainTimeText, NewHighScoreObj, GameEndStarMaxObj, BackToTitleButtonObj);
    CALLS(EndGameBackButtonOnClick);
}

}  // namespace game
