#pragma once

#include <cstdint>
#include <vector>

#include "game/Prelude.h"
#include "game/run/rooms/InGameTutorial.h"

namespace game {

class Enemy;
class Hero;
class TrapTrigger;

// The hero whose collider it is; none for minions and all others.
Ref<Hero> LeaderOf(const Collider& collider);
void SetAllActive(const std::vector<Ref<Object>>& objects, bool active);  // of those that are there

// A trigger volume of a map that wakes once, when the leading hero walks in. A stored run knows cleared ones by their position.
class Room : public Component {
public:
    static constexpr int HERO_WITH_MARKS = 8;  // leaves marks and bombs on the map, which must not stay behind a door

    bool isTriggered = false;  // also: it was cleared before the run was resumed
    bool triggerLocked = false;
    std::vector<Ref<Object>> clearAppearGameObjects;  // hidden until it is cleared
    InGameTutorial onTriggerTutorial, onClearTutorial;
    bool hasTriggerTutorial = false;
    bool hasClearTutorial = false;

    virtual void Init();
    virtual void TriggerRoom();
    virtual void CheckRoomClear() {}
    virtual void CheckRoomClear(int /*id*/) {}
    virtual void RoomClear();
    virtual void AllRoomClear();

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Describe(Fields& f) override;

protected:
    bool IsRecordedAsCleared() const;
    void RecordAsCleared() const;

private:
    Routine TriggerWhenPlaying();

    Routine pendingTrigger;
};

// Closes its doors and sends its waves, one after the other.
class EnemySpawnRoom : public Room {
public:
    std::vector<Ref<ClipPlayer>> BlockDoorAnims;  // doors that close by "BridgeDisable" and open by "BridgeEnable"
    std::vector<Ref<Object>> ScaleDoors;          // doors that grow and shrink
    std::vector<Ref<Object>> waves;               // each holds its enemies
    bool clearOtherEnemy = false;                 // as the doors close

    int currWave = 0;
    bool isTreasureEnemyTrigger = false;  // a wave holds a treasure monster
    bool allClear = false;
    bool ignoreTracking = false;  // the current wave is a lone treasure monster

    bool IsLastWave() const { return currWave + 1 == static_cast<int>(waves.size()); }
    bool IsAllClear() const { return allClear; }
    bool IsTreasureEnemyTrigger() const { return isTreasureEnemyTrigger; }
    bool HasDoors() const { return !BlockDoorAnims.empty() || !ScaleDoors.empty(); }
    int EnemyAmount() const { return static_cast<int>(ActiveEnemies().size()); }

    void GenerateEnemies();  // of the current wave
    void LastBossFalls();    // some time before the room is cleared
    void AllEnemyDropLoot();

    void Init() override;
    void TriggerRoom() override;
    using Room::CheckRoomClear;
    void CheckRoomClear() override;
    void RoomClear() override;
    void Describe(Fields& f) override;

private:
    std::vector<Ref<Enemy>> ActiveEnemies() const;
    void ShutPartyIn();
    void MoveDoors(bool closed);
    Routine BringFollowers();
    static void BringWhoIsOutside();
    Routine ClearWhenEmpty();
    Routine RecordVictory();

    Routine pendingCheck;
};

// Offers an ability or a blessing, and is gone afterwards.
class BonusRoom : public Room {
public:
    enum class RoomType { FairyRoom, Angel, Devil };  // a devil has nothing to offer

    RoomType roomType = RoomType::FairyRoom;
    float appearChanceRate = 1;       // that it is there in a run
    Ref<Particles> m_particleSystem;  // plays before the choice opens; may be none

    void OpenSelectView();

    void Init() override;
    void TriggerRoom() override;
    void RoomClear() override;
    void Describe(Fields& f) override;

private:
    Routine OpenAfterEffect();
};

// A room with the fields of a check point; it behaves as any room.
class CheckPointRoom : public Room {
public:
    int cacheKillCount = 0;
    std::uint64_t cacheCoin = 0;
    std::vector<Ref<Room>> cachedRooms;
    std::vector<Ref<TrapTrigger>> cachedTriggers;
    Ref<Object> loadPoint;
    Ref<Particles> saveFX;

    void Describe(Fields& f) override;
};

// Shows other obstacles each time that it is switched on.
class RoomObstacle : public Component {
public:
    std::vector<Ref<Object>> obstacles;
    int willOpenCount = 0;  // draws; one obstacle may be drawn twice

    void OnEnable() override;
    void Describe(Fields& f) override;
};

}  // namespace game
