#include "game/data/party/PartyManager.h"

#include "engine/text/Texts.h"
#include "game/SingleInstance.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Hero.h"
#include "game/data/equipment/EquipmentAbilityDatabase.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/EquipmentSet.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/progression/expeditions/ExpeditionDatabase.h"
#include "game/progression/missions/MissionManager.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/run/flow/RunState.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(PartyManager);

void PartyManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(heroDatabase, minionDatabase, equipmentDatabase, equipmentSetDatabase, expeditionDatabase, equipmentAbilityDatabase);
}

void PartyManager::OnCreate() {
    if (!BecomeOnlyInstance(*this)) return;
    const auto use = []<class T>(std::shared_ptr<T>& table) {
        if (!table) table = Tables::Get<T>();
    };
    use(heroDatabase);
    use(minionDatabase);
    use(equipmentDatabase);
    use(equipmentSetDatabase);
    use(equipmentAbilityDatabase);
    use(expeditionDatabase);
    for (auto* layer : {&TitleViewDisplayCalBase, &TitleViewDisplayCalPrimary, &TitleViewDisplayCalSecondary, &TitleViewDisplayCalFinal})
        *layer = std::make_shared<Buff>();
    BuildLists();
}

void PartyManager::BuildLists() {
    for (const CharacterRarity rarity : {CharacterRarity::Normal, CharacterRarity::Rare, CharacterRarity::Epic, CharacterRarity::Legendary})
        minionRarityDict[rarity];
    for (const auto& minion : minionDatabase->datas)
        if (!minion->PickUpOnly && minionRarityDict.contains(minion->rare)) minionRarityDict[minion->rare].push_back(minion->ID);

    for (int rare = 0; rare < Equipment::RARE_COUNT; ++rare) equipmentRarityDict[static_cast<Equipment::Rare>(rare)];
    for (int part = 0; part < Equipment::PART_COUNT; ++part) equipmentSkinDict[static_cast<Equipment::Part>(part)];
    for (const auto& definition : equipmentDatabase->data) {
        if (!definition->PickUpOnly) equipmentRarityDict[definition->MinRarity].push_back(definition->ID);
        if (!definition->visualEquips.empty()) equipmentSkinDict[definition->Part].push_back(definition->ID);
    }
}

std::vector<std::shared_ptr<EquipmentDataTree>> PartyManager::GetHeroSkinList(Equipment::Part part) const {
    std::vector<std::shared_ptr<EquipmentDataTree>> skins;
    for (const int id : equipmentSkinDict.Get(part)) {
        const auto& definition = equipmentDatabase->data[id];
        if (!definition->HideInProduction && definition->IsHeroSkin(SpawnedHero->ID)) skins.push_back(definition);
    }
    return skins;
}

// --- Equipment ---

int PartyManager::AddEquipment(int dataTreeID, int rare, const std::string& expiryDate, int level, int count) {
    int firstID = 0;
    for (int i = 0; i < std::max(count, 1); ++i) {
        auto item = std::make_shared<Equipment>();
        item->dataTreeID = dataTreeID;
        item->rare = static_cast<Equipment::Rare>(std::clamp(rare, 0, Equipment::RARE_COUNT - 1));
        item->level = level;
        do ++Save().eq_latestID;
        while (Save().eq_equipments.contains(Save().eq_latestID));
        item->ID = Save().eq_latestID;
        if (!expiryDate.empty()) {
            Save().eq_timeLimitEquipments[item->ID] = expiryDate;
            item->rare = Equipment::Rare::Mythic;
            item->level = Equipment::LEVEL_BOUND.back();
        }
        Save().eq_equipments[item->ID] = item;
        if (firstID == 0) firstID = item->ID;
        if (EquipmentViewController::instance) EquipmentViewController::instance->AddNewEquipmentCell();
    }
    if (!expiryDate.empty()) SaveChanged(Save().eq_timeLimitEquipments);
    SaveChanged(Save().eq_equipments, Save().eq_latestID);
    FirebaseLoginManager::instance->HideIAPBlockAfterUpload();
    Log::Info(Format("Add Equipment: {0}Count: {1}", firstID, count));
    return firstID;
}

static bool Lists(const std::string& record, const std::string& key) {
    const std::vector<std::string> keys = Split(record, '|');
    return std::ranges::find(keys, key) != keys.end();
}

bool PartyManager::IsEquipmentNew(int equipmentID, bool isTreeID) {
    if (!isTreeID) {
        const auto item = Save().eq_equipments.Get(equipmentID);
        if (!item) return false;
        equipmentID = item->dataTreeID;
    }
    const std::string key = std::to_string(equipmentID);
    std::optional<std::string>& seen = Save().equipmentSeenRecord;
    if (seen.value_or("").empty()) {
        seen = NewPlayerPrefs::GetString("OldEquList");  // where older versions kept it
        if (seen.value_or("").empty()) {
            seen = key;
            return true;
        }
        NewPlayerPrefs::DeleteKey("OldEquList");
    }
    if (Lists(*seen, key)) {
        Log::Info("oldequlist contained " + key);
        return false;
    }
    const bool isNew = !Lists(NewPlayerPrefs::GetString("OldEquList").value_or(""), key);
    *seen += "|" + key;
    SaveChanged(seen);
    return isNew;
}

// --- Heroes and minions ---

void PartyManager::UnlockHero(int index) {
    if (Save().h_heroLevels.contains(index)) return;
    Save().h_heroLevels[index] = 0;
    Save().eq_hero_equippings[index] = {};
}

int PartyManager::GetUnitLevel(int index, bool isMinion) const {
    constexpr int TRIAL_LEVEL = 30;
    if (fixedLevels) return isMinion ? fixedLevels->minion : fixedLevels->hero;
    if (isMinion) return Save().p_minionLevels.Get(index);
    if (RunState::IsTrial()) return TRIAL_LEVEL;
    return Save().h_heroLevels.Get(index);
}

bool PartyManager::AddMinionCards(int id, int amount) {
    if (PartyViewController::instance) PartyViewController::instance->MinionsChanged();
    const bool hadCards = Save().p_minionCards.contains(id), wasOwned = Save().p_minionLevels.contains(id);
    if (hadCards) {
        Save().p_minionCards[id] += amount;  // the caller queues them
        if (wasOwned) return true;
        Save().p_minionLevels[id] = 0;  // a loan has ended with cards left
        SaveChanged(Save().p_minionLevels);
        return true;
    }
    Save().p_minionCards[id] = wasOwned ? amount : amount - 1;  // the first card becomes the minion itself
    SaveChanged(Save().p_minionCards);
    if (wasOwned) return true;
    Save().p_minionLevels[id] = 0;
    SaveChanged(Save().p_minionLevels);
    MissionManager::UpdateMissionStatus(Mission::MissionType::GetMinion, 0);
    RevealMinion(id);
    return false;
}

void PartyManager::RevealMinion(int id) {
    const auto& minion = minionDatabase->datas[id];
    if (PartyViewController::instance && minion && minion->hideWhenNotOwn) PartyViewController::instance->UnhideNewMinion(id);
}

void PartyManager::AddTimeLimitedMinion(int id, const std::string& expiryDate) {
    const auto& minion = minionDatabase->datas[id];
    if (!minion) return;
    if (PartyViewController::instance) PartyViewController::instance->MinionsChanged();
    std::string& loan = Save().p_timeLimitMinions[id];  // the level before it, "|", the last day
    if (!loan.empty()) {
        const std::vector<std::string> known = Split(loan, '|');
        if (GameManager::EndOfLoan(known.back()) < GameManager::EndOfLoan(expiryDate))
            loan = known.front() + "|" + expiryDate;  // a shorter loan takes nothing away
    } else {
        const bool wasOwned = Save().p_minionLevels.contains(id);
        loan = (wasOwned ? std::to_string(Save().p_minionLevels.at(id)) : "-1") + "|" + expiryDate;
        Save().p_minionLevels[id] = UpgradeManager::MinionMaxLevel(minion->rare);
        SaveChanged(Save().p_minionLevels);
        if (!wasOwned) {
            Save().p_minionCards[id];  // cards that were left stay
            SaveChanged(Save().p_minionCards);
            RevealMinion(id);
        }
    }
    SaveChanged(Save().p_timeLimitMinions);
}

}  // namespace game
