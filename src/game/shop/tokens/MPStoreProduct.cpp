#include "game/shop/tokens/MPStoreProduct.h"

#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

std::string MPStoreProduct::MessageIconKey(int id) {
    if (id < 0 || id >= std::ssize(MessageProductKeys)) return {};
    return std::string("MessageProductIcon_") + MessageProductKeys[static_cast<std::size_t>(id)];
}

int MPStoreProduct::GetBoughtCount(const std::string& eventKey) const {
    if (!PlayerSaveDataManager::data) return 0;
    if (mpType == MPType::Event) return Save().mp_eventPurchaseRecords.Get(eventKey).Get(ProductKey());
    return Save().mp_purchaseRecord.Get(ProductKey());
}

void MPStoreProduct::AddBoughtRecord(int count, const std::string& eventKey) const {
    if (mpType == MPType::Event) {
        Save().mp_eventPurchaseRecords[eventKey][ProductKey()] += count;
        SaveEntryChanged(Save().mp_eventPurchaseRecords, eventKey);
    } else {
        Save().mp_purchaseRecord[ProductKey()] += count;
        SaveChanged(Save().mp_purchaseRecord);
    }
}

void MPStoreProduct::ShowDetail() const {
    if (ID < 0) return;
    if (Type == ProductType::Equipment) {
        const auto item = PartyManager::instance->equipmentDatabase->data[ID];
        if (item && !item->SkinOnly) ReferenceAssets::instance->DisplayNewEquipmentView(ID, rareInt, /*showNewLabel=*/false);
    } else if (Type == ProductType::Minion) {
        const auto minion = PartyManager::instance->minionDatabase->datas[ID];
        if (!minion || minion->rare == CharacterRarity::NotAvailable) return;
        ReferenceAssets::instance->DisplayNewCardView(minion, /*showNewLabel=*/false, /*level=*/0, /*playerLevel=*/-1);
    }
}

}  // namespace game
