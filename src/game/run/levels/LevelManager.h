#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

class AbilityScriptableObject;
class Buff;
class LevelDropRateScriptableObject;
class LevelInfoData;

// Which level is played, and where the run stands in it. It exists during a run.
class LevelManager : public Component {
public:
    static inline Ref<LevelManager> instance;

    int level = 0;            // act, or difficulty of a special level
    int subLevel = 0;         // from 0
    int calculatedLevel = 0;  // level number of this sub-level
    int baseEnemyLevel = 0;
    bool isLastLevel = false;  // the level's last sub-level
    bool isGoingToNextLevel = false;
    int triggerRoomCount = 0;
    int treasureEnemySpawnedIndex = 0;
    std::shared_ptr<LevelInfoData> currLevelData;
    std::shared_ptr<LevelDropRateScriptableObject> currDropRateData;
    std::vector<std::shared_ptr<Buff>> SubLevelEnemyBuffs;

    // --- Abilities ---
    Ref<Object> SelectAbilityView;  // active while the choice is open
    std::vector<std::shared_ptr<AbilityScriptableObject>> selectedAbilities;
    void DisplayAbilitySelectView(bool fairy);
    void SelectAbility(const std::shared_ptr<AbilityScriptableObject>& ability);
    void RerollAbility();
    void InitAbilityPool(int heroIndex);
    void ReApplyHeroAbilities();
    void LoadRestartGameAbilities(bool apply);
    void RemoveMuiltSkill(const std::shared_ptr<AbilityScriptableObject>& ability);
    int GetHellAbailityIndex(bool enlarged);

    // --- Levels ---
    void LoadLevel(int level, int subLevel, bool isReload);
    Routine MoveNextLevel();
    void LevelClear();
    void RecalculateCurrDropRateData(float dropRateBonus);
    bool CheckTreasureMonsterAvailable(float prob, bool eventTreasure);

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
