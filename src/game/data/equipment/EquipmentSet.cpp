#include "game/data/equipment/EquipmentSet.h"

#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/raid/RaidBossLeaderboardRecordPopUpView.h"
#include "game/roster/heroes/HeroViewController.h"

namespace game {

namespace {
constexpr const char* ACTIVE = "00ff10";
constexpr const char* INACTIVE = "666666";
}  // namespace

std::vector<std::shared_ptr<Equipment>> EquipmentSet::WornItems(const char* missing) {
    std::vector<std::shared_ptr<Equipment>> items;
    if (RaidBossLeaderboardRecordPopUpView::instance) {
        items = RaidBossLeaderboardRecordPopUpView::instance->cachedRecord.equipments;
        std::erase(items, nullptr);  // as the server sends them
        return items;
    }
    const PlayerSaveData& save = *PlayerSaveDataManager::data;
    for (const int id : save.TryGetEquippings(save.h_leader)) {
        if (id == 0) continue;
        if (const auto item = save.eq_equipments.Get(id)) items.push_back(item);
        else Log::Info(Format(missing, id));
    }
    return items;
}

int EquipmentSet::EquipmentBelongsSetPartID(const Equipment& eq) const {
    const bool isMember = std::ranges::find(SetDataTreeIDs, eq.dataTreeID) != SetDataTreeIDs.end();
    return isMember && eq.rare >= MinRarity ? eq.dataTreeID : -1;
}

int EquipmentSet::EquipmentBelongsSetPartID(int id) const {
    if (id == 0) return -1;
    const auto item = PlayerSaveDataManager::data->eq_equipments.Get(id);
    if (!item) Log::Info(Format("missing {0} from eq_equipments", id));
    return item ? EquipmentBelongsSetPartID(*item) : -1;
}

int EquipmentSet::GetSetEquippingIndex() const {
    std::vector<int> members;
    for (const std::shared_ptr<Equipment>& item : WornItems("missing {0} from eq_equipments")) {
        if (members.size() >= SetAbilities.size()) break;
        const int member = EquipmentBelongsSetPartID(*item);
        if (member != -1 && std::ranges::find(members, member) == members.end()) members.push_back(member);
    }
    return static_cast<int>(members.size());
}

std::vector<std::shared_ptr<AbilityScriptableObject>> EquipmentSet::GetAvailableSetAbilities() const {
    std::vector<std::shared_ptr<AbilityScriptableObject>> active(SetAbilities.begin(), SetAbilities.begin() + GetSetEquippingIndex());
    std::erase(active, nullptr);
    return active;
}

std::string EquipmentSet::AbilityLine(int i, int worn) const {
    const std::shared_ptr<AbilityScriptableObject>& ability = SetAbilities[static_cast<std::size_t>(i)];
    const bool isForShownHero =
        ability->heroID < 1 || (HeroViewController::instance && HeroViewController::instance->currID == ability->heroID);
    const std::string text = ability->GetTranslatedDesc(/*inEquipment=*/true, /*highlight=*/false) + HeroNote(*ability);
    return Format("<color=#{0}>{2} — {1}</color>", i < worn && isForShownHero ? ACTIVE : INACTIVE, text,
                  Format(Translations::Get("EQ_EquippingPartCount"), i + 1));
}

std::string EquipmentSet::GetDescription(bool isDetailView) const {
    std::string text = "<color=#FF912B>" + Translations::Get("EQSet_" + Name) + "</color>";
    const int worn = isDetailView ? GetSetEquippingIndex() : 0;
    for (int i = 0; i < static_cast<int>(SetAbilities.size()); ++i)
        if (SetAbilities[static_cast<std::size_t>(i)] && !SetAbilities[static_cast<std::size_t>(i)]->hideDescription)
            text += "\n" + AbilityLine(i, worn);

    text += "\n\n<color=#47455B>" + Translations::Get("EQ_SameSet_Title") + "</color>";
    const std::vector<std::shared_ptr<Equipment>> items = WornItems("GetDesc:: eq_equipments missing ID#{0}");
    for (const int member : SetDataTreeIDs) {
        const auto& definition = PartyManager::instance->equipmentDatabase->data[member];
        const bool isWorn =
            std::ranges::any_of(items, [&](const auto& item) { return item->dataTreeID == member && item->rare >= MinRarity; });
        text += Format("\n<color=#{0}>{1}</color>", isWorn ? ACTIVE : INACTIVE,
                       definition ? Translations::Get("EQ_" + definition->Name) : std::string());
    }
    return text;
}

void EquipmentSet::Describe(Fields& f) { FIELDS(ID, Name, MinRarity, SetDataTreeIDs, SetAbilities); }

}  // namespace game
