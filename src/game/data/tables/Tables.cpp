#include "game/data/tables/Tables.h"

#include <typeindex>

#include "engine/content/Content.h"
#include "engine/content/TableFiles.h"
#include "engine/records/UnreadFields.h"
#include "game/combat/buffs/Buff.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/abilities/RandomSkillDatabase.h"
#include "game/data/equipment/EquipmentAbilityDatabase.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/EquipmentSet.h"
#include "game/data/rewards/RewardRow.h"
#include "game/data/tables/EnemyDropScriptableObject.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/SpecialLevelInfoData.h"
#include "game/progression/draws/LuckyDrawPool.h"
#include "game/progression/expeditions/ExpeditionDatabase.h"
#include "game/progression/expeditions/ExpeditionScriptableObject.h"
#include "game/progression/missions/Mission.h"

namespace game {

namespace {

using Problem = std::function<void(const std::string& field, const std::string& message)>;

// One type of record and where its rows are written.
struct Kind {
    std::string file;
    std::function<std::shared_ptr<Asset>()> make;
    std::function<void(Fields&, Asset&)> read;
    std::function<void(Asset&, const Problem&)> check;
    bool isWhole = false;  // the file is one record
    std::unordered_map<std::string, std::shared_ptr<Asset>> rows;
};

std::unordered_map<std::type_index, Kind>& Kinds();

void Report(const std::string& file, const std::string& row, const std::string& field, const std::string& message) {
    Log::Fault("content/" + TableFiles::PathOf(file, row) + ": " + (row.empty() ? "" : row + ": ") + field + ": " + message);
}

// Other rows and content by key; a missing row is an error of the field that names it.
struct TableLinks : Fields::Links {
    Ref<Entity> Resolve(const Value& link) override { return Fields::commonLinks->Resolve(link); }
    Ref<Entity> Unwritten(const std::string&) override { return nullptr; }
    std::vector<Ref<Entity>> UnwrittenList(const std::string&) override { return {}; }
    Value Write(const Ref<Entity>& target) override { return Fields::commonLinks->Write(target); }
    std::shared_ptr<Asset> FindAsset(const std::string& key, const std::type_info& type) override {
        std::shared_ptr<Asset> found = Fields::commonLinks->FindAsset(key, type);
        if (!found && Kinds().contains(type)) throw std::runtime_error("there is no row " + key + " in the table " + Kinds().at(type).file);
        return found;
    }
} links;

// --- What a row must hold, beside what its fields can read ---

void CheckShares(const std::vector<SingleDropData>& entries, const char* field, const Problem& problem) {
    float sum = 0;
    for (const SingleDropData& entry : entries) sum += entry.dropRate;
    if (!entries.empty() && std::abs(sum - 1) > 0.001f) problem(field, "its shares add up to " + std::to_string(sum) + " instead of 1");
}

// Factors that a row needs to name only where they are not 1.
void FillFactors(PropertyContainer& stats) {
    for (const BuffType type : {BuffType::Repel, BuffType::RepelResist, BuffType::MeleeAttackReceiveRate, BuffType::RangeAttackReceiveRate})
        if (!stats.IsContainBuffType(type)) stats.SetTypeValue(type, 1);
}

void CheckUnit(HeroScriptData& unit, const Problem& problem) {
    if (unit.Name.empty()) unit.Name = unit.key;
    FillFactors(unit.Stats);
    if (unit.Stats.GetTypeValue(BuffType::MaxHP) <= 0) problem("Stats", "a unit needs MaxHP");
}

void CheckEnemy(EnemyScriptData& enemy, const Problem& problem) {
    if (enemy.Name.empty()) enemy.Name = enemy.key;
    if (enemy.IconRefKey.empty()) enemy.IconRefKey = enemy.Name;
    FillFactors(enemy.Stats);
    if (enemy.Stats.GetTypeValue(BuffType::MaxHP) <= 0) problem("Stats", "an enemy needs MaxHP");
}

void CheckAbility(AbilityScriptableObject& ability, const Problem& problem) {
    using Type = AbilityScriptableObject::Type;
    if (ability.name.empty()) ability.name = ability.key;
    const bool wantsBuff = ability.type == Type::Buff || ability.type == Type::InGameExp || ability.type == Type::ReviveSpeed;
    if (wantsBuff && !ability.buffScript) problem("buffScript", "this type of ability needs one");
    if (ability.type == Type::AddSkill && (ability.addSkillPrefabKey.empty() || !ability.addSkillSituation))
        problem("addSkillPrefabKey", "with addSkillSituation it tells what is added");
    if (ability.skillReplaceByIndexes.size() < ability.skillReplaceTargetIndexes.size() && ability.type == Type::ReplaceSkill)
        problem("skillReplaceByIndexes", "it needs an entry for each target");
}

void CheckEquipment(EquipmentDataTree& definition, const Problem& problem) {
    if (definition.Name.empty()) definition.Name = definition.key;
    if (definition.abilities.size() > Equipment::RARE_COUNT) problem("abilities", "there is at most one for each rarity");
    for (const auto* list : {&definition.baseAbilities, &definition.abilities})
        for (const auto& ability : *list)
            if (ability && ability->heroID < 0) problem("abilities", ability->key + " needs a heroID (0: every hero)");
}

void CheckLevel(LevelInfoData& level, const Problem& problem) {
    if (level.levelCount != static_cast<int>(level.levelArrangement.size()))
        problem("levelArrangement", "it needs a map for each of the levelCount sub-levels");
    if (level.dropRateDatas.empty()) problem("dropRateDatas", "a level needs one");
}

void CheckLoot(LevelDropRateScriptableObject& loot, const Problem& problem) {
    CheckShares(loot.dropData_Minion, "dropData_Minion", problem);
    CheckShares(loot.dropData_Equipment, "dropData_Equipment", problem);
}

void CheckExpedition(ExpeditionScriptableObject& row, const Problem& problem) {
    std::vector<int>& acts = row.UnlockedAtLevel;
    std::ranges::sort(acts);
    if (acts.empty() || acts.front() < 0 || acts.back() >= ExpeditionDatabase::LEVEL_COUNT) {
        problem("UnlockedAtLevel", "it needs acts from 0 to " + std::to_string(ExpeditionDatabase::LEVEL_COUNT - 1));
        acts = {0};
    }
    if (row.Priority < 0 || row.Priority > ExpeditionDatabase::MAX_PRIORITY) {
        problem("Priority", "it must be from 0 to " + std::to_string(ExpeditionDatabase::MAX_PRIORITY));
        row.Priority = ExpeditionDatabase::MAX_PRIORITY;
    }
}

void CheckDrawPool(LuckyDrawPool& pool, const Problem& problem) {
    float sum = 0;
    for (const float share : pool.rarityProbabilities) sum += share;
    for (const PickUpContent& entry : pool.pickUps) sum += entry.percentage;
    if (std::abs(sum - 1) > LuckyDrawPool::ROUNDING)
        problem("rarityProbabilities", "with the pick-ups they add up to " + std::to_string(sum) + " instead of 1");
}

void CheckMission(Mission& mission, const Problem& problem) {
    if (mission.subID < 0 || mission.subID > 30) problem("subID", "it must be 0 to 30");
    for (const auto& [field, day] : {std::pair("startDate", mission.startDate), std::pair("endDate", mission.endDate)})
        if (!day.empty() && !DateTime::Parse(day, Mission::DATE_FORM)) problem(field, std::string("it must be ") + Mission::DATE_FORM);
}

// --- Whole tables ---

template <class T> void ReadRows(IdTable<T>& table, int firstID) {
    const Kind& kind = Kinds().at(typeid(T));
    const std::shared_ptr<const Value> file = Content::Table(kind.file);
    if (!file) return;
    for (const auto& [key, row] : file->Fields()) {
        const std::shared_ptr<T> record = Tables::Find<T>(key);
        if (record->ID < firstID) Report(kind.file, key, "ID", "it must be " + std::to_string(firstID) + " or more");
        else if (record->ID > table.HIGHEST_ID) Report(kind.file, key, "ID", "it must be " + std::to_string(table.HIGHEST_ID) + " or less");
        else if (table.Has(record->ID)) Report(kind.file, key, "ID", table[record->ID]->key + " has the same one");
        else table.Set(record->ID, record);
    }
}

void CheckSets(EquipmentSetDatabase& sets) {
    const auto definitions = Tables::Get<EquipmentDatabase>();
    for (const auto& set : sets.data) {
        if (set->Name.empty()) set->Name = set->key;
        for (const int member : set->SetDataTreeIDs)
            if (!definitions->data.Has(member) || definitions->data[member]->EquipmentSetID != set->ID)
                Report("equipment_sets", set->key, "SetDataTreeIDs", "item " + std::to_string(member) + " doesn't name this set");
    }
}

void NumberAbilities(RandomSkillDatabase& database) {
    for (std::size_t list = 0; list < database.abilitiesData.size(); ++list) {
        auto& abilities = database.abilitiesData[list].ability;
        std::erase(abilities, nullptr);
        for (std::size_t i = 0; i < abilities.size(); ++i) {
            abilities[i]->ListID = static_cast<int>(list);
            abilities[i]->ID = static_cast<int>(i);
        }
    }
}

void ReadExpeditions(ExpeditionDatabase& table, const Problem& problem) {
    ReadRows(table.m_data, 0);
    table.FillPool();
    for (const auto& priority : table.ExpeditionPool)
        if (priority.expeditions.empty()) problem("Priority", "each needs a row, or the day's draws end there");
}

void ListMissions(MissionDatabase& database) {
    for (const auto& [key, row] : Content::Table("missions")->Fields()) {
        database.missions.push_back(Tables::Find<Mission>(key));
        database.missions.back()->missionID = static_cast<int>(database.missions.size()) - 1;
    }
}

void CheckPotentials(EquipmentAbilityDatabase& potentials) {
    const EquipmentAbilityPoolItem* unused = potentials.Find(0, 0);
    if (unused && unused->ability)
        Report("potentials", "data[0]", "abilities[0]", "new slots hold this entry, so that it must have no ability");
}

// --- All of them ---

template <class T> void AddKind(std::string file, std::function<void(T&, const Problem&)> check = {}, bool isWhole = false) {
    Kind& kind = Kinds()[typeid(T)];
    kind.file = std::move(file);
    kind.make = [] { return std::make_shared<T>(); };
    kind.read = [](Fields& fields, Asset& row) {
        if constexpr (Described<T>) fields.Read(static_cast<T&>(row));
    };
    if (check) kind.check = [check](Asset& row, const Problem& problem) { check(static_cast<T&>(row), problem); };
    kind.isWhole = isWhole;
}

std::unordered_map<std::type_index, Kind>& Kinds() {
    static std::unordered_map<std::type_index, Kind> kinds;
    if (!kinds.empty()) return kinds;
    kinds[typeid(void)];  // from here on AddKind finds it begun
    AddKind<HeroScriptData>("heroes", CheckUnit);
    AddKind<MinionScriptData>("minions", CheckUnit);
    AddKind<EnemyScriptData>("enemies", CheckEnemy);
    AddKind<BuffScriptableObject>("buffs");
    AddKind<AbilityScriptableObject>("abilities", CheckAbility);
    AddKind<EquipmentDataTree>("equipment", CheckEquipment);
    AddKind<EquipmentSet>("equipment_sets");
    AddKind<LevelInfoData>("levels", CheckLevel);
    AddKind<SpecialLevelInfoData>("dungeons");
    AddKind<LevelDropRateScriptableObject>("loot", CheckLoot);
    AddKind<EnemyDropScriptableObject>("enemy_drops");
    AddKind<ExpeditionScriptableObject>("expeditions", CheckExpedition);
    AddKind<LuckyDrawPool>("draw_pools", CheckDrawPool);
    AddKind<Mission>("missions", CheckMission);
    AddKind<RewardRow>("rewards");
    AddKind<EventMissionList>("event_missions");

    AddKind<HeroDatabase>("heroes", [](HeroDatabase& table, const Problem&) { ReadRows(table.datas, 1); }, /*isWhole=*/true);
    AddKind<MinionDatabase>("minions", [](MinionDatabase& table, const Problem&) { ReadRows(table.datas, 1); }, /*isWhole=*/true);
    AddKind<EnemyDatabase>("enemies", [](EnemyDatabase& table, const Problem&) { ReadRows(table.datas, 0); }, /*isWhole=*/true);
    AddKind<EquipmentDatabase>("equipment", [](EquipmentDatabase& table, const Problem&) { ReadRows(table.data, 0); }, /*isWhole=*/true);
    AddKind<EquipmentSetDatabase>(
        "equipment_sets",
        [](EquipmentSetDatabase& table, const Problem&) {
            ReadRows(table.data, 1);
            CheckSets(table);
        },
        /*isWhole=*/true);
    AddKind<ExpeditionDatabase>("expeditions", ReadExpeditions, /*isWhole=*/true);
    AddKind<EquipmentAbilityDatabase>(
        "potentials", [](EquipmentAbilityDatabase& table, const Problem&) { CheckPotentials(table); }, /*isWhole=*/true);
    AddKind<MissionDatabase>("missions", [](MissionDatabase& table, const Problem&) { ListMissions(table); }, /*isWhole=*/true);
    AddKind<RandomSkillDatabase>(
        "level_up_abilities", [](RandomSkillDatabase& table, const Problem&) { NumberAbilities(table); }, /*isWhole=*/true);
    return kinds;
}

const bool joined = [] {
    Content::AddRecordSource([](const std::string& key, const std::type_info& type) -> std::shared_ptr<Asset> {
        const auto kind = Kinds().find(type);
        if (kind == Kinds().end()) return nullptr;
        return kind->second.isWhole ? Tables::Row({}, type) : Tables::Row(key, type);
    });
    return true;
}();
const FrameHook forget(Stage::Shutdown, 20, [] {
    // Two that exclude each other would keep each other.
    for (const auto& [key, row] : Kinds().at(typeid(AbilityScriptableObject)).rows)
        static_cast<AbilityScriptableObject&>(*row).mutuallyExclusiveAbilities.clear();
    Kinds().clear();
});

}  // namespace

void Tables::Require() {
    std::vector<std::string> names{"store", "world"};  // read as a whole by others
    for (const auto& [type, kind] : Kinds())
        if (!kind.file.empty()) names.push_back(kind.file);
    for (const std::string& name : names)
        if (!Content::Table(name)) throw std::runtime_error("content/tables/" + name + ".json is missing.");
}

std::shared_ptr<Asset> Tables::Row(const std::string& key, const std::type_info& type) {
    Kind& kind = Kinds().at(type);
    if (const auto known = kind.rows.find(key); known != kind.rows.end()) return known->second;
    const std::shared_ptr<const Value> file = Content::Table(kind.file);
    const Value* written = !file ? nullptr : kind.isWhole ? file.get() : file->Find(key);
    if (!written && !kind.isWhole) return nullptr;

    const std::shared_ptr<Asset> row = kind.rows[key] = kind.make();  // known before it is read: rows may name each other
    row->key = kind.isWhole ? kind.file : key;
    const Problem problem = [&](const std::string& field, const std::string& message) { Report(kind.file, key, field, message); };
    if (written) {
        const UnreadFields unread;
        Fields fields = Fields::Reader(
            *written,
            [&](const std::string& path, const std::string& message) {
                problem(path, message);
                return true;
            },
            &links);
        kind.read(fields, *row);
        for (const std::string& field : unread.In(*written)) problem(field, "there is no such field");
    }
    if (kind.check) kind.check(*row, problem);
    return row;
}

}  // namespace game
