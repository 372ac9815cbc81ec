// Turns the player's online node into the save document.
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/database/SnapshotReader.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/run/flow/RestartGameData.h"

namespace game {

using services::Snapshot;

namespace {
constexpr const char* NOT_CONVERTED = "!!! Convert - JsonConvert error: ";

// The log tells which part of the save couldn't be read.
void ReadOrTell(const char* opening, const std::function<void()>& read) {
    try {
        read();
    } catch (const std::exception& error) {
        Log::Error(opening + std::string(error.what()));
        throw;
    }
}

void ConvertPurchaseRecords(const Snapshot& node, OrderedMap<std::string, OrderedMap<std::string, int>>& to) {
    for (const Snapshot& event : node.Children()) SnapshotReader::ConvertCounts(event, to[event.Key()]);
}

void ConvertSkin(const Snapshot& node, PlayerSaveData& save) {
    for (const Snapshot& hero : node.Children())
        if (const std::optional<int> id = ParseInt(hero.Key())) SnapshotReader::ConvertCounts(hero, save.eq_skinPose[*id]);
}

// Child by child, since the tree may give a map as a list with holes. They leave `rest`, which is read as a whole.
void TakeCollections(const Snapshot& node, Value& rest, PlayerSaveData& save) {
    const auto child = [&](const char* field) {
        rest.Remove(field);
        return node.Child(field);
    };
    const auto take = [&](const char* field, auto& to, const char* opening = NOT_CONVERTED) {
        to.clear();
        ReadOrTell(opening, [&] { SnapshotReader::Convert(child(field), to); });
    };
    take("p_minionCards", save.p_minionCards);
    take("p_minionLevels", save.p_minionLevels);
    take("mp_purchaseRecord", save.mp_purchaseRecord);
    take("mp_eventPurchaseRecord", save.mp_eventPurchaseRecord);
    ConvertPurchaseRecords(child("mp_eventPurchaseRecords"), save.mp_eventPurchaseRecords);
    take("clearedDescendedDungeons", save.clearedDescendedDungeons);
    take("m_redeemedMissionID", save.m_redeemedMissionID);
    take("sl_todayQuestCounts", save.sl_todayQuestCounts);
    take("sl_todayRefreshQuestCounts", save.sl_todayRefreshQuestCounts);
    take("mp_eventMPRecords", save.mp_eventMPRecords);
    take("h_heroLevels", save.h_heroLevels);
    take("eq_equipments", save.eq_equipments, "!!! Convert Equipment - JsonConvert error: ");
    take("eq_hero_equippings", save.eq_hero_equippings);
    take("eq_timeLimitEquipments", save.eq_timeLimitEquipments);
    take("eq_skinSetting", save.eq_skinSetting);
    ConvertSkin(child("eq_skinPose"), save);
    take("p_timeLimitMinions", save.p_timeLimitMinions);
    take("ex_expeditions", save.ex_expeditions, "!!! ConvertExpedition - JsonConvert error: ");
    take("ex_expeditionsOrder", save.ex_expeditionsOrder);
    take("ex_todayAssignedExpeditions", save.ex_todayAssignedExpeditions);
    take("de_dailyEventRecord", save.de_dailyEventRecord);
    take("rbb_redeemRecords", save.rbb_redeemRecords);
    take("iap_drawCounts", save.iap_drawCounts);
}

// Each cleared level is uploaded to a node of this name; the document's own is as old as the last whole upload.
constexpr const char* CLEARED_LEVELS = "clearedDailyBuiltMissionNames";

void TakeClearedLevels(const Snapshot& node, PlayerSaveData& save) {
    std::vector<std::string> names;
    ReadOrTell(NOT_CONVERTED, [&] { SnapshotReader::Convert(node.Child(CLEARED_LEVELS), names); });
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

std::shared_ptr<PlayerSaveData> FirebaseUtility::ReadSave(const Snapshot& node) {
    Value rest = node.Get();
    if (!rest.IsObject()) throw std::runtime_error("the online save is no document");
    auto save = std::make_shared<PlayerSaveData>();
    TakeCollections(node, rest, *save);
    rest.Remove(CLEARED_LEVELS);
    ReadOrTell("!!! ServerDataHandle - JsonConvert error: ", [&] { FromValue(rest, *save); });
    TakeClearedLevels(node, *save);
    AddMissingLevels(*save);
    save->Mend();
    return save;
}

void FirebaseUtility::ServerDataHandle(const Snapshot& node) {
    Log::Info("ServerDataHandle");
    const std::shared_ptr<PlayerSaveData> save = ReadSave(node), before = PlayerSaveDataManager::data;
    if (before && Session::OwnerOfLocalSave() == FirebaseLoginManager::userID) save->TakeAlong(*before);
    PlayerSaveDataManager::data = save;
    NewPlayerPrefs::SetString("data", ToJson(*save));
    NewPlayerPrefs::SetBool("didUpdateOct22", true);
}

void FirebaseUtility::RemoveCachedDataAfterChangingDevice() {
    RestartGameData::Forget();
    for (const char* key : {"CurrGameMode", "isDisplayingNightmare", "startGameWeekday", "selectedDescendedLevelKey"})
        NewPlayerPrefs::DeleteKey(key);
    NewPlayerPrefs::Flush();
}

}  // namespace game
