#include "game/data/save/PlayerSaveData.h"

#include "engine/text/DateTime.h"
#include "engine/text/Translations.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/HeroScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/progression/missions/Mission.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

PlayerSaveData::PlayerSaveData() : m_redeemRecords(Mission::MISSION_TYPE_COUNT) {
    Log::Info("PPlayerSaveData Init");
    const std::int64_t now = DateTime::UtcNow().Milliseconds();
    s_staminaTimerMS = now;
    for (const int seconds : ShopViewController::chestFreeTime) iap_chestTimersMS.push_back(now + seconds * std::int64_t(1000));
}

PlayerSaveData::~PlayerSaveData() = default;

namespace {
template <class Record> void RemoveEmpty(OrderedMap<int, std::shared_ptr<Record>>& records) {
    for (auto at = records.begin(); at != records.end();) at = at->second ? std::next(at) : records.erase(at);
}
}  // namespace

std::shared_ptr<PlayerSaveData> PlayerSaveData::Read(std::string_view json, bool* isWhole) {
    const Value written = Value::Parse(json);
    if (!written.IsObject()) throw std::runtime_error("the save document is no object");
    auto data = std::make_shared<PlayerSaveData>();
    FromValue(written, *data, [isWhole](const std::string& path, const std::string& message) {
        if (isWhole) *isWhole = false;
        FirebaseUtility::ErrorMessageHandle("The save's " + path + " can't be read: " + message);
        return true;
    });
    data->Mend();
    return data;
}

void PlayerSaveData::Mend() {
    // Without a record there is nothing to use or show.
    RemoveEmpty(eq_equipments);
    RemoveEmpty(ex_expeditions);
    for (const int emptyPlace : {-1, 0}) eq_equipments.erase(emptyPlace);
    if (!Tables::Get<HeroDatabase>()->datas.Has(h_leader)) h_leader = 1;  // a hero of a later version
    iap_chestTimersMS.resize(ShopViewController::chestFreeTime.size());
    pl_playerLevel = std::clamp(pl_playerLevel, 0, PlayerSaveDataManager::PLAYER_MAX_LEVEL);
}

void PlayerSaveData::TakeAlong(const PlayerSaveData& other) {
    for (const Paid& paid : other.iap_purchases) {
        const bool isKnown = std::ranges::count(iap_grantedTransactions, paid.transaction) > 0 ||
                             std::ranges::count(iap_purchases, paid.transaction, &Paid::transaction) > 0;
        if (isKnown) continue;
        iap_purchases.push_back(paid);
        iap_purchases.back().isOwed = true;
    }
    for (const auto& [event, day] : other.de_dailyEventRecord) {
        const int own = de_dailyEventRecord.Get(event, -1);
        if (day <= own) continue;
        if (!de_owedSince.contains(event)) de_owedSince[event] = own + 1;
        de_dailyEventRecord[event] = day;
        de_lastGrantDays[event] = std::max(de_lastGrantDays.Get(event), other.de_lastGrantDays.Get(event));
    }
}

void PlayerSaveData::CapChestTimers(const DateTime& now) {
    for (std::size_t i = 0; i < std::min(iap_chestTimersMS.size(), ShopViewController::chestFreeTime.size()); ++i)
        iap_chestTimersMS[i] = std::min(iap_chestTimersMS[i], now.AddSeconds(ShopViewController::chestFreeTime[i]).Milliseconds());
}

PlayerSaveData::Equippings& PlayerSaveData::GetCurrEquippings() { return eq_hero_equippings[h_leader]; }

PlayerSaveData::Equippings PlayerSaveData::TryGetEquippings(int heroID) const { return eq_hero_equippings.Get(heroID); }

void PlayerSaveData::SetCurrEquipping(int position, int id) {
    Log::Info("SetCurrEquipping " + std::to_string(position) + " to " + std::to_string(id));
    GetCurrEquippings().at(static_cast<std::size_t>(position)) = id;
}

int PlayerSaveData::SkinAt(int heroID, int slot) const {
    const auto skins = eq_skinSetting.find(heroID);
    if (skins == eq_skinSetting.end() || slot < 0 || slot >= static_cast<int>(skins->second.size())) return 0;
    return skins->second[static_cast<std::size_t>(slot)];
}

bool PlayerSaveData::IsPlayerMaxLevel() const {
    return pl_playerLevel == PlayerSaveDataManager::PLAYER_MAX_LEVEL &&
           PlayerSaveDataManager::instance->playerRequiredExp == pl_playerExp + 1;
}

std::string PlayerSaveData::GetDefaultName() { return Translations::Get("PlayerProfile_Adventurer"); }

int PlayerSaveData::LevelToAct(int level) {
    const auto& acts = MapLevelSetting::instance->levelInfos;
    for (int act = static_cast<int>(acts.size()) - 1; act >= 0; --act)
        if (acts[static_cast<std::size_t>(act)]->levelBase <= level) return act;
    return 0;
}

int PlayerSaveData::GetDrawCount(const LuckyDrawData& drawData) const { return iap_drawCounts.Get(drawData.GetDrawRecordKey()); }

void PlayerSaveData::AddDrawCount(const LuckyDrawData& drawData) {
    if (!drawData.NoPatio) ++iap_drawCounts[drawData.GetDrawRecordKey()];
}

void PlayerSaveData::Unsent::Describe(Fields& f) { FIELDS(kind, key, what); }
void PlayerSaveData::Paid::Describe(Fields& f) { FIELDS(product, transaction, payload, isOwed, firstDay); }

void GemsSpendRecord::Describe(Fields& f) { FIELDS(value, log); }

template <class Visitor> void PlayerSaveData::VisitFields(Visitor& f) {
    FIELDS(level, normal_level, nightmare_level, hell_level, worldend_level, notRedeemLevel, notRedeemMode, latestSeenLevel,
           clearedDailyMission, clearedDescendedDungeons, m_redeemedMissionID, clearedLevelNames);

    FIELDS(pl_playerLevel, pl_playerExp, pl_tagInt, pl_playerName, pl_iconIndex, pl_uploadedIcon, pl_ownedIcons);

    FIELDS(iap_boughtWelcomeBundle, iap_boughtForestBundle, iap_boughtBlazingBundle, iap_coin, iap_gem, iap_minionUpgradeItem,
           iap_epicMinionUpgradeItem, iap_drawCounts, iap_chestTimersMS, iap_boughtLimitSale, iap_boughtLimitSale_byGems, owedDraws,
           iap_grantedTransactions, iap_purchases, iap_lastPassGifts, iap_passEnds, iap_passDaysOwed, outbox);

    FIELDS(mp_minionMP, mp_equipmentMP, mp_emarald, mp_eventMP, mp_recordID, mp_eventRecordID, mp_purchaseRecord, mp_eventPurchaseRecord,
           mp_eventMPRecords, mp_eventPurchaseRecords);

    FIELDS(p_usingMinion, p_minionCards, p_minionLevels, p_timeLimitMinions, h_heroLevels, h_leader);

    FIELDS(t_tutorialPhase, t_haveUpgradeMinion, t_haveBreakthrough, t_newbieTrackingIndex, m_openChestCount, m_getInStageCount,
           m_heroLevelUpCount, m_dailyQuestClearCount, m_equipmentLevelUpCount, m_redeemRecords, lastMissionUpdate, m_tagEnemyKillCounts,
           m_trialModeClearHeroField);

    FIELDS(s_stamina, s_staminaTimerMS, s_todayGetStaminaCount, sl_todayQuestCounts, sl_todayRefreshQuestCounts, tm_todayTreasureCount,
           tm_todayEventTreasureCount);

    FIELDS(r_redeemedCodes, r_receivedGifts, r_unlockedGifts);

    FIELDS(eq_equipments, eq_hero_equippings, eq_equipings, eq_latestID, eq_enhancementStone, eq_timeLimitEquipments, equipmentSeenRecord,
           eq_skinSetting, eq_skinPose);

    FIELDS(ex_expeditions, ex_todayCount, ex_locked, ex_expeditionsOrder, ex_todayAssignedExpeditions, ex_tutored, de_dailyEventRecord,
           de_lastGrantDays, de_owedSince, rbb_redeemRecords, rbb_boughtScores, lastUpdate, readable_id, former_ids, isUserRated,
           versionIndex, deviceVersions, lastPlayed, lastDevice, dataStructureVersion, isDailyMissionChecking, lastMissionUpdateRecordList);
}

void PlayerSaveData::Describe(Fields& f) {
    VisitFields(f);
    KeepLaterFields(f);
}

// The account's other device may be on a platform that gets its updates earlier.
void PlayerSaveData::KeepLaterFields(Fields& f) {
    if (f.Reading()) {
        Value whole;
        f.Read(whole);
        std::vector<std::string> known;
        Fields names = Fields::NameLister(known);
        VisitFields(names);
        laterFields = std::move(whole.Fields());
        std::erase_if(laterFields, [&known](const auto& field) { return std::ranges::count(known, field.first) > 0; });
    } else if (f.Writing()) {
        for (auto& [name, value] : laterFields) f(name.c_str(), value);
    }
}

PlayerSaveData::Field PlayerSaveData::FieldAt(const void* address) {
    Field found;
    const auto look = [&]<class T>(const char* name, const T& field) {
        constexpr bool IS_COLLECTION = std::ranges::range<T> && !std::is_same_v<T, std::string>;
        if (&field == address) found = {name, IS_COLLECTION, [&field] { return ToValue(field); }};
    };
    VisitFields(look);
    if (found.name.empty()) throw std::logic_error("what has changed is no field of the save");
    return found;
}

}  // namespace game
