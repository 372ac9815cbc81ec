#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/motion/Tween.h"
#include "game/Prelude.h"
#include "game/run/ending/LootData.h"
#include "game/run/flow/RestartGameData.h"
#include "game/run/hud/MessageShowLocation.h"
#include "game/shell/screens/BackEntry.h"
#include "game/shell/screens/Holds.h"

namespace game {

class Boss;
class BossCursor;
class BossHPBar;
class Buff;
class Character;
class Enemy;
class GameEndViewController;
class InGameExpBar;
class InGameMessage;
class LimitEvent;
class MapItem;
class MinionReliveIcon;
class PeriodBonusEvent;
class PlayerReliveCountDownView;
class Room;
class SettingMenuViewController;
class TreasureMonsterLuckyDrawWheelView;

// Runs one run of a level. It exists only in the in-game scene, which tells the others that a run is in progress.
//
// Samples and tests of fights have one without a display: it keeps count, and leaves out what it has no widgets for.
class QuestManager : public Component, public RunProgress {
public:
    static inline Ref<QuestManager> instance;
    static constexpr int PLAYER_MAX_RELIVE_COUNT = 1;
    static constexpr int RELIVE_GEMS = 10;
    static constexpr float ESCAPE_TIME_CD = 30;  // seconds
    static constexpr float IN_GAME_REQUIRE_EXP_BASE = 85;
    static constexpr float IN_GAME_REQUIRE_EXP_INCREMENT = 32;
    static constexpr float IN_GAME_EXP_PER_LEVEL = 170;   // that the enemies of one map give together
    static constexpr float BASE_MINION_RELIVE_TIME = 10;  // seconds more for each earlier death, before the wait is halved
    static constexpr float BOSS_HP_PER_BAR_BASE = 2500;

    bool startsRun = false;  // loads the chosen or the stored level in its first frames

    // --- What units use of the scene ---
    Ref<Object> HPBarPrefab;  // template of a unit's bar
    Ref<Object> HPBarHeroPrefab;
    Ref<Object> HPViewContainer;  // parent of all bars
    Ref<Object> mainCanvas;       // its size turns places in the view into places of bars
    Ref<Object> DamageTextPrefab;
    std::vector<glm::vec4> DamageTextColors;  // by the side of the hit
    Ref<Object> coinContainer;                // parent of coins and loot

    // --- The display ---
    Ref<Object> NormalGamePlayUIContainer;  // what raids and trials don't show
    Ref<Object> DebugTextGO;
    Ref<Text> DropCardCount;
    Ref<InGameExpBar> expBar;
    Ref<Object> gameUpdateFreezeBlock;  // holds the input during a level-up
    Ref<BossHPBar> bossBar;
    Ref<Object> cursorPrefab;
    Ref<Object> cursorContainer;
    Ref<Object> MinionReliveIconPrefab;
    Ref<Object> MinionReliveIconContainer;
    Ref<Object> MessageCanvasTrans;  // parent of messages that stand in the world
    Ref<Rect> flagRoomNotice;
    Ref<Object> GameOverBlackScreen;

    // --- Pause ---
    Ref<Animator> GamePauseAnimator;  // the menu, with the states "On" and "Off"
    Ref<SettingMenuViewController> SettingMenu;
    Ref<Image> PauseMenuHomeButtonImage;
    std::vector<std::shared_ptr<Picture>> HomeButtonSprites;  // the second is for the first run, which only begins anew
    Ref<Image> EscapeBtnCDImage;
    Ref<Text> EscapeBtnCDText;
    Ref<Object> LeaveGamePopUp;

    void GamePause(bool isPause);
    void HidePauseMenu();          // at once
    void TeleportButtonOnClick();  // frees a party that is stuck
    void BackToTitleFromPause();   // asks first
    void CancelLeaveGame();
    void SkipButtonOnClick();  // for testers: ends the sub-level

    // --- Experience ---
    float InGameExpPerKill = 0;  // of an ordinary enemy on this map
    float uncalculatedExp = 0;   // earned, but not yet settled
    float currInGameRequireExp = IN_GAME_REQUIRE_EXP_BASE;
    int gainPlayerExp = 0;  // that the player gets at the end
    std::shared_ptr<PeriodBonusEvent> periodBonusEvent;

    static float RequiredInGameExp(int level);
    void AddKillCount(const Ref<Enemy>& enemy);
    void UpdateGameEndExp();

    // --- Coins and loot ---
    std::int64_t valuePerCoin = 0;  // on this map
    int droppedCardCount = 0;
    int droppedEqCount = 0;
    int currLevelKillAmount = 0;             // counted toward the map's owed drop
    int BonusCount = 1;                      // multiplies what the end screen gives
    int eventTokens = 0;                     // that it has given, without an advert's
    std::shared_ptr<LimitEvent> tokenEvent;  // whose they are; none: no event drops any

    bool CheckLevelFixedDrop();  // true once: the map owes a drop
    void AddInGameCoin(std::int64_t amount);
    void AddDroppedLoot(const LootData& lootData);
    void EatAllCoin();  // draws all to the leader, and settles the experience
    void EatAllCoinImmediately();
    void DoubleBonusCount();
    RunTakings Takings() const { return {inGameCoin, gainPlayerExp, eatenLoots, BonusCount}; }
    void SaveInGameCoin(int multiplier, bool showAds);

    // --- The wheel of a treasure monster ---
    std::string killedTreasureMonsterKey;  // of the wheel that is owed
    Ref<TreasureMonsterLuckyDrawWheelView> tmDrawWheelView;
    bool isDrawWheelLoading = false;  // until the wheel closes

    void ShowTreasureWheel(const std::string& wheelKey);

    // --- Rooms and messages ---
    Ref<Room> currBlockingRoom;  // holds the party
    int flagRoomCount = 0;       // spawners that the notice is about
    Ref<InGameMessage> igm;      // the last one

    void ShowFlagRoomNotice(int spawners);
    void HideFlagRoomNotice();  // one of them has fallen
    // `time` in seconds; 0: as long as it takes to read.
    void ShowInGameMessage(const std::string& i2Key, const glm::vec3& pos, const glm::vec3& offset, MessageShowLocation toLocation,
                           const Ref<Character>& character, float time);
    void ForceEndMessage();

    // --- Bosses ---
    bool isBossState = false;  // one is on display
    bool isLastBoss = false;   // no other follows it
    Ref<Boss> lastBoss;
    int bossHPBarCount = 1;  // that are left
    float bossHPPerBar = 0;
    float prevHPBarRequireAmount = 0;  // HP at the upper and the lower end of the current bar
    float nextHPBarRequireAmount = 0;
    float oldfill = 0;  // of the frame before: another fill now is a fresh hit
    OrderedMap<Ref<Enemy>, Ref<BossCursor>> bossCursors;

    void InitBoss(const Ref<Boss>& boss, bool isLastBoss);
    void IntroduceBoss(const Boss& boss);
    bool SetUpBossHPBar(bool init);  // without `init` a bar breaks; false: it is the last one
    void UpdateLastBossHP();
    float CurrentBossHPBarAmount() const;  // HP above the lower end of the current bar; 100 without a boss
    void BossHealHandle();
    void BossRecoverHPAnim();
    void DisplayBossBuff(const std::shared_ptr<Buff>& buff, float time);
    void RemoveBossBuff(const std::shared_ptr<Buff>& buff);
    void SetUpBossCursor(const Ref<Enemy>& enemy);
    void UpdateBossCursors();
    void ClearBossCursors(const Ref<Enemy>& enemy, bool instantHide);
    void StartRecordBossFightData(const Ref<Boss>& boss);

    // --- Minions that fell ---
    OrderedMap<int, std::pair<int, float>> minionReliveTime;   // deaths, and the game time of the revival
    OrderedMap<int, Ref<MinionReliveIcon>> minionReliveIcons;  // of those that wait now

    void MinionWaitRelive(int id);
    void CheckMinionRelive(bool forceReliveAll);
    void ClearMinionReliveCountDown();
    void PlayerFullHeal();

    // --- The stored run. It begins with the first pick: trials and the first run have none. ---
    std::optional<RestartGameData> restartData;
    bool lockUpdatePartyHP = false;  // the party's HP mean nothing just now

    void InitRestartData();
    void SaveRestartGameData(bool nextMap);
    void SetUpLoseRestartData();
    void UpdatePartyHP(bool forceUpdate);  // at most every 4 s, unless forced
    void SetLockUpdatePartyHP(bool isActive) { lockUpdatePartyHP = isActive; }
    void UpdateRaidBossHPRestartData(std::int64_t damage);
    bool LoadRestartGameData();  // false: it can't be used, and is gone

    // --- Defeat and end ---
    int playerReliveCount = 0;
    Ref<PlayerReliveCountDownView> playerReliveView;
    Ref<GameEndViewController> gameEndViewController;

    bool CanPlayerRelive() const { return playerReliveCount < PLAYER_MAX_RELIVE_COUNT; }
    void ShowRelivePopUp(bool afterAdvert = false);
    void PlayerRelive();  // for gems
    void PlayerReliveCore();
    void GameEndMenuDisplay(bool isWin);
    void EndWithoutMap();  // the next one can't be loaded
    void GrantRewards();   // once, whoever asks
    void BackToTitle();

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnPause(bool paused) override;
    void OnFocus(bool focused) override { isAway = !focused; }
    void Describe(Fields& f) override;

private:
    enum class Ending { NotYet, Begun, Recorded, Rewarded };

    // --- Start ---
    Routine StartTasks();
    Routine ShowLostRun();
    void Init();
    static bool HasLeaderFallen();
    void ShowDownload();
    void ApplyPeriodBonus();

    // --- Pause ---
    void OpenPauseMenu();
    void ClosePauseMenu();
    Routine ClosePauseView();
    void ShowEscapeCooldown();

    // --- Experience and coins ---
    void StartSettlement();
    Routine GetInGameExp();
    Routine SpinTreasureWheel();
    Routine LevelUp(float gained);
    std::vector<Ref<MapItem>> LyingItems() const;
    Routine EatAllCoinLoop();
    void ShowTakings();

    // --- Bosses ---
    void CountBossBars(int count);
    float BossBarFill() const;
    int BossBuffCount(const std::shared_ptr<Buff>& buff) const;
    Routine BossRecoverHPIEnumerator();
    Routine InGameExpBarDisplayAfterBoss();
    void UploadBossFight();

    // --- The stored run ---
    void ShowReliveIcon(int id);
    void TakePartyState(const Character& leader);
    void WriteRestartData();
    Routine UpdatePartyHPIEnumerator(bool waitsForPlay);
    void TakeOverStoredRun(const RestartGameData& stored);

    // --- End ---
    void RecordEnd(bool isWin);
    void OpenEndScreen(bool isWin);
    void EndLostRun();  // of an earlier process
    int AddEventToken(int multiplier);

    bool isPauseWanted = false;
    bool isAway = false;  // the window has no focus
    TimeHold pauseTime;
    Ending ending = Ending::NotYet;
    bool isWon = false;
    BackEntry pauseBack;
    double escapeCDTimer = 0;  // game time from which the party may be freed again
    double raidBossDamageUpdateTimer = 0;
    bool waitingForUpdatePartyHP = false;
    double startRecordFightTime = 0;
    std::string recodingBossKey;  // of the leaderboard; empty: the fight is not timed
    Sequence flagRoomNoticeSequence;
    Routine closePauseViewCoroutine;
    Routine getInGameExpCoroutine;
    Routine EatAllCoinCoroutine;
    Routine UpdatePartyHPCoroutine;
    Routine bossRefill;
    Routine expBarReturn;
};

}  // namespace game
