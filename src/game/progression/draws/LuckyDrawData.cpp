#include "game/progression/draws/LuckyDrawData.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Numbers.h"
#include "game/NotBuilt.h"

namespace game {

const char* LuckyDrawPool::NameOf(Type type) {
    switch (type) {
        case Type::Minion: return "Minion";
        case Type::Equipment: return "Equipment";
        case Type::EquipmentSet: return "EquipmentSet";
    }
    return "";
}

void PickUpContent::Describe(Fields& f) { FIELDS(ID, percentage, rareInt); }

void LuckyDrawPool::Describe(Fields& f) { FIELDS(type, rarityProbabilities, chestModelIndex, previewImage, pickUps); }

void LuckyDrawData::Describe(Fields& f) { FIELDS(StartDate, EndDate, ID, subIDs, EquipmentBGID, PoolType, EventLimit, NoPatio); }

std::string LuckyDrawData::GetDrawRecordKey() const {
    const std::string kind = LuckyDrawPool::NameOf(PoolType);
    if (subIDs.empty()) return kind + "-" + ToText(ID) + "-" + StartDate.Format("yyyy-MM-dd");
    std::uint64_t product = static_cast<std::uint64_t>(static_cast<std::int64_t>(ID));  // wraps, as the stored keys do
    for (int id : subIDs) product *= static_cast<std::uint64_t>(static_cast<std::int64_t>(id));
    return kind + "-MultiPickUp-" + ToText(static_cast<std::int64_t>(product));
}

void LuckyDrawData::InitScriptabltObject(const std::shared_ptr<LuckyDrawPool>&) { NotBuilt("LuckyDrawData.InitScriptabltObject"); }
void LuckyDrawData::InitWithCurrPickUp(LuckyDrawPool::Type) { NotBuilt("LuckyDrawData.InitWithCurrPickUp"); }
void LuckyDrawData::InitServerData() { isServerData = true; }
void LuckyDrawData::SetUpImageFromStorage(std::function<void()>) { NotBuilt("LuckyDrawData.SetUpImageFromStorage"); }

}  // namespace game
