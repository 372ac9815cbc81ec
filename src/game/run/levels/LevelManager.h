#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/Prelude.h"
#include "game/shell/screens/Holds.h"

namespace game {

class AbilityScriptableObject;
class AdsCell;
class AngelBlessViewController;
class Buff;
class LevelDropRateScriptableObject;
class LevelInfoData;
class RadialSelectSkill;
class RandomSkillDatabase;
class Room;
class SelectAbilityCell;
enum class ApplyLevel;
struct RestartGameData;

// Which level is played, where the run stands in it, and the abilities that it offers. It exists during a run.
class LevelManager : public Component {
public:
    using Ability = std::shared_ptr<AbilityScriptableObject>;

    static inline Ref<LevelManager> instance;
    static constexpr int NIGHTMARE_EXTRA_LEVEL = 36;
    static constexpr int HELL_EXTRA_LEVEL = 96;
    static constexpr int WORLDEND_EXTRA_LEVEL = 248;
    static constexpr int RAID_BOSS_ABILITY_COUNT = 3;  // picks before the fight
    static constexpr int TRIAL_ABILITY_COUNT = 5;

    // --- The level ---
    int level = 0;            // act, or difficulty of a special level
    int subLevel = 0;         // from 0
    int calculatedLevel = 0;  // level number of this sub-level
    int baseEnemyLevel = 0;
    bool isLastLevel = false;  // the level's last sub-level
    bool isGoingToNextLevel = false;
    int triggerRoomCount = 0;                      // of this sub-level
    std::shared_ptr<LevelInfoData> currLevelData;  // none after LoadLevel: there is no such level
    std::shared_ptr<LevelDropRateScriptableObject> currDropRateData;
    std::vector<std::shared_ptr<Buff>> SubLevelEnemyBuffs;

    static std::optional<ApplyLevel> DifficultyTier();                  // none outside the acts of the world map
    static int ExtraLevels(const LevelInfoData& act, ApplyLevel tier);  // what a difficulty adds to an act's level numbers
    void LoadLevel(int level, int subLevel, bool isReload);
    void LoadLevel(const RestartGameData& data);
    void RecalculateCurrDropRateData(float dropRateBonus);
    Routine MoveNextLevel();  // to the next map, or to the win
    void LevelClear();
    void RestartGame();
    void UpdateLevelText();

    // --- Rare enemies ---
    int treasureEnemySpawnedIndex = 0;  // sub-level + 1 of the ordinary treasure monster, plus 100 times that of the event's
    int lastHealBuffLevel = -1;         // sub-level in which an elite last drew the healing ability

    bool CheckTreasureMonsterAvailable(float prob, bool eventTreasure);  // true also counts it as spawned
    int GetTreasureEnemySpawnedLevel(bool eventTreasure) const;          // -1: none yet
    void SaveTreasureEnemySpawnedLevel(bool eventTreasure);
    int GetHellAbailityIndex(bool enlarged);  // in ReferenceAssets::HellRandomAbility

    // --- Abilities ---
    std::shared_ptr<RandomSkillDatabase> abilityDatabase;
    std::vector<Ability> abilityPool;  // that can still be drawn
    std::vector<Ability> selectedAbilities;
    std::vector<int> selectedAbilityIndexes;        // where each stood in the pool when it was chosen
    OrderedMap<Ability, float> excludeAbilityRate;  // chance that it is still offered
    Ref<Room> selectAbilityRoom;                    // the bonus room whose choice is open
    Ref<AngelBlessViewController> AngelBlessView;

    void FillAbilityPool(int heroIndex);                          // with all that a hero can ever pick
    void InitAbilityPool(int heroIndex);                          // with what it can pick in this run
    std::vector<int> DrawAbilities(int count, bool fairy) const;  // places in the pool
    std::vector<std::shared_ptr<Picture>> AbilityIcons() const;   // of the pool, then of those chosen
    void DisplayAbilitySelectView(bool fairy);
    void RerollAbility();
    void SelectAbility(int index);
    void SelectAbility(const Ability& ability);  // for testers
    void ApplyAbility(int index, bool apply);    // without `apply` it is only counted as chosen
    static void GiveToLeader(const Ability& ability);
    void ApplySelectedAbilityHandle(Ability ability, int index);
    void RemoveMuiltSkill(const Ability& ability);  // that equipment gives
    void LoadRestartGameAbilities(bool apply);
    void ReApplyHeroAbilities();
    void ShowAngelBlessUI();
    Routine TakeLateBlessing(Ability ability);  // of an angel who has gone, once no other choice is open
    void ResumeAfterChoice();
    void UnblockUsingSkill();  // a moment later, so that the pick is no tap

    // --- The display ---
    Ref<Text> levelText;
    Ref<Object> SelectAbilityView;  // active while the choice is open
    Ref<RadialSelectSkill> radialSelectSkill;
    std::vector<Ref<SelectAbilityCell>> selectAbilityCells;
    Ref<AdsCell> rerollAdsCell;
    Ref<Object> abilityEffectTextGO;  // what the card does that somebody points at
    Ref<Text> abilityEffectBlockText;
    Ref<Rect> abilityDescriptionRect;  // the same of the last pick
    Ref<ClipPlayer> abilityDescriptionAnim;
    Ref<Text> abilityDescriptionBlockText;

    void ShowAbilityDescriptionBlock(int index);
    void HideAbilityDescriptionBlock();

    // --- The pause menu ---
    Ref<Object> pauseMenuRaidBossPanel;
    Ref<Text> pauseMenuRaidBossTimeText;
    Ref<Text> pauseMenuRaidBossDamageText;
    Ref<Text> pauseMenuRaidBossStarText;
    Ref<Object> PauseMenuTeleportButton;
    Ref<Object> PauseMenuRestartButton;
    Ref<Object> pauseMenuAbilityContainer;
    Ref<Object> AbilityIconPrefab;
    Ref<Text> pauseMenuDescriptionText;

    void GenerateAbilityIconInPauseView(const Ability& ability);
    void ShowAbilityDescriptionInPauseMenu(const Ability& ability);
    void HideAbilityDescriptionInPauseMenu();

    // --- For testers ---
    Ref<Object> debugShowAllAbilitiesBtn;
    Ref<Object> debugShowAllAbilitiesView;
    Ref<Object> debugShowAllAbilitiesContainer;
    Ref<Object> debugAbilityBtnPrefab;

    void DebugShowAllAbilities();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    // --- The level ---
    void SetUpFirstRun(bool isReload);
    void SetUpTrial();
    void SetUpCurrLevelData();
    void ChooseDropTable();
    void SetUpRaid();
    void SetUpDataAfterCalculateLevel();
    void EnterSubLevel();
    void CalculateEnemyLevel();
    void GetCurrentSubLevelBuffs();
    bool IsBeyondProgress() const;
    void RecordFirstClear();
    void Win();

    // --- Abilities ---
    void RollAbility(bool reroll, bool fairy);
    Routine AllowReroll(bool reroll);
    bool CheckForExcludeAbility(const Ability& ability) const;  // true: not this time
    void ExclusiveAbilities(const AbilityScriptableObject& ability);
    void RemoveWhatIsIdleHere();
    void RemoveFromPool(const std::string& name);
    int PicksInARow() const;
    void ShowPickCount();
    void AbilityDescriptionAnimation(const AbilityScriptableObject& ability);
    void FinishChoice();
    Routine UnblockLater();

    TimeHold choiceTime;
    Routine rerollDelay;
    Routine unblocking;
};

}  // namespace game
