#include "game/progression/draws/screen/DrawOrder.h"

#include "game/cloud/database/FacebookLogEvent.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/EquipmentSet.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/shop/cells/ShopDrawCell.h"

namespace game {

DrawOrder::DrawOrder(std::shared_ptr<LuckyDrawData> pool, int count, bool isFree)
    : DrawPool(std::move(pool)), drawCount(count), isFreeDraw(isFree) {
    if (!isFree) redrawPrice = PRICES[Chest()] * (count == 1 ? 1 : ShopDrawCell::PAID_OF_TEN);
}

void DrawOrder::DrawCards() {
    results.clear();
    int failed = 0;
    for (int i = 0; i < drawCount; ++i) {
        const std::vector<LuckyDrawResult> cards = DrawPool->DrawCard();
        results.insert(results.end(), cards.begin(), cards.end());
        if (cards.empty()) ++failed;
    }
    if (failed > 0 && !isFreeDraw) PlayerSaveDataManager::instance->UpdateGem(redrawPrice * failed / drawCount);
    if (DrawPool->PoolType == LuckyDrawPool::Type::Minion) PlayerSaveDataManager::instance->SaveMinionCardCount();
    SaveChanged(Save().iap_drawCounts);
    Track();
}

void DrawOrder::LowerPrice() {
    constexpr int STEP = 5;
    if (drawCount == 1 && redrawPrice > SINGLE_DRAW_DISCOUNT_MIN[Chest()]) redrawPrice -= STEP;
}

void DrawOrder::Track() const {
    const PartyManager& party = *PartyManager::instance;
    const auto rarityOf = [](const LuckyDrawResult& card) { return "-" + NameOf(static_cast<Equipment::Rare>(card.rareInt)); };
    Value::Array names;
    for (const LuckyDrawResult& card : results) {
        if (DrawPool->PoolType == LuckyDrawPool::Type::Minion) {
            names.emplace_back(party.minionDatabase->datas[card.ID]->Name);
        } else if (DrawPool->PoolType == LuckyDrawPool::Type::Equipment) {
            names.emplace_back(party.equipmentDatabase->data[card.ID]->Name + rarityOf(card));
        } else {
            const int set = party.equipmentDatabase->data[card.ID]->EquipmentSetID;
            const Value name(party.equipmentSetDatabase->data[set]->Name + rarityOf(results.front()));
            if (std::ranges::count(names, name) == 0) names.push_back(name);
        }
    }
    FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::LuckyDraw, {DrawPool->GetPoolName(), names});
}

}  // namespace game
