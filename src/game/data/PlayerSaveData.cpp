/*
 * Holds a player's saved progress and answers questions about it. The constructor sets up a fresh
 * save with its timers; Read starts from such an object, fills it from a JSON document and drops
 * empty records. The other methods look up or change the leader's equipment, skins, draw counts
 * and levels, some with the help of the save manager or the map settings. Describe gives every
 * stored field its name in the document.
 */
#include "game/data/PlayerSaveData.h"

#include "engine/text/DateTime.h"
#include "engine/text/Translations.h"
#include "game/cloud/FirebaseUtility.h"
#include "game/data/Equipment.h"
#include "game/data/PlayerSaveDataManager.h"
#include "game/progression/Expedition.h"
#include "game/progression/LuckyDrawData.h"
#include "game/progression/Mission.h"
#include "game/run/MapLevelSetting.h"
#include "game/shop/ShopViewController.h"

namespace game {

// The redeem records start out with a size taken from the number of mission types.
PlayerSaveData::PlayerSaveData() : m_redeemRecords(Mission::MISSION_TYPE_COUNT) {
    Log::Info("PPlayerSaveData Init");
    // Read once, so that the stamina timer and all chest timers start from the same moment.
    const std::int64_t now = DateTime::UtcNow().Milliseconds();
    s_staminaTimerMS = now;
    // Turns seconds into milliseconds: 3600 gives now + 3,600,000. The 64-bit factor keeps the
    // product from overflowing a 32-bit int, which would happen beyond 2,147,483 seconds.
    for (const int seconds : ShopViewController::chestFreeTime) iap_chestTimersMS.push_back(now + seconds * std::int64_t(1000));
}

namespace {
template <class Record>
void RemoveEmpty(OrderedMap<int, std::shared_ptr<Record>>& records) {
    // erase returns the element after the removed one, so the loop must not step on after it, or
    // it would skip a record.
    for (auto at = records.begin(); at != records.end();) at = at->second ? std::next(at) : records.erase(at);
}
} // namespace

std::shared_ptr<PlayerSaveData> PlayerSaveData::Read(std::string_view json) {
    const Value written = Value::Parse(json);
    // A document of the wrong shape is refused with an exception, while a single field that can't
    // be read is only reported below.
    if (!written.IsObject()) throw std::runtime_error("the save document is no object");
    auto data = std::make_shared<PlayerSaveData>();
    // The handler gets the path of the field and the reason, reports both and returns true without
    // throwing.
    FromValue(written, *data, [](const std::string& path, const std::string& message) {
        FirebaseUtility::ErrorMessageHandle("The save's " + path + " can't be read: " + message);
        return true;
    });
    // Without a record there is nothing to use or show.
    RemoveEmpty(data->eq_equipments);
    // Runs after the fields are read, since a null record can only have come from the document.
    RemoveEmpty(data->ex_expeditions);
    return data;
}

// Returns a reference into the save, so that SetCurrEquipping changes the stored data itself. It
// goes by h_leader and therefore follows a change of leader.
PlayerSaveData::Equippings& PlayerSaveData::GetCurrEquippings() { return eq_hero_equippings[h_leader]; }

// Returns a copy and is const, so nothing done with the result reaches the save.
PlayerSaveData::Equippings PlayerSaveData::TryGetEquippings(int heroID) const { return eq_hero_equippings.Get(heroID); }

void PlayerSaveData::SetCurrEquipping(int position, int id) {
    Log::Info("SetCurrEquipping " + std::to_string(position) + " to " + std::to_string(id));
    // at throws for a position outside the equippings; a negative one becomes a huge number in the
    // cast and is refused as well.
    GetCurrEquippings().at(static_cast<std::size_t>(position)) = id;
}

// Gives 0 for a hero without skin settings and for a slot out of range. DrawFaceSkin shows the
// default face for 0, so an older or shorter list needs no special care there.
int PlayerSaveData::SkinAt(int heroID, int slot) const {
    const auto skins = eq_skinSetting.find(heroID);
    if (skins == eq_skinSetting.end() || slot < 0 || slot >= static_cast<int>(skins->second.size())) return 0;
    return skins->second[static_cast<std::size_t>(slot)];
}

bool PlayerSaveData::IsPlayerMaxLevel() const {
    // True only at the top level with the experience one short of the requirement: if 1000 is
    // required, 999 counts as full and 998 doesn't. Without a manager the answer is false.
    return pl_playerLevel == PlayerSaveDataManager::PLAYER_MAX_LEVEL && PlayerSaveDataManager::instance &&
           PlayerSaveDataManager::instance->playerRequiredExp == pl_playerExp + 1;
}

std::string PlayerSaveData::GetDefaultName() { return Translations::Get("PlayerProfile_Adventurer"); }

// Acts are counted from 0. Searching from the last one down finds the highest act that begins at
// or before the level, which needs levelBase to rise with the index. With bases 1, 11 and 21,
// level 15 gives act 1. A level below every base gives 0, as does a missing map setting.
int PlayerSaveData::LevelToAct(int level) {
    if (!MapLevelSetting::instance) {
        Log::Error("MapLevelSetting is not ready!");
        return 0;
    }
    const auto& acts = MapLevelSetting::instance->levelInfos;
    for (int act = static_cast<int>(acts.size()) - 1; act >= 0; --act)
        if (acts[static_cast<std::size_t>(act)]->levelBase <= level) return act;
    return 0;
}

// Uses the same record key as AddDrawCount, so draws that share a key also share a count.
int PlayerSaveData::GetDrawCount(const LuckyDrawData& drawData) const { return iap_drawCounts.Get(drawData.GetDrawRecordKey()); }

void PlayerSaveData::AddDrawCount(const LuckyDrawData& drawData) {
    // A draw marked NoPatio leaves its count untouched.
    if (!drawData.NoPatio) ++iap_drawCounts[drawData.GetDrawRecordKey()];
}

void GemsSpendRecord::Describe(Fields& f) {
    f("value", value);
    f("log", log);
}

// A member left out of this list is unknown to code that goes through Fields. The quoted names
// belong to the save format, so changing one would leave values stored under the old name unread.
void PlayerSaveData::Describe(Fields& f) {
    f("level", level);
    f("normal_level", normal_level);
    f("nightmare_level", nightmare_level);
    f("hell_level", hell_level);
    f("worldend_level", worldend_level);
    f("notRedeemLevel", notRedeemLevel);
    f("latestSeenLevel", latestSeenLevel);
    f("clearedDailyMission", clearedDailyMission);
    f("clearedDescendedDungeons", clearedDescendedDungeons);
    f("m_redeemedMissionID", m_redeemedMissionID);
    f("clearedLevelNames", clearedLevelNames);

    f("pl_playerLevel", pl_playerLevel);
    f("pl_playerExp", pl_playerExp);
    f("pl_tagInt", pl_tagInt);
    f("pl_playerName", pl_playerName);
    f("pl_iconIndex", pl_iconIndex);
    f("pl_uploadedIcon", pl_uploadedIcon);
    f("pl_ownedIcons", pl_ownedIcons);

    f("iap_boughtWelcomeBundle", iap_boughtWelcomeBundle);
    f("iap_boughtForestBundle", iap_boughtForestBundle);
    f("iap_boughtBlazingBundle", iap_boughtBlazingBundle);
    f("iap_coin", iap_coin);
    f("iap_gem", iap_gem);
    f("iap_minionUpgradeItem", iap_minionUpgradeItem);
    f("iap_epicMinionUpgradeItem", iap_epicMinionUpgradeItem);
    f("iap_drawCounts", iap_drawCounts);
    // In a fresh save these are points in time, not durations, in the order of
    // ShopViewController::chestFreeTime.
    f("iap_chestTimersMS", iap_chestTimersMS);
    f("iap_boughtLimitSale", iap_boughtLimitSale);
    f("iap_boughtLimitSale_byGems", iap_boughtLimitSale_byGems);

    f("mp_minionMP", mp_minionMP);
    f("mp_equipmentMP", mp_equipmentMP);
    f("mp_emarald", mp_emarald);
    f("mp_eventMP", mp_eventMP);
    f("mp_recordID", mp_recordID);
    f("mp_eventRecordID", mp_eventRecordID);
    f("mp_purchaseRecord", mp_purchaseRecord);
    f("mp_eventPurchaseRecord", mp_eventPurchaseRecord);
    f("mp_eventMPRecords", mp_eventMPRecords);
    f("mp_eventPurchaseRecords", mp_eventPurchaseRecords);

    f("p_usingMinion", p_usingMinion);
    f("p_minionCards", p_minionCards);
    f("p_minionLevels", p_minionLevels);
    f("p_timeLimitMinions", p_timeLimitMinions);
    f("h_heroLevels", h_heroLevels);
    f("h_leader", h_leader);

    f("t_tutorialPhase", t_tutorialPhase);
    f("t_haveUpgradeMinion", t_haveUpgradeMinion);
    f("t_haveBreakthrough", t_haveBreakthrough);
    f("t_newbieTrackingIndex", t_newbieTrackingIndex);
    f("m_openChestCount", m_openChestCount);
    f("m_getInStageCount", m_getInStageCount);
    f("m_heroLevelUpCount", m_heroLevelUpCount);
    f("m_dailyQuestClearCount", m_dailyQuestClearCount);
    f("m_equipmentLevelUpCount", m_equipmentLevelUpCount);
    f("m_redeemRecords", m_redeemRecords);
    f("lastMissionUpdate", lastMissionUpdate);
    f("m_tagEnemyKillCounts", m_tagEnemyKillCounts);
    f("m_trialModeClearHeroField", m_trialModeClearHeroField);

    f("s_stamina", s_stamina);
    f("s_staminaTimerMS", s_staminaTimerMS);
    f("s_todayGetStaminaCount", s_todayGetStaminaCount);
    f("sl_todayQuestCounts", sl_todayQuestCounts);
    f("sl_todayRefreshQuestCounts", sl_todayRefreshQuestCounts);
    f("tm_todayTreasureCount", tm_todayTreasureCount);
    f("tm_todayEventTreasureCount", tm_todayEventTreasureCount);

    f("r_redeemedCodes", r_redeemedCodes);
    f("r_receivedGifts", r_receivedGifts);
    f("r_unlockedGifts", r_unlockedGifts);

    f("eq_equipments", eq_equipments);
    f("eq_hero_equippings", eq_hero_equippings);
    // A separate field from eq_hero_equippings, spelled with a single p; the equipping methods
    // above use only the other one.
    f("eq_equipings", eq_equipings);
    f("eq_latestID", eq_latestID);
    f("eq_enhancementStone", eq_enhancementStone);
    f("eq_timeLimitEquipments", eq_timeLimitEquipments);
    f("equipmentSeenRecord", equipmentSeenRecord);
    f("eq_skinSetting", eq_skinSetting);
    f("eq_skinPose", eq_skinPose);

    f("ex_expeditions", ex_expeditions);
    f("ex_todayCount", ex_todayCount);
    f("ex_locked", ex_locked);
    f("ex_expeditionsOrder", ex_expeditionsOrder);
    f("ex_todayAssignedExpeditions", ex_todayAssignedExpeditions);
    f("ex_tutored", ex_tutored);
    f("de_dailyEventRecord", de_dailyEventRecord);
    f("rbb_redeemRecords", rbb_redeemRecords);
    f("lastUpdate", lastUpdate);
    f("readable_id", readable_id);
    f("isUserRated", isUserRated);
    f("versionIndex", versionIndex);
    f("dataStructureVersion", dataStructureVersion);
    f("isDailyMissionChecking", isDailyMissionChecking);
    f("lastMissionUpdateRecordList", lastMissionUpdateRecordList);
}

} // namespace game
