// Turns the player's online node into the save document.
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/database/SnapshotReader.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/expeditions/Expedition.h"

namespace game {

using services::Snapshot;

namespace {
// Collections that are read child by child, since the tree may give a map as a list with holes.
constexpr const char* COLLECTIONS[] = {
    "p_minionCards",
    "p_minionLevels",
    "h_heroLevels",
    "eq_equipments",
    "mp_purchaseRecord",
    "mp_eventPurchaseRecord",
    "mp_eventPurchaseRecords",
    "clearedDescendedDungeons",
    "sl_todayQuestCounts",
    "eq_timeLimitEquipments",
    "p_timeLimitMinions",
    "sl_todayRefreshQuestCounts",
    "eq_skinSetting",
    "eq_skinPose",
    "eq_hero_equippings",
    "ex_expeditions",
    "ex_expeditionsOrder",
    "ex_todayAssignedExpeditions",
    "de_dailyEventRecord",
    "iap_drawCounts",
    "rbb_redeemRecords",
    "mp_eventMPRecords",
    "m_redeemedMissionID",
};

// The log tells which part of the save couldn't be read.
void ReadOrTell(const char* opening, const std::function<void()>& read) {
    try {
        read();
    } catch (const std::exception& error) {
        Log::Error(opening + std::string(error.what()));
        throw;
    }
}

template <class T> void Take(const Snapshot& node, const char* field, T& to, const char* opening = "!!! Convert - JsonConvert error: ") {
    to.clear();
    ReadOrTell(opening, [&] { SnapshotReader::Convert(node.Child(field), to); });
}

void ConvertPurchaseRecords(const Snapshot& node, OrderedMap<std::string, OrderedMap<std::string, int>>& to) {
    for (const Snapshot& event : node.Children()) SnapshotReader::ConvertCounts(event, to[event.Key()]);
}

void ConvertSkin(const Snapshot& node, PlayerSaveData& save) {
    for (const Snapshot& hero : node.Children())
        if (const std::optional<int> id = ParseInt(hero.Key())) SnapshotReader::ConvertCounts(hero, save.eq_skinPose[*id]);
}

void TakeCollections(const Snapshot& node, PlayerSaveData& save) {
    Take(node, "p_minionCards", save.p_minionCards);
    Take(node, "p_minionLevels", save.p_minionLevels);
    Take(node, "mp_purchaseRecord", save.mp_purchaseRecord);
    Take(node, "mp_eventPurchaseRecord", save.mp_eventPurchaseRecord);
    ConvertPurchaseRecords(node.Child("mp_eventPurchaseRecords"), save.mp_eventPurchaseRecords);
    Take(node, "clearedDescendedDungeons", save.clearedDescendedDungeons);
    Take(node, "m_redeemedMissionID", save.m_redeemedMissionID);
    Take(node, "sl_todayQuestCounts", save.sl_todayQuestCounts);
    Take(node, "sl_todayRefreshQuestCounts", save.sl_todayRefreshQuestCounts);
    Take(node, "mp_eventMPRecords", save.mp_eventMPRecords);
    Take(node, "h_heroLevels", save.h_heroLevels);
    Take(node, "eq_equipments", save.eq_equipments, "!!! Convert Equipment - JsonConvert error: ");
    Take(node, "eq_hero_equippings", save.eq_hero_equippings);
    Take(node, "eq_timeLimitEquipments", save.eq_timeLimitEquipments);
    Take(node, "eq_skinSetting", save.eq_skinSetting);
    ConvertSkin(node.Child("eq_skinPose"), save);
    Take(node, "p_timeLimitMinions", save.p_timeLimitMinions);
    Take(node, "ex_expeditions", save.ex_expeditions, "!!! ConvertExpedition - JsonConvert error: ");
    Take(node, "ex_expeditionsOrder", save.ex_expeditionsOrder);
    Take(node, "ex_todayAssignedExpeditions", save.ex_todayAssignedExpeditions);
    Take(node, "de_dailyEventRecord", save.de_dailyEventRecord);
    Take(node, "rbb_redeemRecords", save.rbb_redeemRecords);
    Take(node, "iap_drawCounts", save.iap_drawCounts);
}

// Each cleared level is uploaded to a node of this name; the document's own is as old as the last whole upload.
void TakeClearedLevels(const Snapshot& node, PlayerSaveData& save) {
    std::vector<std::string> names;
    Take(node, "clearedDailyBuiltMissionNames", names);
    if (names.size() > save.clearedLevelNames.size()) save.clearedLevelNames = std::move(names);
}

void AddMissingLevels(PlayerSaveData& save) {
    if (save.p_minionLevels.empty()) return;
    for (const auto& [minion, cards] : save.p_minionCards) {
        if (save.p_minionLevels.contains(minion)) continue;
        Log::Info("MISSING " + std::to_string(minion) + " in levels, so add 0");
        save.p_minionLevels[minion] = 0;
    }
}
}  // namespace

void FirebaseUtility::ServerDataHandle(const Snapshot& node) {
    Log::Info("ServerDataHandle");
    Value rest = node.Get();
    if (!rest.IsObject()) throw std::runtime_error("the online save is no document");
    for (const char* field : COLLECTIONS) rest.Remove(field);

    auto save = std::make_shared<PlayerSaveData>();
    ReadOrTell("!!! ServerDataHandle - JsonConvert error: ", [&] { FromValue(rest, *save); });
    TakeCollections(node, *save);
    TakeClearedLevels(node, *save);
    AddMissingLevels(*save);
    save->Mend();

    PlayerSaveDataManager::data = save;
    NewPlayerPrefs::SetString("data", ToJson(*save));
    NewPlayerPrefs::SetBool("didUpdateOct22", true);
    NewPlayerPrefs::Flush();
}

void FirebaseUtility::RemoveCachedDataAfterChangingDevice() {
    for (const char* key : {"RestartData", "CurrGameMode", "isDisplayingNightmare", "startGameWeekday", "selectedDescendedLevelKey"})
        NewPlayerPrefs::DeleteKey(key);
    NewPlayerPrefs::Flush();
}

}  // namespace game
