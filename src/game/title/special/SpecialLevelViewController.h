#pragma once

#include "game/shell/screens/BackEntry.h"
#include "game/title/special/Countdown.h"

namespace game {

class DescendedLevel;
class LootCard;
class SpecialLevelDifficultyCell;
class SpecialLevelDungeonCell;
class SpecialLevelInfoData;
class UIHold;

// The tab of the special dungeons: their list, the stages of a boss loop, and the difficulties of one of them.
class SpecialLevelViewController : public Component {
public:
    enum Page { DUNGEON_PAGE, BOSS_LOOP_PAGE, DIFFICULTY_PAGE };

    static inline Ref<SpecialLevelViewController> instance;
    static constexpr int REFRESH_PRICE = 30;  // gems for a day's plays once more
    static constexpr int DAILY_DUNGEON_COUNT = 4;

    Ref<Text> TitleText;
    std::vector<Ref<ClipPlayer>> DungeonPageAnimation;  // by page; each has a Group beside it
    Ref<Text> AllDungeonRemainTimeText;
    Ref<Object> EventBottomIcon;  // optional
    Ref<Object> Dungeon_Container;
    std::vector<Ref<SpecialLevelDungeonCell>>
        dailyQuestCells;  // the daily ones, then one for each of moreQuestInfos; empty: all in the list
    Ref<Object> BossLoopDungeon_Container;
    Ref<Object> BossLoopEventInfo;
    Ref<Text> BossLoopRemainTimeText;
    Ref<Image> Difficulty_DungeonBanner;
    Ref<Text> Difficulty_RemainCountText;  // white while plays are left
    std::vector<Ref<SpecialLevelDifficultyCell>> difficultyCells;
    Ref<LootCard> lootCard;  // template

    OrderedMap<std::string, Ref<SpecialLevelDungeonCell>> dungeonCells;  // all, by LevelKey
    Ref<SpecialLevelDungeonCell> currSelectingCell;
    int currentDungeonPage = DUNGEON_PAGE;

    void Init();
    void UpdateText();
    void UpdateRemainTimer();  // the clock was read anew
    void DateChangeUpdateDailyQuest();

    // --- The lists ---
    void ShowDescendedLevels();  // those that are open, and no others
    void AddNewDescendedLevel(const std::shared_ptr<DescendedLevel>& dl);
    void AddNewBossLoopLevel(const std::shared_ptr<DescendedLevel>& dl);
    void RemoveDescendedLevel(const std::string& key);
    void SetUpBossLoopDungeonCells(const std::string& parentKey);
    void SortDungeonCells();
    void SortBossLoopCells();

    // --- From page to page. All are ignored while a page moves, but for a forced return. ---
    void DungeonCellOnClick(const Ref<SpecialLevelDungeonCell>& cell);
    void BossLoopParentCellOnClick(const Ref<SpecialLevelDungeonCell>& cell, const std::string& parentKey);
    void BossLoopChildCellOnClick(const Ref<SpecialLevelDungeonCell>& cell);
    void BackToDungeonView(bool forceImmediately);
    void SwitchDungeonPage(int index);

    // --- Difficulties and plays ---
    static void RemainCountTextSetUp(const Ref<Text>& text, const std::shared_ptr<SpecialLevelInfoData>& data);
    void SetUpDifficultyView();
    void UnlockDungeonDifficulty(const std::string& levelKey);
    void UpdateDifficultyCellAvailable();
    void DifficultyCellOnClick(const Ref<SpecialLevelDifficultyCell>& cell);
    void RefreshSpecialLevelPlayCount(const Ref<SpecialLevelDungeonCell>& cell);  // takes the gems
    void RefreshAllRemainCountText();

    void OnCreate() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    void ShowToday();  // which dungeons are open
    Routine SetUp();
    void SetUpDailyCells();
    void SetUpDailyCell(const Ref<SpecialLevelDungeonCell>& cell, const std::shared_ptr<SpecialLevelInfoData>& data);
    void SetUpOpenAllEvent();
    void CountOpenAllEvent(double seconds);
    void LoadCell(const std::shared_ptr<DescendedLevel>& dl, const Ref<Object>& list);

    Routine MovePages(int index);
    void ShowListAtOnce();
    void ArriveAt(int page);
    void MovePage(int page, const char* clip, float from, float speed);

    void SetUpDifficultyRows();
    void OfferAttempts();
    void ChooseLevel(int difficulty);

    Ref<SpecialLevelDungeonCell> cachedBossLoopParentCell;
    bool currentInBossLoop = false;  // the difficulties are those of a boss loop's stage
    bool isInited = false;
    int loadingCell = 0;
    Countdown allDungeonRemainTime;
    Routine pageSwitch;
    int enteredPage = DUNGEON_PAGE;  // that pageSwitch leads to
    std::shared_ptr<UIHold> pageHold;
    BackEntry bossLoopBack, difficultyBack;
};

}  // namespace game
