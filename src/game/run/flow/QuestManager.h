#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "game/Prelude.h"
#include "game/run/ending/LootData.h"
#include "game/run/flow/RestartGameData.h"

namespace game {

class Boss;
class Buff;
class Enemy;
class GameEndViewController;
class MinionReliveIcon;
class PeriodBonusEvent;
class PlayerReliveCountDownView;
class Room;
class TreasureMonsterLuckyDrawWheelView;

// Runs one run of a level. It exists only in the in-game scene, which tells the others that a run is in progress.
class QuestManager : public Component {
public:
    static inline Ref<QuestManager> instance;
    static constexpr int PLAYER_MAX_RELIVE_COUNT = 1;

    // --- The scene's parts ---
    Ref<Object> HPBarPrefab;  // template of a unit's bar
    Ref<Object> HPBarHeroPrefab;
    Ref<Object> HPViewContainer;  // parent of all bars
    Ref<Object> mainCanvas;       // its size turns places in the view into places of bars
    Ref<Object> DamageTextPrefab;
    std::vector<glm::vec4> DamageTextColors;  // by the side of the hit
    Ref<Object> coinContainer;                // parent of coins and loot

    // --- The run ---
    RestartGameData restartData;
    int playerReliveCount = 0;
    int BonusCount = 1;  // multiplies what the end screen gives
    std::int64_t inGameCoin = 0;
    std::int64_t valuePerCoin = 0;
    int gainPlayerExp = 0;
    std::vector<LootData> eatenLoots;
    std::vector<int> tagEnemyKillCounts;  // by EnemyScriptData::Tag
    int droppedCardCount = 0;
    int droppedEqCount = 0;
    std::string killedTreasureMonsterKey;  // of the wheel that is owed
    Ref<Room> currBlockingRoom;            // holds the party
    Ref<GameEndViewController> gameEndViewController;
    Ref<PlayerReliveCountDownView> playerReliveView;
    Ref<TreasureMonsterLuckyDrawWheelView> tmDrawWheelView;
    bool isDrawWheelLoading = false;
    std::shared_ptr<PeriodBonusEvent> periodBonusEvent;

    // --- Progress ---
    float InGameExpPerKill = 0;   // of an ordinary enemy on this map
    float uncalculatedExp = 0;    // earned, but not yet settled
    int currLevelKillAmount = 0;  // counted toward the map's owed drop
    void AddKillCount(const Ref<Enemy>& enemy);
    bool CheckLevelFixedDrop();  // true once: the room owes a drop
    void AddInGameCoin(std::int64_t amount);
    void AddDroppedLoot(const LootData& lootData);
    void EatAllCoin();
    void EatAllCoinImmediately();
    void DoubleBonusCount();
    void SaveInGameCoin(int multiplier, bool showAds);
    void UpdateGameEndExp();

    // --- Bosses ---
    bool isBossState = false;
    bool isLastBoss = false;
    Ref<Boss> lastBoss;
    float oldfill = 0;
    void InitBoss(const Ref<Boss>& boss, bool isLastBoss);
    void SetUpBossCursor(const Ref<Enemy>& enemy);
    void ClearBossCursors(const Ref<Enemy>& enemy, bool instantHide);
    float CurrentBossHPBarAmount() const;  // HP above the lower bound of the current bar; 100 without a boss
    void BossHealHandle();
    void BossRecoverHPAnim();
    void DisplayBossBuff(const std::shared_ptr<Buff>& buff, float time);
    void RemoveBossBuff(const std::shared_ptr<Buff>& buff);
    void StartRecordBossFightData(const Ref<Boss>& boss);
    void HideFlagRoomNotice();

    // --- The party ---
    OrderedMap<int, std::pair<int, float>> minionReliveTime;   // deaths, and the game time of the revival
    OrderedMap<int, Ref<MinionReliveIcon>> minionReliveIcons;  // of those that wait now
    void MinionWaitRelive(int id);
    void CheckMinionRelive(bool forceReliveAll);
    void ClearMinionReliveCountDown();
    void PlayerFullHeal();
    void UpdatePartyHP(bool forceUpdate);  // into the restart data
    bool lockUpdatePartyHP = false;        // meanwhile that waits
    bool CanPlayerRelive() const { return playerReliveCount <= 0; }
    void ShowRelivePopUp();
    void PlayerRelive();
    void PlayerReliveCore();

    // --- Its end ---
    void SetUpLoseRestartData();
    void UpdateRaidBossHPRestartData(std::int64_t damage);
    void GameEndMenuDisplay(bool isWin);
    void GamePause(bool isPause);
    void BackToTitle();
    void ShowTreasureWheel(const std::string& wheelKey);

    void OnCreate() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
