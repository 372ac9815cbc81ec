#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/Prelude.h"

namespace game {

// Counts what players do.
class FacebookLogEvent {
public:
    enum class TrackingEvent {
        Lose,
        Win,
        StartGame,
        MinionUse,
        SelectAbility,
        Relive,
        Tutorial,
        FirstClear,
        WatchAds,
        SpendCurrency,
        Purchase,
        MPStorePurchase,
        LuckyDraw,
        BundlePurchase,
        FirstClearWithSubLevel,
        RaidBoss,
        NewbieProgress,
    };

    // The one entry. A game mode, product key or other enumeration is given by its name; a game mode may also be
    // its number. A report that lacks values is dropped.
    //     Tracking(TrackingEvent::Win, {NameOf(mode), level, subLevel, mapName});
    //     Tracking(TrackingEvent::LuckyDraw, {poolName, Value::Array{"Sword", "Bow"}});
    //     Tracking(TrackingEvent::BundlePurchase, {IAPManager::NameOf(key), Value::Shared(limitEvent)});
    static void Tracking(TrackingEvent kind, const std::vector<Value>& data);
    static void MutateData(const std::string& path, int count);  // adds to an online counter

    // How far new players get: "StartWave", "Clear" or "Death"; wave -1: the last one that was started.
    static void NewbieEventTracking(const std::string& eventKey, int wave);
    static bool IsNewbieTracking();

    // Purchases, for the social network. They wait until it is ready.
    static void LogPurchasedEvent(int count, const std::string& contentType, const std::string& contentId, const std::string& currency,
                                  double price);
    static void LogCustomPurchaseEvent(int count, const std::string& contentType, const std::string& contentId, const std::string& currency,
                                       double price, const std::string& extra);
    static void EnsureFacebookReady(std::function<void()> action);
};

}  // namespace game
