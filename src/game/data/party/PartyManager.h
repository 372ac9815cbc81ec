#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/content/Content.h"
#include "game/Prelude.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/tables/HeroScriptData.h"

namespace game {

class Buff;
class Character;
class EquipmentAbilityDatabase;
class EquipmentDatabase;
class EquipmentSetDatabase;
class ExpeditionDatabase;
class Hero;
class HeroGroup;
class Minion;
class MinionDatabase;

// Holds the tables of what a player can own, adds owned things to the save, computes what the leader's equipment
// gives, and places the party in a level. One for the whole application.
class PartyManager : public Component {
public:
    static inline Ref<PartyManager> instance;
    static constexpr int EMPTY_MINION_INDEX = PlayerSaveData::EMPTY_MINION;
    static constexpr int TUTORIAL_MINION_ID = 1;
    static constexpr float DISPLAY_ATK_MULTIPLIER = 10;  // shown for each point of attack
    static constexpr float DISPLAY_HP_MULTIPLIER = 2;

    // --- Tables ---
    std::shared_ptr<HeroDatabase> heroDatabase;
    std::shared_ptr<MinionDatabase> minionDatabase;
    std::shared_ptr<EquipmentDatabase> equipmentDatabase;
    std::shared_ptr<EquipmentSetDatabase> equipmentSetDatabase;
    std::shared_ptr<ExpeditionDatabase> expeditionDatabase;
    std::shared_ptr<EquipmentAbilityDatabase> equipmentAbilityDatabase;
    OrderedMap<CharacterRarity, std::vector<int>> minionRarityDict;  // IDs that any draw may give
    OrderedMap<Equipment::Rare, std::vector<int>> equipmentRarityDict;
    OrderedMap<Equipment::Part, std::vector<int>> equipmentSkinDict;  // definitions with a look

    Ref<Hero> SpawnedHero;  // the leader; on the title the hero that stands there

    // --- Owned things ---
    // Answers the ID of the first new item. With a last day ("MM-dd-yyyy") it is lent, at its best.
    int AddEquipment(int dataTreeID, int rare, const std::string& expiryDate, int level, int count);
    bool IsEquipmentNew(int equipmentID, bool isTreeID);  // true once for each definition
    bool AddMinionCards(int id, int amount);              // false: it is new to the player
    void AddTimeLimitedMinion(int id, const std::string& expiryDate);
    void UnlockHero(int index);                        // in memory only
    int GetUnitLevel(int index, bool isMinion) const;  // 0 when not owned
    struct FixedLevels {
        int hero, minion, summonedPassive;
    };
    std::optional<FixedLevels> fixedLevels;  // in place of those in the save
    std::vector<std::shared_ptr<EquipmentDataTree>> GetHeroSkinList(Equipment::Part part) const;

    // --- What the leader's equipment gives ---
    PropertyContainer heroEquipmentProperties;      // Attack, MaxHP and Defense of all items
    std::shared_ptr<Buff> TitleViewDisplayCalBase;  // layers of the title's stat panel
    std::shared_ptr<Buff> TitleViewDisplayCalPrimary;
    std::shared_ptr<Buff> TitleViewDisplayCalSecondary;
    std::shared_ptr<Buff> TitleViewDisplayCalFinal;
    std::vector<std::shared_ptr<Buff>> TitleViewDisplayCal;
    std::vector<std::shared_ptr<Buff>> TitleViewDisplaySecondaryCal;
    void InitEquipmentBuff();
    Ref<Hero> Wearer() const;  // who wears it; none on the title while the leader isn't the one that stands there
    void InitEquipmentBuff(const std::vector<std::shared_ptr<Equipment>>& equipping);
    void ReCalculateDisplayBuff();

    // --- The party in a level ---
    void InitPlayerSnake(bool isRestart);  // at the start; true: of a stored run
    void ReInitPlayerSnake();              // after a revive
    void MovePlayersToNext();              // into the next sub-level
    void HidePlayers();                    // while the map changes
    void UnhidePlayers();
    void AddMinion(int id, const glm::vec3& pos, std::function<void(const Ref<Minion>&)> cb);
    Ref<Minion> SummonMinion(const glm::vec3& pos, const Ref<Object>& prefab, const Ref<Character>& summonFrom);
    void AddIdleMinion(const Ref<Minion>& hero, int level);     // level -1: the owned one
    void RemoveLivingMinions(const Ref<Character>& character);  // that it has summoned
    void ClearCachedPrefabs();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    enum class Placement { LevelStart, Revive, NextSubLevel, Resume };
    void Place(Placement initCase);
    Routine SetPlayerPosition(Placement initCase);
    Routine SpawnLeader();
    Routine ArriveAtMap(Placement initCase);
    Routine EnterNextSubLevel();
    Routine ResumeRun();
    Routine BeginRun();
    Routine BringMinions();
    bool HasLeftSpawnPoint(float distance) const;
    void ReviveParty();
    void ClearParty(Placement initCase);
    void ReadyLeader(Placement initCase);
    void RestorePartyState();
    int AddMinions(const std::function<bool(int id)>& comes, const std::function<void(const Ref<Minion>&)>& cb);
    void AddMinionFollowUp(const Ref<Object>& prefab, int id, const glm::vec3& pos, const std::function<void(const Ref<Minion>&)>& cb);

    void BuildLists();
    void RevealMinion(int id);

    void InitWornItems(const std::vector<std::shared_ptr<Equipment>>& items, bool withConditions);
    void ApplySkins();
    void RecalculateSpawnedHero();
    void ClearPanel();
    void AddScaledBuffs(Buff& base, Buff& primary, Buff& secondary);
    void FinishPanel();

    ConditionalBuffs conditionalAddBuffs;
    ConditionalBuffs oppositeConditionalAddBuffs;
    std::unordered_map<Ref<Character>, std::vector<Ref<Minion>>> summonedMinions;
    std::unordered_map<int, Ref<Object>> cachedMinions;  // templates
    Ref<Object> cachedLeader;
    int cachedLeaderID = 0;
    Routine placement, arrivals;  // arrivals: of the minions, one by one
};

}  // namespace game
