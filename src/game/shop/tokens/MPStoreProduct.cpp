/*
 * Names the products of a token store for texts and for the save, counts what the player has
 * bought, and turns a product into reward content. Counting hangs on ProductKey: GetBoughtCount
 * reads and AddBoughtRecord writes under the same key, in a record for each event or in one flat
 * record for all other products. AddBoughtRecord checks no limit and takes no payment.
 */
#include "game/shop/tokens/MPStoreProduct.h"

#include "engine/text/Texts.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/rewards/RewardLook.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/tokens/MPStoreData.h"

namespace game {

std::string MPStoreProduct::MessageKey(int id) {
    return id >= 0 && id < std::ssize(MessageProductKeys) ? MessageProductKeys[static_cast<std::size_t>(id)] : "";
}

std::string MPStoreProduct::MessageIconKey(int id) { return MessageKey(id).empty() ? "" : "MessageProductIcon_" + MessageKey(id); }

// With ID 7, rareInt 2 and cellIndex 3 the key ends in _7_2 for an event and in _7_2_3 otherwise.
// Counts already saved are found only while both forms stay as they are.
std::string MPStoreProduct::ProductKey() const {
    return Format(mpType == MPType::Event ? "{0}_{1}_{2}" : "{0}_{1}_{2}_{3}", NameOf(Type), ID, rareInt, cellIndex);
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

BundleContent MPStoreProduct::ToBundleContent() const { return {SameKind<BundleContent::ContentType>(Type).value(), ID, rareInt}; }

// ToBundleContent leaves equipAmount out, so it is added here for the look alone.
RewardLook MPStoreProduct::Look() const {
    BundleContent content = ToBundleContent();
    content.thirdValue = equipAmount;
    return LookOf(content);
}

void MPStoreProduct::Describe(Fields& f) {
    FIELDS(Type, ID, rareInt, equipAmount, BuyLimit, MessageReward, cellIndex, EventRare, mpType, CustomPrice);
}

std::string MPStoreData::GetStoreRecordKey() const { return EndDate.Format("MM-dd-yyyy"); }

}  // namespace game
