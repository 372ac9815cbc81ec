// The boss on display: its bars, the arrow to it, and the time that its fight takes.
#include "game/run/flow/QuestManager.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/enemies/Boss.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/run/camera/CameraController.h"
#include "game/run/flow/RunState.h"
#include "game/run/hud/BossCursor.h"
#include "game/run/hud/BossHPBar.h"
#include "game/run/hud/InGameExpBar.h"
#include "game/run/levels/LevelManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

namespace {

int FullBarCount(Boss& boss) {
    constexpr int MOST = 4;
    return std::clamp(RoundToInt(boss.Final(BuffType::MaxHP) / QuestManager::BOSS_HP_PER_BAR_BASE), 1, MOST);
}

std::string BossNameTerm(int id) { return "BossName_" + ToText(id); }

// Forms of one boss may share the name of another row.
int NameIDOf(const Boss& boss) {
    const auto& row = EnemyGenerateManager::instance->enemyDatabase->datas[boss.ID];
    return row && row->sameNameID > 0 ? row->sameNameID : boss.ID;
}

std::string StageOfRecords() {
    const std::string act = "MainStage-" + ToText(LevelManager::instance->level + 1);
    switch (RunState::Mode()) {
        case GameMode::NormalLevel: return act;
        case GameMode::NightmareLevel: return act + "-Nightmare";
        case GameMode::HellLevel: return act + "-Hell";
        case GameMode::WorldEndLevel: return act + "-WorldEnd";
        default: return LevelManager::instance->currLevelData->key;
    }
}

}  // namespace

void QuestManager::InitBoss(const Ref<Boss>& boss, bool isLast) {
    const bool follows = isBossState || bossRefill;
    StopRoutine(bossRefill);
    isBossState = true;
    isLastBoss = isLast;
    lastBoss = boss;
    if (bossBar) {
        StopRoutine(expBarReturn);
        if (follows) {
            bossBar->ChangeForm(Translations::Get(BossNameTerm(boss->ID)));
        } else if (!RunState::IsRaid()) {
            bossBar->Open(Translations::Get(BossNameTerm(NameIDOf(*boss))));
            expBar->FadeOut();
            IntroduceBoss(*boss);
        }
        CameraController::instance->SetZoomOutEffect(boss->zooming, 0.1f);
        AudioManager::instance->PlayBossMusic(boss->object->name);
    }
    SetUpBossHPBar(/*init=*/true);
    SetUpBossCursor(boss);
}

// The camera shows it for a moment, and it says how it fights.
void QuestManager::IntroduceBoss(const Boss& boss) {
    constexpr float GLANCE = 2, READING = 3.5f;  // seconds
    CameraController::instance->GlanceAt(boss.object->Position(), GLANCE);
    const std::string line = "BossLine_" + ToText(boss.ID);
    if (Translations::Has(line))
        ShowInGameMessage(line, glm::vec3(0), glm::vec3(0), MessageShowLocation::MainCanvasBottomCenter, nullptr, READING);
}

// --- Its bars ---

void QuestManager::CountBossBars(int count) {
    bossHPBarCount = count;
    prevHPBarRequireAmount = bossHPPerBar * static_cast<float>(count);
    nextHPBarRequireAmount = prevHPBarRequireAmount - bossHPPerBar;
}

bool QuestManager::SetUpBossHPBar(bool init) {
    if (init) {
        const int count = FullBarCount(*lastBoss);
        bossHPPerBar = lastBoss->Final(BuffType::MaxHP) / static_cast<float>(count);
        CountBossBars(count);
        if (bossBar) bossBar->ShowShields(lastBoss->HPLock ? count - 1 : 0);
    } else {
        if (bossHPBarCount == 1) return false;
        CountBossBars(bossHPBarCount - 1);
        if (lastBoss->HPLock) {
            if (bossBar) bossBar->BreakShield(bossHPBarCount - 1);
            if (lastBoss->actionManager) lastBoss->actionManager->OnHPBarBreak();
            lastBoss->HPBarImmuning = true;
            lastBoss->HPBarBreakImmuneTimer = lastBoss->HPBarBreakImmuneTime;
        }
    }
    if (bossBar) bossBar->BeginBar(bossHPBarCount);
    return true;
}

float QuestManager::CurrentBossHPBarAmount() const { return lastBoss ? lastBoss->HP - nextHPBarRequireAmount : 100; }

float QuestManager::BossBarFill() const { return CurrentBossHPBarAmount() / bossHPPerBar; }

void QuestManager::UpdateLastBossHP() {
    if (lastBoss->HP < nextHPBarRequireAmount && !SetUpBossHPBar(/*init=*/false)) return;
    const float fill = BossBarFill();
    if (bossBar) bossBar->ShowFill(fill, /*isFreshHit=*/fill != oldfill);
    oldfill = fill;
}

void QuestManager::BossHealHandle() {
    if (!isBossState || !lastBoss) return;
    const int before = bossHPBarCount;
    while (lastBoss->HP > prevHPBarRequireAmount && bossHPBarCount < FullBarCount(*lastBoss)) CountBossBars(bossHPBarCount + 1);
    if (!bossBar) return;
    if (bossHPBarCount != before) bossBar->ShowCount(bossHPBarCount);
    bossBar->ShowHeal(BossBarFill(), /*isNewBar=*/bossHPBarCount != before);
}

void QuestManager::BossRecoverHPAnim() {
    if (!lastBoss) return;
    StopRoutine(bossRefill);
    bossRefill = StartRoutine(BossRecoverHPIEnumerator());
}

// The bars fill one after the other, whatever the boss's HP do meanwhile.
Routine QuestManager::BossRecoverHPIEnumerator() {
    constexpr int STEPS = 20;
    int shown = bossHPBarCount;
    CountBossBars(FullBarCount(*lastBoss));
    if (!bossBar) co_return;
    isBossState = false;
    for (; shown <= bossHPBarCount; ++shown) {
        for (int step = 0; step < STEPS && bossBar->Raise(1.f / STEPS); ++step) co_await Seconds(0.03);
        if (shown < bossHPBarCount) bossBar->BeginRefill(shown + 1);
    }
    isBossState = lastBoss && !(lastBoss->isDying && isLastBoss);
}

// --- Its buffs ---

int QuestManager::BossBuffCount(const std::shared_ptr<Buff>& buff) const {
    return lastBoss ? static_cast<int>(std::ranges::count(lastBoss->buffs, buff)) : 0;
}

void QuestManager::DisplayBossBuff(const std::shared_ptr<Buff>& buff, float time) {
    if (bossBar) bossBar->ShowBuff(buff, time, BossBuffCount(buff));
}

void QuestManager::RemoveBossBuff(const std::shared_ptr<Buff>& buff) {
    if (!bossBar) return;
    if (const int count = BossBuffCount(buff); count > 1) bossBar->ShowBuff(buff, 0, count);
    else bossBar->HideBuff(buff);
}

// --- The arrows to bosses beyond the screen ---

void QuestManager::SetUpBossCursor(const Ref<Enemy>& enemy) {
    const Ref<Boss> boss = enemy.As<Boss>();
    if (!boss || boss->HideCursor || !cursorPrefab || bossCursors.contains(enemy)) return;
    const Ref<BossCursor> cursor = PoolingManager::instance->GetGameObject(cursorPrefab, cursorContainer)->GetComponent<BossCursor>();
    cursor->boss = enemy->object;
    bossCursors[enemy] = cursor;
    cursor->UpdateCursor();
}

void QuestManager::UpdateBossCursors() {
    for (const auto& [enemy, cursor] : bossCursors) cursor->UpdateCursor();
}

// --- Its end ---

void QuestManager::ClearBossCursors(const Ref<Enemy>& enemy, bool instantHide) {
    if (const Ref<BossCursor> cursor = bossCursors.Get(enemy)) PoolingManager::instance->HideGameObject(cursor->object);
    bossCursors.erase(enemy);
    if (!bossBar || !enemy.As<Boss>() || enemy != lastBoss) return;  // an earlier form may go when the next one is there
    bossBar->Empty();
    if (!isLastBoss) return bossBar->EndForm();
    bossBar->Close(instantHide);
    if (LevelManager::instance->isLastLevel) uncalculatedExp = 0;
    else if (!expBarReturn && bossBar->object->Active()) expBarReturn = StartRoutine(InGameExpBarDisplayAfterBoss());
    UploadBossFight();
}

// The map counts as empty only when the bar is back that the boss's experience goes to.
Routine QuestManager::InGameExpBarDisplayAfterBoss() {
    EnemyGenerateManager::instance->isCheckingEmptyEnemy = false;
    co_await Seconds(1.5);
    bossBar->object->SetActive(false);
    if (!RunState::IsFirstRun()) expBar->FadeIn();
    co_await Seconds(InGameExpBar::FADE_SECONDS);
    EnemyGenerateManager::instance->isCheckingEmptyEnemy = true;
}

void QuestManager::StartRecordBossFightData(const Ref<Boss>& boss) {
    if (!LevelManager::instance) return;
    startRecordFightTime = Time::now;
    recodingBossKey = Format("BossFightRecord/{0}/{1}", StageOfRecords(), Translations::Get(BossNameTerm(boss->ID), "English"));
}

void QuestManager::UploadBossFight() {
    const std::string key = std::exchange(recodingBossKey, {});
    if (key.empty() || lastBoss->HP > 0) return;  // a boss that was only taken off the map is no record
    const auto milliseconds = static_cast<std::int64_t>((Time::now - startRecordFightTime) * 1000);
    RankingEventManager::UploadRecord(milliseconds, RankingEvent::EventType::RaidBoss, key, [](bool) {}, /*levelDifficulty=*/-1);
}

}  // namespace game
