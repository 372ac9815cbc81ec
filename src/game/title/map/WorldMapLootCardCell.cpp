#include "game/title/map/WorldMapLootCardCell.h"

#include "engine/views/Views.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/run/ending/LootData.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/shop/icons/ProductIcon.h"
#include "game/title/map/WorldMapViewController.h"

namespace game {

REGISTER(WorldMapLootCardCell);

// Of ProductImageTrans, after a minion's and an item's.
static constexpr int OVERFLOW_IMAGE = 2, ENEMY_IMAGE = 3;

void WorldMapLootCardCell::GenerateBasicLootCard(const SingleDropDataWithType& dropData, const Ref<Object>& parent) {
    BundleContent drop = dropData.ToReward();
    if (dropData.type == LootData::Type::Equipment) drop.secondValue = DroppedRarity(drop.firstValue);
    Instantiate(WorldMapViewController::instance->lootCard, parent)->Init(drop);
}

int WorldMapLootCardCell::DroppedRarity(int dataTreeID) {
    const bool isMaterial = PartyManager::instance->equipmentDatabase->data[dataTreeID]->Part == Equipment::Part::Breakthrough;
    return static_cast<int>(isMaterial ? Equipment::Rare::Mythic : Equipment::Rare::Normal);
}

void WorldMapLootCardCell::Init(int act) {
    level = act;
    ShowOnly(ProductImageTrans, OVERFLOW_IMAGE);
}

void WorldMapLootCardCell::Init(const std::shared_ptr<EnemyScriptData>& enemy) {
    constexpr std::array BORDERS{0, 3, 4};  // by EnemyType
    enemyData = enemy;
    ShowOnly(ProductImageTrans, ENEMY_IMAGE);
    BorderImage->color = ReferenceAssets::instance->RareBorderColors.at(BORDERS.at(static_cast<std::size_t>(enemy->EnemyDisplayType)));
    ProductImageTrans.at(ENEMY_IMAGE)->GetComponent<Image>()->SetPicture("EnemyIcon_" + enemy->IconRefKey);
}

void WorldMapLootCardCell::OnClickHandle() {
    if (reward) CellOnClick();
    else if (!enemyData) WorldMapViewController::instance->DisplayLevelDetailView(level, /*isDisplayingLoot=*/true);
}

void WorldMapLootCardCell::Describe(Fields& f) {
    ProductIcon::Describe(f);
    CALLS(OnClickHandle);
}

}  // namespace game
