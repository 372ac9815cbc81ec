#include "game/data/equipment/Equipment.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "game/actions/core/ActionSituation.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Hero.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/equipment/EquipmentAbilityDatabase.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/EquipmentSet.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

std::shared_ptr<EquipmentDataTree> Equipment::DataTree() const {
    if (dataTreeID == -1) {
        Log::Error("DataTreeID = -1");
        return nullptr;
    }
    return PartyManager::instance->equipmentDatabase->data[dataTreeID];
}

std::shared_ptr<game::EquipmentSet> Equipment::EquipmentSet() const {
    const auto definition = DataTree();
    const auto& sets = PartyManager::instance->equipmentSetDatabase->data;
    return definition && definition->EquipmentSetID > 0 && definition->EquipmentSetID < sets.Size() ? sets[definition->EquipmentSetID]
                                                                                                    : nullptr;
}

std::string Equipment::GetKey() const { return Format("{0}|{1}", dataTreeID, NameOf(rare)); }

std::vector<int> Equipment::EquippingByAny() const {
    std::vector<int> heroes;
    for (const auto& [hero, items] : PlayerSaveDataManager::data->eq_hero_equippings)
        if (std::ranges::find(items, ID) != items.end()) heroes.push_back(hero);
    return heroes;
}

bool Equipment::EquipOneChecking() const {
    const auto definition = DataTree();
    if (!definition || !definition->EquipOneOnly) return true;
    const PlayerSaveData& save = *PlayerSaveDataManager::data;
    return std::ranges::none_of(save.TryGetEquippings(save.h_leader), [&](int id) {
        const auto item = save.eq_equipments.Get(id);
        return item && item->dataTreeID == dataTreeID;
    });
}

int Equipment::GetBreakthroughSource() const {
    const auto definition = DataTree();
    if (!definition) return 0;
    return definition->breakThroughTarget > 0 ? definition->breakThroughTarget
                                              : static_cast<int>(definition->Part) + EquipmentAbilityDatabase::BREAK_THROUGHT_ID_OFFSET;
}

// --- From the definition ---

void Equipment::Init(bool isEquip) {
    baseProperties.Clear();
    abilities.clear();
    conditionalAddBuffs.clear();
    oppositeConditionalAddBuffs.clear();
    const auto definition = DataTree();
    if (!definition) return;
    baseBuff = definition->baseBuff;

    abilities = definition->baseAbilities;
    const std::size_t granted = std::min(static_cast<std::size_t>(rare) + 1, definition->abilities.size());
    for (std::size_t i = 0; i < granted; ++i)
        if (definition->abilities[i]) abilities.push_back(definition->abilities[i]);
    for (UpgradeDeco& slot : upgrade) {
        if (const auto& pools = PartyManager::instance->equipmentAbilityDatabase; pools && !pools->data.empty()) {
            slot.pool = std::min(slot.pool, static_cast<int>(pools->data.size()) - 1);
            slot.abilityNumber = std::min(slot.abilityNumber, std::max(static_cast<int>(pools->Pool(slot.pool).size()) - 1, 0));
        }
        std::shared_ptr<AbilityScriptableObject> ability;
        slot.HasAbility(ability);
        abilities.push_back(ability);
    }
    SetUpValue();

    if (!isEquip) return;
    for (const EquipmentAbilityReplace& replace : definition->abilityReplaces) {
        const auto target = static_cast<std::size_t>(replace.TargetRarity);
        if (rare < replace.TriggerRarity || target >= definition->abilities.size()) continue;
        const auto dropped = std::ranges::find(abilities, definition->abilities[target]);
        if (dropped != abilities.end()) abilities.erase(dropped);
    }
    ApplyEffect(PartyManager::instance->Wearer());
}

void Equipment::SetUpValue() {
    baseProperties.Clear();
    if (baseBuff) {
        if (!baseBuff->IsInited()) baseBuff->Init();
        for (const std::shared_ptr<BuffProperty>& entry : baseBuff->properties)
            if (entry->buffType == BuffType::Attack || entry->buffType == BuffType::Defense || entry->buffType == BuffType::MaxHP)
                baseProperties.AddTypeValue(entry->buffType, CalculateValue(entry->buffType, entry->amount));
    }
    for (const auto& ability : abilities)
        if (ability && ability->type == AbilityScriptableObject::Type::Buff && ability->buffScript && !ability->buffScript->isTeamBuff &&
            ability->buffScript->buff && !ability->buffScript->buff->IsInited())
            ability->buffScript->buff->Init();
}

float Equipment::CalculateValue(BuffType type, float baseValue) const {
    const auto definition = DataTree();
    return CalculateValue(type, baseValue, level, rare, definition && definition->GachaEquipmentBonus, /*forDisplay=*/false);
}

float Equipment::CalculateValue(BuffType type, float baseValue, int level, Rare rare, bool GachaEquipmentBonus, bool forDisplay) {
    const auto row = static_cast<std::size_t>(rare);
    if (row >= LEVEL_BOUND.size() || level > LEVEL_BOUND[row]) return 0;
    const std::size_t growth = row + (GachaEquipmentBonus ? 2 : 0);
    const float value = (RARE_BOUNS[growth] * static_cast<float>(level) + RARE_OFFSET[growth]) * baseValue;
    if (type == BuffType::Attack) return value * (forDisplay ? 100 : 10);
    if (type == BuffType::MaxHP) return value * (forDisplay ? 120 : 60);
    return type == BuffType::Defense ? baseValue : value;
}

// --- Prices ---

int Equipment::LevelBound() const {
    const auto row = static_cast<std::size_t>(rare);
    return row < LEVEL_BOUND.size() ? LEVEL_BOUND[row] : -1;
}

int Equipment::UpgradeStone(int no) const {
    if (no >= LevelBound()) return -1;
    if (no <= 0) return 1;
    if (no < 5) return 2 * no;
    const int fives = no / 5;
    if (no < 30) return 5 * fives + 5;
    return no < 45 ? 10 * fives - 10 : 100;
}

std::int64_t Equipment::UpgradeCost() const {
    if (level >= LevelBound()) return -1;
    const float l = static_cast<float>(level);
    return static_cast<std::int64_t>((std::pow(1.15f, l) + 20 * l) * 30 + 30);
}

// A breakthrough material counts as rare.
static int DismantledAs(const Equipment& item) {
    const auto definition = item.DataTree();
    return definition && definition->Part == Equipment::Part::Breakthrough
               ? 1
               : std::clamp(static_cast<int>(item.rare), 0, Equipment::RARE_COUNT - 1);
}

static int ThreeTo(int power) { return RoundToInt(std::pow(3.f, static_cast<float>(power))); }

int Equipment::GetDismantleCoin() const { return ThreeTo(DismantledAs(*this)) * 100; }

int Equipment::GetDismantleMP() const {
    const int rarity = DismantledAs(*this);
    return rarity < static_cast<int>(Rare::Epic) ? 0 : ThreeTo(rarity - 2) * 5;
}

int Equipment::GetDismantleStone() const {
    const auto definition = DataTree();
    if (definition && definition->Part == Part::Breakthrough) return 20;
    int spent = 0;
    for (int i = 0; i < std::min(level, LevelBound()); ++i) spent += UpgradeStone(i);
    const int extra = rare <= Rare::Rare ? ThreeTo(static_cast<int>(rare)) : 0;
    return RoundToInt(0.8f * static_cast<float>(spent) + static_cast<float>(extra));
}

// --- Effects on the hero ---

bool Equipment::AppliesTo(const AbilityScriptableObject& ability, int heroID) { return ability.heroID == 0 || ability.heroID == heroID; }

// Without a model it still counts on the title's stat panel, which tells of the leader.
void Equipment::ApplyEffect(const Ref<Hero>& hero) {
    const int heroID = hero ? hero->ID : PlayerSaveDataManager::data->h_leader;
    for (std::size_t i = 0; i < abilities.size(); ++i) {
        const std::shared_ptr<AbilityScriptableObject> ability = abilities[i];
        if (!ability || !AppliesTo(*ability, heroID)) continue;
        if (ability->buffScript && ability->buffScript->buff && ability->buffScript->buff->buffName.empty())
            ability->buffScript->buff->buffName = Format("EquipmentBuff_{0}_{1}", dataTreeID, i);
        if (TitleViewMenuManager::instance) KeepConditionalBuffs(*ability);
        ability->ApplyEquipmentBuff(hero);
    }
    if (hero) ApplySkin(hero);
}

void Equipment::KeepConditionalBuffs(AbilityScriptableObject& ability) {
    using Condition = ActionSituation::Condition;
    const std::shared_ptr<ActionSituation>& situation = ability.addSkillSituation;
    if (ability.type != AbilityScriptableObject::Type::AddSkill || !ability.buffScript || !situation) return;
    if (situation->condition != Condition::SelfStatus && situation->condition != Condition::LeaderStatus) return;
    situation->OppositeSkill = false;
    conditionalAddBuffs[situation].push_back(ability.buffScript);
    if (ability.conditionalOppositeBuffScript) oppositeConditionalAddBuffs[situation].push_back(ability.conditionalOppositeBuffScript);
}

// Unless another look is chosen for the slot.
void Equipment::ApplySkin(const Ref<Hero>& hero) {
    const PlayerSaveData& save = *PlayerSaveDataManager::data;
    if (!save.eq_skinSetting.contains(hero->ID)) return;
    const PlayerSaveData::Equippings worn = save.TryGetEquippings(save.h_leader);
    const auto slot = std::ranges::find(worn, ID);
    if (slot != worn.end() && save.SkinAt(hero->ID, static_cast<int>(slot - worn.begin())) != 0) return;
    if (const auto definition = DataTree()) definition->ApplySkin(hero);
}

void Equipment::ClearVisualEffect() {
    const Ref<Hero> hero = PartyManager::instance->SpawnedHero;
    if (!hero) return;
    for (const auto& ability : abilities) {
        if (!ability || !AppliesTo(*ability, hero->ID) || ability->type != AbilityScriptableObject::Type::Buff) continue;
        if (!ability->buffScript || !ability->buffScript->buff) continue;
        const std::shared_ptr<Buff>& buff = ability->buffScript->buff;
        if (!buff->IsInited()) buff->Init();
        if (!hero->group) continue;
        hero->RemoveBuffProperties(buff);
        hero->CheckBuffVisualEffect(buff, /*isAdd=*/false, /*subVisualEffect=*/false);
    }
    Log::Info("doclear skin for " + hero->object->name);
    if (const auto definition = DataTree()) definition->ClearSkin(hero);
}

void UpgradeDeco::Describe(Fields& f) { FIELDS(pool, abilityNumber); }

void Equipment::Describe(Fields& f) { FIELDS(ID, dataTreeID, rare, level, upgrade); }

}  // namespace game
