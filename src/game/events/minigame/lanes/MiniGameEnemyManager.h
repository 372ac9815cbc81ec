#pragma once

#include "game/Prelude.h"

namespace game {

class MiniGameEnemy;

// The mini-game's queue. Its order tells who is in front, and each one's lane which tap strikes him. Its children are the enemies.
class MiniGameEnemyManager : public Component {
public:
    static inline Ref<MiniGameEnemyManager> instance;
    enum Kind { SPIDER, SHELLED, DRAGON };  // a difficulty has those up to its own number

    struct MiniGameEnemyType {
        Ref<Object> Prefab;
        int Score = 0;                        // below 0 for the dragon
        std::vector<float> SpawnProbability;  // by difficulty

        void Describe(Fields& f);
    };

    std::vector<MiniGameEnemyType> MiniGameEnemyTypes;  // by Kind
    std::vector<Ref<Object>> EscapeExit;                // by lane
    std::vector<Ref<Object>> SpawnPoints;               // left and right of each row, from the front; newcomers enter at the last
    float MinThrowAngle = 30, MaxThrowAngle = 60;       // degrees

    std::vector<Ref<MiniGameEnemy>> currEnemies;  // from the front
    int MaxEnemyAmount = 5;
    int difficulty = 0;

    const Ref<MiniGameEnemy>& Front() const { return currEnemies.at(0); }
    glm::vec3 SlotOf(int row, int lane) const;
    Kind KindFor(float chance, bool canSummonDragon) const;  // `chance` from 0 to 1

    void StartGameSummon();  // the front one is hidden: he holds the place that the others move up to when play begins
    void SummonNewEnemy();
    void MoveEnemies(float speed);                      // rows a second
    void RemoveCurrentEnemy(float velocityMultiplier);  // and throws him, unless he runs away
    void SetAnimationPace(float pace);
    void ClearAllEnemies();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    Ref<MiniGameEnemy> Summon(Kind kind);
    void Place(const Ref<MiniGameEnemy>& enemy, int row);

    std::array<glm::quat, 2> InitRotation{};  // by lane: along it, towards the hero
};

}  // namespace game
