// The token store and the pick-up pools, which change by the week.
#include "engine/text/Texts.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/schedule/ShopAvailableSetting.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/shop/tokens/EventMPStoreView.h"
#include "game/shop/tokens/MPStoreData.h"

namespace game {

void ShopAvailableSetting::Describe(Fields& f) { FIELDS(isHidePickUp, isHideEquipmentMPStore, isHideMinionMPStore, isHideEmeraldMPStore); }

void IAPManager::SetUpMPStore() {
    if (!mpStoreRoutine) mpStoreRoutine = StartRoutine(MPStoreUpdate());
}

// What was bought in the last one no longer counts.
static void BeginWeek(const std::string& key) {
    if (Save().mp_recordID == key) return;
    Save().mp_recordID = key;
    Save().mp_purchaseRecord.clear();
    SaveChanged(Save().mp_recordID, Save().mp_purchaseRecord);
}

Routine IAPManager::MPStoreUpdate() {
    for (;;) {
        while (!FirebaseUtility::IsClockSet()) co_await NextFrame();
        FirebaseUtility::GetAllMPStoreData([this](std::vector<std::shared_ptr<MPStoreData>> weeks) { mpStoreDatas = std::move(weeks); });
        const std::shared_ptr<MPStoreData> week = mpStoreDatas.front();
        Log::Info("Shop setting up... | remaining: " + ToText(mpStoreDatas.size()));
        FirebaseLoginManager::instance->CatchUp([week] { BeginWeek(week->GetStoreRecordKey()); }, /*isServerThere=*/false);
        IsMPStoreAvailable = true;
        if (ShopViewController::instance) ShopViewController::instance->SetMPStore(week);
        if (EventMPStoreView::instance) EventMPStoreView::instance->UpdateMPCountText();  // a market has its goods anew
        co_await WaitForClock(week->EndDate);
    }
}

Routine IAPManager::PickUpUpdate() {
    while (!pickUpDrawDatas.Get(LuckyDrawPool::Type::Minion).empty()) {
        const DateTime now = FirebaseUtility::GetDateTime();
        std::vector<DateTime> changes;
        for (auto& [type, pools] : pickUpDrawDatas) {
            std::erase_if(pools, [&](const auto& pool) { return pool->EndDate <= now; });
            for (const std::shared_ptr<LuckyDrawData>& pool : pools) {
                pool->isNotAvailable = now < pool->StartDate;
                changes.push_back(pool->isNotAvailable ? pool->StartDate : pool->EndDate);
            }
        }
        FirebaseLoginManager::instance->CatchUp([this] { RemoveAllEndedDrawCounts(); }, /*isServerThere=*/false);
        if (ShopViewController::instance) ShopViewController::instance->SetUpPickUp(/*init=*/true);
        ClearLimitCell(nullptr);
        if (std::ranges::any_of(pickUpDrawDatas, [](const auto& entry) { return entry.second.empty(); })) {
            Load(&FirebaseUtility::GetPickUpData, &IAPManager::PickUpsLoaded);  // the game has been in memory for weeks
            co_return;
        }
        co_await WaitForClock(std::ranges::min(changes));
    }
}

void IAPManager::RemoveAllEndedDrawCounts() {
    if (!pickUpDrawDatas.isWhole || GameManager::instance->isClockBehind) return;
    OrderedMap<std::string, int>& counts = Save().iap_drawCounts;
    OrderedMap<std::string, int> running;
    for (const auto& [type, pools] : pickUpDrawDatas)
        for (const std::shared_ptr<LuckyDrawData>& pool : pools)
            if (const std::string key = pool->GetDrawRecordKey(); counts.contains(key)) running[key] = counts.at(key);
    if (running.size() == counts.size()) return;
    counts = std::move(running);
    SaveChanged(counts);
}

}  // namespace game
