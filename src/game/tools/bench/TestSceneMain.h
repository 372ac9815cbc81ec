#pragma once

#include "game/Prelude.h"

namespace game {

class ActionManager;
class ActionSituation;
class BuffScriptableObject;
class Character;
class CharactorAction;
class Equipment;
class LevelInfoData;

// An item for the hero under test.
struct EquipmentQuickSet {
    int _dataTreeID = 0, _rare = 0, _level = 0;

    std::shared_ptr<Equipment> ToEquipment() const;
    void Describe(Fields& f);
};

// The bench for units: a party, and the enemies and dummies that its scene holds. No player's way leads here.
// It sets what differs from a run: skills are free, nothing drops, and the leader's death ends nothing.
class TestSceneMain : public Component {
public:
    static inline Ref<TestSceneMain> instance;

    Ref<Object> hero;  // template; none: only what the scene holds
    std::vector<Ref<Object>> minions;
    Ref<Object> spawnPosition;
    std::vector<EquipmentQuickSet> equippings;
    std::vector<std::shared_ptr<BuffScriptableObject>> testBuffs;  // for the party
    std::shared_ptr<LevelInfoData> level;                          // whose music and loot a fallen boss asks for
    int heroStartingLevel = 1;
    int minionStartingLevel = 1;
    int enemyStartingLevel = 1;
    Ref<Character> tester;  // the hero that was made

    std::vector<Ref<Character>> dummies;
    float dummyHP = 1e6f;
    Ref<Particles> dummyImmunePS;
    bool startCalculateDamage = false;
    double startCalculateTime = 0;  // game time

    Ref<Text> CDTrackingText;
    std::vector<Ref<CharactorAction>> cdTrackingActions;
    OrderedMap<Ref<ActionManager>, std::vector<std::shared_ptr<ActionSituation>>> trackingSituations;

    void StartCalculateDamage();  // the first two dummies are whole again
    void MaxLevel();              // of all that the hero wears
    void CDTrackingInit();
    void CDTrackingUpdate() {}

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    Ref<Character> Spawn(const Ref<Object>& original) const;
    void SetUpTester();
    void PutIntoPlay(const Ref<Character>& unit) const;
};

}  // namespace game
