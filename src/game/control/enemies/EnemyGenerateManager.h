#pragma once

#include "game/Prelude.h"

namespace game {

class AbilityScriptableObject;
class BasicAI;
class Character;
class Enemy;
class EnemyDatabase;
class EnemyGroup;

// All enemies of the run: puts them into play, updates them, and lets them think in turns.
class EnemyGenerateManager : public Component {
public:
    static inline Ref<EnemyGenerateManager> instance;
    static constexpr int GENERATE_MASK = 1 << 8 | 1 << 9 | 1 << 14 | 1 << 18;  // layers that block a spawn point

    std::vector<Ref<EnemyGroup>> enemyGroups;
    std::shared_ptr<EnemyDatabase> enemyDatabase;
    std::vector<std::shared_ptr<AbilityScriptableObject>> enemyApplyAbilities;  // of the map, for each that comes
    bool isEnemyPause = false;                                                  // a developer's switch
    bool isCheckingEmptyEnemy = false;                                          // the room waits for its last enemy

    // Puts a placed enemy into play. `room`: the room or spawner that sent it.
    void NewEnemyInit(const Ref<Enemy>& enemy, const Ref<Component>& room, bool treasureEnemyCheckAvailable);
    Ref<Enemy> SummonNewEnemy(const glm::vec3& pos, const Ref<Object>& original, bool elite);  // it drops nothing
    // For treasure enemies, which count only from when they show themselves. False: it counted already.
    bool AddGroupOf(const Character& enemy);
    void ForceRemoveEnemies();  // without drops or kills
    void StopAllSnake();        // at a defeat: they stand and can't be hurt
    void RestartAllSnake();
    static void ApplySubLevelBuff(const Ref<Character>& enemy);
    static bool IsAvailablePoint(const glm::vec3& pos, const glm::vec3& forward);

    // With many of them there are fewer shakes and slower texts.
    static int GroupCount() { return instance ? static_cast<int>(instance->enemyGroups.size()) : 0; }

    // --- Thinking: in every frame, a fifth of them at a time, or a fifteenth ---
    using Trees = std::vector<Ref<BehaviourTree>>;
    Trees AIPerFrame, AINormal, AILow;
    void Schedule(BasicAI& ai);  // by its priority; it thinks once at once
    void ClearAIList();

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    void JoinNewGroup(const Ref<Enemy>& enemy, const Ref<Component>& room);
    Routine ThinkInTurns();

    std::size_t lowIndex = 0, normalIndex = 0;  // whose turn is next
};

}  // namespace game
