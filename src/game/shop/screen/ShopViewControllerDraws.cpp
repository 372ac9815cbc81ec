// Chests and pick-up pools.
#include "game/shop/screen/ShopViewController.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/progression/draws/screen/NewLuckyDrawUIController.h"
#include "game/shop/adverts/AdsCell.h"
#include "game/shop/cells/ShopDrawCell.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/schedule/ShopAvailableSetting.h"

namespace game {

std::shared_ptr<LuckyDrawData> ShopViewController::DrawPool(int number) const {
    auto pool = std::make_shared<LuckyDrawData>();
    if (number == MINION_PICK_UP || number == EQUIPMENT_PICK_UP) pool->InitWithCurrPickUp(KindOfPool(number));
    else if (number >= 0 && number < std::ssize(BundleDrawPools)) pool->InitScriptabltObject(BundleDrawPools.at(number));
    else return nullptr;
    return pool;
}

// Also before the title is there.
bool ShopViewController::HasPool(int number) {
    if (number == MINION_PICK_UP || number == EQUIPMENT_PICK_UP) return true;
    return number >= 0 && number < std::ssize(Content::GetTemplate("ShopView")->GetComponent<ShopViewController>()->BundleDrawPools);
}

LuckyDrawPool::Type ShopViewController::KindOfPool(int number) {
    if (instance && number >= 0 && number < std::ssize(instance->BundleDrawPools)) return instance->BundleDrawPools.at(number)->type;
    return number == EQUIPMENT_PICK_UP ? LuckyDrawPool::Type::Equipment : LuckyDrawPool::Type::Minion;
}

void ShopViewController::SetUpPickUp(bool init) {
    const IAPManager& schedule = *IAPManager::instance;
    if (init && schedule.shopAvailableSetting && !schedule.shopAvailableSetting->isHidePickUp)
        for (const auto& [type, pools] : schedule.pickUpDrawDatas) UpdatePickUpCells(type, pools);
    const DateTime now = FirebaseUtility::GetDateTime();
    for (auto& [name, pickUp] : shopPickUpCellDatas) pickUp.timer = (pickUp.cell->luckyDrawData->EndDate - now).TotalSeconds();
}

// A later pool stands above an earlier one.
void ShopViewController::UpdatePickUpCells(LuckyDrawPool::Type type, const std::vector<std::shared_ptr<LuckyDrawData>>& pools) {
    if (type == LuckyDrawPool::Type::EquipmentSet) return;  // they have neither a name nor a banner
    for (auto at = shopPickUpCellDatas.begin(); at != shopPickUpCellDatas.end();) {
        const Ref<ShopDrawCell> cell = at->second.cell;
        const std::shared_ptr<LuckyDrawData>& pool = cell->luckyDrawData;
        const bool isOver = pool->PoolType == type && (pool->isNotAvailable || std::ranges::count(pools, pool) == 0);
        if (isOver) Destroy(cell->object);
        at = isOver ? shopPickUpCellDatas.erase(at) : std::next(at);
    }
    for (const std::shared_ptr<LuckyDrawData>& pool : pools) {
        if (pool->isNotAvailable || pool->pickUpData.empty() || shopPickUpCellDatas.contains(pool->GetPoolName())) continue;
        const Ref<ShopDrawCell> cell = Instantiate(pickUpCell, drawCellContainers.at(static_cast<std::size_t>(type)));
        cell->object->SetSiblingIndex(0);
        shopPickUpCellDatas[pool->GetPoolName()].cell = cell;
        cell->SetUpServerPickUp(pool);
    }
}

void ShopViewController::StartDrawingSetUp(const std::shared_ptr<LuckyDrawData>& pool, int count, bool isFreeDraw) {
    NewLuckyDrawUIController::Open(pool, count, isFreeDraw);
}

void ShopViewController::ShowPickUpItemDetail(const LuckyDrawData& poolData) {
    if (poolData.pickUpData.empty() || poolData.PoolType == LuckyDrawPool::Type::EquipmentSet) return;
    poolData.GetPickUpBundleContent()->ShowDetail();
}

bool ShopViewController::CheckRedeemPickUpByDrawCount(const std::string& key, int targetRarity) {
    OrderedMap<std::string, int>& counts = Save().iap_drawCounts;
    if (!counts.contains(key)) {
        Log::Error("can't find key - " + key + " in PlayerSaveDataManager.data.iap_drawCounts");
        return false;
    }
    const int cost = PICK_UP_PATIO_COUNTS.at(targetRarity);
    if (counts.at(key) < cost) return false;
    counts.at(key) -= cost;
    SaveChanged(counts);
    return true;
}

void ShopViewController::UpdateNotiIcon(int addOn) {
    notiIconCount += addOn;
    notiIconText->text = ToText(notiIconCount);
    notiIcon->SetActive(notiIconCount > 0);
}

void ShopViewController::UpdateSkipAdsText() {
    for (const Ref<AdsCell>& offer : object->GetComponentsInChildren<AdsCell>()) {
        offer->AdsCellSetSkipAdsText();
        offer->CheckAvailableVideo();
    }
}

}  // namespace game
