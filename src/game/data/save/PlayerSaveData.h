#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"

namespace game {

class Equipment;
class Hero;
class LuckyDrawData;
struct Expedition;

// The player's whole progress. One document is live at a time: PlayerSaveDataManager::data.
//
// The names of its fields are the members of the JSON in the local store and below the player's online node,
// where clearedLevelNames alone has another one. Whoever changes a field calls SaveChanged with it.
class PlayerSaveData {
public:
    static constexpr int MAX_POSE_COUNT = 6;
    static constexpr int EMPTY_MINION = 8192;  // in p_usingMinion
    using Equippings = std::array<int, 8>;     // item IDs: weapon, head, 2 accessories, shoes, chest, 2 rings; 0 none

    PlayerSaveData();  // a new player's
    ~PlayerSaveData();

    // --- Progress. A level number is an act's `levelBase` plus the sub-level. ---
    int level = 0;  // of the oldest layout, converted at loading
    int normal_level = 0;
    int nightmare_level = 0;
    int hell_level = 0;
    int worldend_level = 0;
    int notRedeemLevel = -1;                                // reached, but its reward is not handed out yet; -1: none
    int notRedeemMode = -1;                                 // the GameMode of that clear; -1: an older game stored it
    int latestSeenLevel = 0;                                // last act shown on the world map, plus one
    std::int64_t clearedDailyMission = 0;                   // bit weekday + 7 × level
    OrderedMap<std::string, int> clearedDescendedDungeons;  // bit 2 × difficulty
    std::vector<int> m_redeemedMissionID;
    std::vector<std::string> clearedLevelNames;

    // --- Profile ---
    int pl_playerLevel = 0;                    // 0 to 139
    int pl_playerExp = 0;                      // inside the level
    int pl_tagInt = 0;                         // on leaderboards
    std::optional<std::string> pl_playerName;  // none: GetDefaultName()
    int pl_iconIndex = 1;
    bool pl_uploadedIcon = false;
    std::vector<int> pl_ownedIcons;

    // --- Purchases and currencies ---
    bool iap_boughtWelcomeBundle = false;
    bool iap_boughtForestBundle = false;
    bool iap_boughtBlazingBundle = false;
    std::int64_t iap_coin = 0;
    std::int64_t iap_gem = 0;
    std::int64_t iap_minionUpgradeItem = 0;
    std::int64_t iap_epicMinionUpgradeItem = 0;
    OrderedMap<std::string, int> iap_drawCounts;
    std::vector<std::int64_t> iap_chestTimersMS;   // when each of the 4 free chests is free again, ms since 1970
    std::vector<std::string> iap_boughtLimitSale;  // one entry a purchase
    std::vector<std::string> iap_boughtLimitSale_byGems;

    using Draws = std::array<int, 2>;                  // the pool, as a reward names it, and how many
    std::vector<std::string> iap_grantedTransactions;  // of all purchases, so that none is granted twice
    struct Paid {
        std::string product, transaction, payload;  // as the store told them
        bool isOwed = false;                        // it came along from another copy of the save, and isn't granted in this one yet
        int firstDay = 0;                           // of a pass: from when its days count, in days since 1970

        void Describe(Fields& f);
    };
    std::vector<Paid> iap_purchases;                             // the latest ones, and all that are owed
    OrderedMap<std::string, std::string> iap_lastPassGifts;      // by pass: the code of its latest gift that the server has
    OrderedMap<std::string, std::int64_t> iap_passEnds;          // by pass, as it was last read, ms since 1970
    OrderedMap<std::string, std::vector<int>> iap_passDaysOwed;  // by pass: days since 1970 whose gift the server doesn't have yet
    std::vector<Draws> owedDraws;                                // given as a reward, but not made yet
    struct Unsent {
        std::string kind, key, what;  // `what` is JSON

        bool operator==(const Unsent&) const = default;
        void Describe(Fields& f);
    };
    std::vector<Unsent> outbox;  // see Outbox.h

    // --- Token stores ---
    int mp_minionMP = 0;     // amethysts
    int mp_equipmentMP = 0;  // rubies
    int mp_emarald = 0;
    std::int64_t mp_eventMP = 0;  // this, mp_eventRecordID and mp_eventPurchaseRecord: of one event, moved at loading
    std::optional<std::string> mp_recordID;
    std::optional<std::string> mp_eventRecordID;
    OrderedMap<std::string, int> mp_purchaseRecord;
    OrderedMap<std::string, int> mp_eventPurchaseRecord;
    OrderedMap<std::string, int> mp_eventMPRecords;                                 // tokens by event
    OrderedMap<std::string, OrderedMap<std::string, int>> mp_eventPurchaseRecords;  // by event and product

    // --- Minions and heroes ---
    std::array<int, 3> p_usingMinion{EMPTY_MINION, EMPTY_MINION, EMPTY_MINION};
    OrderedMap<int, int> p_minionCards;               // spare ones
    OrderedMap<int, int> p_minionLevels;              // a minion is owned when it has an entry
    OrderedMap<int, std::string> p_timeLimitMinions;  // "level before|MM-dd-yyyy"; -1: not owned before
    OrderedMap<int, int> h_heroLevels{{1, 0}};        // a hero is owned when it has an entry
    int h_leader = 1;

    // --- Tutorial and missions ---
    int t_tutorialPhase = 0;  // 0: the first run is not won yet
    bool t_haveUpgradeMinion = false;
    bool t_haveBreakthrough = false;
    int t_newbieTrackingIndex = 0;
    int m_openChestCount = 0;  // this and four below: today's
    int m_getInStageCount = 0;
    int m_heroLevelUpCount = 0;
    int m_dailyQuestClearCount = 0;
    int m_equipmentLevelUpCount = 0;
    std::vector<int> m_redeemRecords;       // by Mission::MissionType; old documents hold fewer
    std::int64_t lastMissionUpdate = 0;     // last day check, ms since 1970
    std::vector<int> m_tagEnemyKillCounts;  // by EnemyScriptData::Tag
    int m_trialModeClearHeroField = 0;      // bit hero

    // --- Stamina and daily counters ---
    int s_stamina = 20;
    std::int64_t s_staminaTimerMS = 0;  // when it is full again, ms since 1970; -1: it is full
    int s_todayGetStaminaCount = 0;
    OrderedMap<std::string, int> sl_todayQuestCounts;
    OrderedMap<std::string, int> sl_todayRefreshQuestCounts;
    int tm_todayTreasureCount = 0;
    int tm_todayEventTreasureCount = 0;

    // --- Gifts and codes ---
    std::vector<std::string> r_redeemedCodes;
    std::vector<std::string> r_receivedGifts;
    std::vector<std::string> r_unlockedGifts;

    // --- Equipment ---
    OrderedMap<int, std::shared_ptr<Equipment>> eq_equipments;  // owned items by their ID
    OrderedMap<int, Equippings> eq_hero_equippings;             // by hero
    Equippings eq_equipings{};                                  // of the oldest layout
    int eq_latestID = 0;                                        // last item ID given out
    int eq_enhancementStone = 0;
    OrderedMap<int, std::string> eq_timeLimitEquipments;  // last day, "MM-dd-yyyy"
    std::optional<std::string> equipmentSeenRecord;       // definition IDs, joined by "|"
    // By hero, for each slot a definition ID: 0 to 7 as worn, 8 hair, 9 the face's number. 0: the worn item's own
    // look, -1: none. It has 10 entries; old documents hold others.
    OrderedMap<int, std::vector<int>> eq_skinSetting;
    OrderedMap<int, OrderedMap<int, int>> eq_skinPose;

    // --- Expeditions, events, book-keeping ---
    OrderedMap<int, std::shared_ptr<Expedition>> ex_expeditions;
    int ex_todayCount = -1;  // -1: expeditions have not begun
    int ex_locked = 3;       // of six slots
    std::vector<int> ex_expeditionsOrder;
    std::vector<int> ex_todayAssignedExpeditions;
    bool ex_tutored = false;
    OrderedMap<std::string, int> de_dailyEventRecord;             // by login event: its latest day, from 0
    OrderedMap<std::string, int> de_lastGrantDays;                // and when that was, in days since 1970
    OrderedMap<std::string, int> de_owedSince;                    // the first of its days that is owed: only another copy has had it
    OrderedMap<std::string, std::vector<int>> rbb_redeemRecords;  // by event: for each pass level a bit a track
    OrderedMap<std::string, int> rbb_boughtScores;                // by event: how much of its total gems have bought
    std::int64_t lastUpdate = 0;
    std::string readable_id;
    std::vector<std::string> former_ids;  // with accounts that the game has left: what they paid for is still owed
    bool isUserRated = false;
    int versionIndex = 0;                         // online updates so far
    OrderedMap<std::string, int> deviceVersions;  // who has played, and up to which of them (SaveCopies.h)
    std::int64_t lastPlayed = 0;                  // when, in ms since 1970
    std::string lastDevice;                       // and on which model of a device
    int dataStructureVersion = 0;
    bool isDailyMissionChecking = false;
    std::vector<std::string> lastMissionUpdateRecordList;

    // --- What heroes wear ---
    Equippings& GetCurrEquippings();                // the leader's; made when missing
    Equippings TryGetEquippings(int heroID) const;  // a copy; 8 zeros for a hero without an entry
    void SetCurrEquipping(int position, int id);    // the caller saves
    int SkinAt(int heroID, int slot) const;         // 0 when there is no such entry

    // --- Looks of the spawned hero; these save ---
    void SetEquipmentSkin(int slot, int dataTreeID);
    void SetFaceSkin(int faceId);
    static bool EquipmentWithForceSkin(int dataTreeID, int skinID);

    // --- Answers ---
    bool IsPlayerMaxLevel() const;  // a full bar at the top level
    static std::string GetDefaultName();
    static int LevelToAct(int level);
    int GetDrawCount(const LuckyDrawData& drawData) const;
    void AddDrawCount(const LuckyDrawData& drawData);  // the caller saves

    // From the JSON of a stored copy. A member that can't be read is reported and keeps its default; throws when
    // the text is no JSON at all.
    static std::shared_ptr<PlayerSaveData> Read(std::string_view json, bool* isWhole = nullptr);
    // A new save counts from the device's clock, which may be far ahead of the game's.
    void CapChestTimers(const DateTime& now);
    void Mend();  // what a stored copy may hold but the rules can't work with
    // This copy goes on in its place. What was paid for there alone, and the gifts of days that only it has had, are owed to the player.
    void TakeAlong(const PlayerSaveData& other);
    void Describe(Fields& f);

    struct Field {
        std::string name;
        bool isCollection = false;
        std::function<Value()> written;  // as it stands then
    };
    Field FieldAt(const void* address);  // throws when none of this document's is there

private:
    Value::Members laterFields;  // that only a later version of the game knows: they stay in each copy

    template <class Visitor> void VisitFields(Visitor& f);
    void KeepLaterFields(Fields& f);
    bool IsKeptLook(int heroID, int slot, int dataTreeID) const;
    void TakeOffLook(const Ref<Hero>& hero, int slot, int dataTreeID);
    void PutOnLook(const Ref<Hero>& hero, int slot, int dataTreeID);
    int WornDefinition(int heroID, int slot) const;  // -1: nothing is worn there
    void SaveSkinSetting();
};

// What gems were spent on.
struct GemsSpendRecord {
    std::int64_t value = 0;
    std::string log;

    void Describe(Fields& f);
};

}  // namespace game
