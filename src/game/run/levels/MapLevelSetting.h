#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/Prelude.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/data/tables/SpecialLevelInfoData.h"
#include "game/run/levels/GameMode.h"
#include "game/run/levels/LevelReward.h"

namespace game {

class LimitEventBase;
class RaidBossEvent;

// The levels of every game mode, and which of them the player has chosen. One for the whole application.
class MapLevelSetting : public Component {
public:
    using GameMode = game::GameMode;
    // A dungeon that is open on some days of the week, Sunday first.
    struct LevelInfos {
        std::shared_ptr<SpecialLevelInfoData> infoData;
        std::array<bool, 7> avaliableDays{};

        void Describe(Fields& f);
    };
    using DescendedLevels = OrderedMap<std::string, std::shared_ptr<DescendedLevel>>;

    static inline Ref<MapLevelSetting> instance;
    static constexpr int NIGHTMARE_EXTRA_INDEX = 4;
    static inline int NIGHTMARE_UNLOCK_LEVEL = 0;  // level numbers that open the difficulties
    static inline int HELL_UNLOCK_LEVEL = 0;
    static inline int WORLDEND_UNLOCK_LEVEL = 0;

    // --- Levels ---
    std::vector<std::shared_ptr<LevelInfoData>> levelInfos;              // acts of the world map
    std::vector<std::shared_ptr<SpecialLevelInfoData>> dailyQuestInfos;  // by day of the week, Sunday first
    std::vector<LevelInfos> moreQuestInfos;
    DescendedLevels descendedLevels;                                                // by key of their level data
    OrderedMap<std::string, std::shared_ptr<SpecialLevelInfoData>> raidBossLevels;  // by event
    std::vector<GameModeReward> rewardsData;                                        // by difficulty
    OrderedMap<std::string, std::vector<int>> LockedDungeonRecord;                  // by dungeon; -d: d is locked
    bool DescendedLevelInited = false;
    int gameMaxLevel = 0;  // levels of the whole world map

    // --- Choice ---
    int landmarkIndex = 0;                // act that the world map shows
    std::array<int, 4> shownActs{};       // and showed last, by difficulty; -1: none yet
    int selectedLevelIndex = 0;           // act, difficulty or trial hero
    std::string selectedDungeonLevelKey;  // of a special dungeon or a raid boss
    int selectedBuiltLevelIndex = 0;
    int displayingModeIndex = 0;  // difficulty that the world map shows: 0 normal to 3 world end
    int specialDungeonButtonIndex = 0;

    void Init();                 // once the save is there
    void ReadDescendedLevels();  // at the start, and again by the title
    void LoadMissingDungeons();  // which have failed to load
    void DescendedLevelHandle(const DescendedLevels& levels);
    void CheckRestartData();
    void RestartWaitForRaidBossDataFinishHandle();
    void InitRaidBossLevel(const std::shared_ptr<RaidBossEvent>& event);
    void UnlockDungeon(const std::shared_ptr<LimitEventBase>& event);
    void LockDungeon(const std::string& key);  // as it is without events
    void CheckDescendedLevelsTime();           // which of them are open now

    // --- Answers ---
    glm::ivec2 GetLevelFromInt(int level);  // x the act, y the level in it
    bool IsLevelMaxLevel(int level);
    int GetDisplayMaxLevelLandmark();
    int CurrLevelMaxCount(bool titleViewPreview, int specificMode) const;  // sub-levels; mode below 0: the current one
    const LevelReward& GetLevelReward(int level) const;
    GameMode GetDisplayingGameMode() const;
    std::shared_ptr<SpecialLevelInfoData> Dungeon(GameMode mode) const;  // the chosen one; none in modes without any
    // A dungeon's key in the save's clearedDescendedDungeons.
    std::string ClearedKey(const std::string& dungeon) const;
    // The chosen level's data in a mode; none when the choice names nothing.
    std::shared_ptr<LevelInfoData> LevelData(GameMode mode, int level) const;

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    bool UseRestartData();
    int DisplayedProgress() const;
    void LoadDescendedLevel(const std::shared_ptr<DescendedLevel>& level);
    void DescendedLevelInitFinishHandle();
    Routine FollowDescendedLevels();
    std::optional<DateTime> NextDescendedChange() const;
    void ShowDescendedLevels();

    int pendingDescended = 0;
    int waitingRaidBossDataCount = 0;
    bool isDungeonMissing = false;  // one has failed to load
    bool isRestartDataChecked = false;
    bool areRaidLevelsKnown = false;
    bool cachedIsBossLevel = false;
    Routine dungeonWatch;
};

}  // namespace game
