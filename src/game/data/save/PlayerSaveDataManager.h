#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"
#include "game/run/levels/GameMode.h"
#include "game/shop/purchases/ProductKey.h"

namespace game {

class PlayerSaveData;
struct RedeemCodeData;

// Owns the save document and writes it. One for the whole application.
//
// The operations that change the document save what they change. None checks a balance or shows a message: callers do.
class PlayerSaveDataManager : public Component {
public:
    static inline Ref<PlayerSaveDataManager> instance;
    static inline std::shared_ptr<PlayerSaveData> data;  // none until the start-up has read it
    static constexpr int PLAYER_MAX_LEVEL = 139;
    // Keys that the preferences store takes over from the engine's, once.
    static constexpr std::array SAVE_STRING_KEYS{"data", "version", "GetStaminaDate", "usingLanguage", "LastMap"};
    static constexpr std::array SAVE_INT_KEYS{"dataLinkedToServer", "isNightmareMode", "GameClearLevelMsg", "TodayGetStaminaCount",
                                              "AbilityTutorial",    "DeviceQuality",   "isHapticOn",        "isMusicOn",
                                              "isSoundOn",          "AskedForReview",  "TryCount",          "TryCount-0",
                                              "TryCount-8",         "TryCount-16",     "TryCount-26",       "TryCount-36",
                                              "TryCount-44",        "TryCount-52",     "TryCount-62"};

    int playerRequiredExp = 0;                      // for the next player level
    GameMode currGameMode = GameMode::NormalLevel;  // of the run that is played or prepared
    int startGameWeekday = 0;                       // of the daily dungeon that is played, Sunday 0
    bool inited = false;
    int writtenVersion = 0;        // of the document when it was written last
    int showLevelBundlePopUp = 0;  // an IAPManager::ProductKey that the title is to offer; 0: none
    std::shared_ptr<OrderedMap<std::string, std::shared_ptr<RedeemCodeData>>> GiftDatas;  // none until they are read
    bool isSkipAds = false;                                                               // this and the next are kept by the period passes
    bool isEventMPBonus = false;

    // --- The document ---
    // Queues one local write, 0.2 s of real time later; requests until then are part of it.
    void SaveData(bool forceUpdate = false);
    void Write();                          // now, in one write with whatever else has changed in the preferences
    void WritePending();                   // the same, and the document only when it has changed
    void FieldChanged(const void* field);  // this and the next two are called through the functions below
    void FieldCaughtUp(const void* field);
    void EntryChanged(const void* map, const std::string& key, bool isRemoved);
    void ReadGifts();
    void LoadAllData();  // prepares the game's state from a new document
    void ReInit();       // after a log-out: a new document
    void SaveUsingMinionList();
    void SaveMinionCardCount();
    void SaveUpgrade();
    void UpdateDataFromOldVersion();

    // --- Currencies and stamina ---
    void UpdateCoin(std::int64_t amount, bool add = true);
    void UpdateGem(std::int64_t amount, bool add = true);
    void UpdateMinionUpgradeItem(std::int64_t amount, int Rarity, bool add = true);
    void UpdateEnhancementStone(int amount, bool add = true);
    static int MaxStamina();
    void GainStamina(int amount);  // may go above the cap
    // What the player has asked for and not yet got: a run, an expedition, a doubled reward. TitleViewMenuManager::IsStaminaEnough
    // notes it, SpendStamina alone takes it.
    struct Price {
        int stamina = 0;
        std::string dungeon;  // whose plays of the day are counted; empty: none
    };
    Price notedPrice;
    void SpendStamina();

    // --- Experience, levels and what a run gave ---
    static int PlayerRequiredExp(int level);
    static int PlayerRequiredExp();
    void GainPlayerExp(int amount, bool& levelUp);
    void GainPlayerExp(int amount);
    int UpdateNewLevel(int level) const;  // converts a level number of the oldest layout
    int GetCurrHeroID() const;            // of the current run
    bool UnlockHero(int heroID);          // false: owned already, and its gems are given back
    void ClearLevel(bool isWin);
    void UpdateTagEnemyKillCounts(const std::vector<int>& counts);
    void SaveFinshGameData(bool ExtraReward = false);
    int GetAndSaveEventMP(bool isWin, const std::string& eventKey, int multiplier);

    // --- Limited purchases ---
    bool CheckBundleReachBoughtLimit(ProductKey productKey, const std::string& eventKey) const;  // true: can't be bought now
    int GetBundleBoughtCount(ProductKey productKey, const std::string& eventKey) const;
    // Empty for an unknown product. Those that come back have another one in each period.
    std::string GetIAPProductKeyString(ProductKey productKey, const std::string& eventKey, const DateTime& day) const;
    void SetBundleBought(ProductKey productKey, const std::string& eventKey, std::optional<DateTime> paidOn = {});  // none: now

    // --- Expedition board ---
    static void DeleteExpiredExpeditions(bool saveData = true);
    static double MinExpeditionTime();  // end of the first one that runs, ms since 1970; -1: none runs
    void DebugExpedition();

    int GetGiftCount() const;  // not taken yet
    void ShowEditProfilePopUp();

    static std::string LongToShortString(std::int64_t i);  // "1.5k"
    static std::string FormatTimeSpan(TimeSpan t);         // "1:01:01:01"

    void OnCreate() override;
    void OnUpdate() override;
    void OnPause(bool paused) override;
    void OnFocus(bool focused) override;
    void OnQuit() override;

private:
    Routine SaveDataDelay();
    void WriteBeforeLeaving();
    void LoadFirstTime(std::string& step);
    void ConvertOldLevels();
    void MoveOldEventTokens();
    void SeeLatestLevel();
    void LevelUp();
    void StaminaIsFull();

    void RecordMainLevel(const int& progress);
    void RecordWorldEndCatchUp(int reached);
    void RecordMapName();
    void RecordDescendedLevel();
    int RunLevelNumber() const;
    int EventTokens(bool isWin) const;

    bool isSavePending = false;
};

// The player's save.
inline PlayerSaveData& Save() { return *PlayerSaveDataManager::data; }

// These fields of the save have changed: they go to the online copy and to the local one. Throws for anything else, such as a copy.
//     Save().iap_gem -= price;
//     SaveChanged(Save().iap_gem, Save().p_minionCards);
template <class... T> void SaveChanged(const T&... fields) { (PlayerSaveDataManager::instance->FieldChanged(&fields), ...); }

// The same for what no press has caused, such as the time, a start or a look at a screen. That isn't played: when another device has gone
// on with the game meanwhile, nobody is asked about it. A whole operation: FirebaseLoginManager::CatchUp.
template <class... T> void SaveCaughtUp(const T&... fields) { (PlayerSaveDataManager::instance->FieldCaughtUp(&fields), ...); }

// The same for one entry of a map, which was added, changed or removed: SaveEntryChanged(Save().eq_equipments, id).
template <class K, class V> void SaveEntryChanged(const OrderedMap<K, V>& map, const std::type_identity_t<K>& key) {
    PlayerSaveDataManager::instance->EntryChanged(&map, Value(key).ToText(), /*isRemoved=*/!map.contains(key));
}

}  // namespace game
