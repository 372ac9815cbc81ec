// What a pool holds, and what it is called.
#include "game/progression/draws/LuckyDrawData.h"

#include "engine/text/Numbers.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/EquipmentSet.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/shop/purchases/IAPManager.h"

namespace game {

namespace {
constexpr int RARE = 1, EPIC = 2;

// Shares of a main pick-up.
constexpr std::array MINION_PICK_UP_RATES{0.2f, 0.15f, 0.05f, 0.02f};  // by its rarity
constexpr float RARE_ITEM_RATE = 0.075f, EPIC_ITEM_RATE = 0.025f;
constexpr float SECONDARY_FACTOR = 0.25f;
}  // namespace

void LuckyDrawData::Describe(Fields& f) { FIELDS(StartDate, EndDate, ID, subIDs, EquipmentBGID, PoolType, EventLimit, NoPatio); }

// --- From an authored pool ---

void LuckyDrawData::InitScriptabltObject(const std::shared_ptr<LuckyDrawPool>& pool) {
    isServerData = false;
    NoPatio = true;
    Name = pool->key;
    PoolType = pool->type;
    pickUpData = pool->pickUps;
    chestModelIndex = pool->chestModelIndex;
    rarityProbabilities = pool->rarityProbabilities;
    previewInfoImage = pool->previewImage;

    const auto lowest = std::ranges::find_if(rarityProbabilities, [](float share) { return share > 0; });
    if (lowest != rarityProbabilities.end()) minRarity = static_cast<int>(lowest - rarityProbabilities.begin());
    else if (!pickUpData.empty()) minRarity = std::ranges::min(pickUpData, {}, &PickUpContent::rareInt).rareInt;
    FindMainPickUp();
}

// It is the one with the likeliest entry; of equal ones, the one that is listed first.
void LuckyDrawData::FindMainPickUp() {
    OrderedMap<int, float> likeliest;
    for (const PickUpContent& entry : pickUpData) likeliest[entry.ID] = std::max(likeliest[entry.ID], entry.percentage);
    ID = -1;
    for (const auto& [id, share] : likeliest)
        if (ID < 0 || share > likeliest.at(ID)) ID = id;
    subIDs.clear();
    for (const auto& [id, share] : likeliest)
        if (id != ID) subIDs.push_back(id);
}

// --- From live records ---

void LuckyDrawData::InitServerData() {
    isServerData = true;
    Name.clear();
    pickUpData.clear();
    SetUpPickUpContent(ID, /*isMainPickUp=*/true);
    for (const int id : subIDs) SetUpPickUpContent(id, /*isMainPickUp=*/false);
    ShareOutRarities();
}

bool LuckyDrawData::HasEnded() const { return isServerData && EndDate <= FirebaseUtility::GetDateTime(); }

void LuckyDrawData::InitWithCurrPickUp(LuckyDrawPool::Type poolType) {
    isServerData = false;
    Name = "CurrPickUpPool_" + NameOf(poolType);
    PoolType = poolType;
    pickUpData.clear();
    for (const std::shared_ptr<LuckyDrawData>& pool : IAPManager::instance->pickUpDrawDatas.Get(poolType))
        if (!pool->isNotAvailable) pickUpData.insert(pickUpData.end(), pool->pickUpData.begin(), pool->pickUpData.end());
    ShareOutRarities();
}

// The dear chest's shares, less what the pick-ups take. A rarity that has none to give takes it from the rare ones.
void LuckyDrawData::ShareOutRarities() {
    isNotAvailable = true;
    chestModelIndex = 1;
    minRarity = RARE;
    rarityProbabilities = {0, 0.8f, 0.2f};
    for (const PickUpContent& entry : pickUpData) rarityProbabilities[entry.rareInt == EPIC ? EPIC : RARE] -= entry.percentage;
}

void LuckyDrawData::SetUpPickUpContent(int id, bool isMainPickUp) {
    if (PickUpName(id).empty()) return Log::Warning("A pick-up names " + ToText(id) + ", which the tables don't hold");
    const auto add = [&](int rarity, float rate) { pickUpData.push_back({id, isMainPickUp ? rate : rate * SECONDARY_FACTOR, rarity}); };
    if (PoolType == LuckyDrawPool::Type::Minion) {
        const int rarity = static_cast<int>(Tables::Get<MinionDatabase>()->datas[id]->rare);
        if (rarity < std::ssize(MINION_PICK_UP_RATES)) add(rarity, MINION_PICK_UP_RATES[rarity]);
        return;
    }
    const bool isSet = PoolType == LuckyDrawPool::Type::EquipmentSet;
    if (isSet || Tables::Get<EquipmentDatabase>()->data[id]->MinRarity <= Equipment::Rare::Rare) add(RARE, RARE_ITEM_RATE);
    add(EPIC, EPIC_ITEM_RATE);
}

// --- Names ---

std::string LuckyDrawData::PickUpName(int id) const {
    const auto nameIn = [id](const auto& table) { return table.Has(id) ? table[id]->Name : std::string(); };
    switch (PoolType) {
        case LuckyDrawPool::Type::Minion: return nameIn(Tables::Get<MinionDatabase>()->datas);
        case LuckyDrawPool::Type::Equipment: return nameIn(Tables::Get<EquipmentDatabase>()->data);
        case LuckyDrawPool::Type::EquipmentSet: return nameIn(Tables::Get<EquipmentSetDatabase>()->data);
    }
    return {};
}

std::string LuckyDrawData::PickUpTerm(int id) const {
    constexpr std::array PREFIXES{"C_", "EQ_", "EQSet_"};
    const std::string name = PickUpName(id);
    return name.empty() ? name : PREFIXES.at(static_cast<std::size_t>(PoolType)) + name;
}

std::string LuckyDrawData::GetPoolName() {
    if (!Name.empty()) return Name;
    if (PoolType == LuckyDrawPool::Type::EquipmentSet) {
        Log::Error("Equipment set name is not set!");
        return Name;
    }
    const std::string pickUp = PickUpName(ID);
    return Name = "LuckyDrawPool_" + NameOf(PoolType) + "_" + (pickUp.empty() ? ToText(ID) : pickUp);
}

std::string LuckyDrawData::GetDrawRecordKey() const {
    const std::string& kind = NameOf(PoolType);
    if (subIDs.empty()) return kind + "-" + ToText(ID) + "-" + StartDate.Format("yyyy-MM-dd");
    std::uint64_t product = static_cast<std::uint64_t>(static_cast<std::int64_t>(ID));  // wraps, as the stored keys do
    for (int id : subIDs) product *= static_cast<std::uint64_t>(static_cast<std::int64_t>(id));
    return kind + "-MultiPickUp-" + ToText(static_cast<std::int64_t>(product));
}

std::shared_ptr<BundleContent> LuckyDrawData::GetPickUpBundleContent() const {
    using Type = BundleContent::ContentType;
    if (PoolType == LuckyDrawPool::Type::Minion) return std::make_shared<BundleContent>(Type::Minion, ID);
    if (PoolType == LuckyDrawPool::Type::Equipment) return std::make_shared<BundleContent>(Type::Equipment, ID, EPIC);
    Log::Error("Unexpected type of pool");
    return std::make_shared<BundleContent>();
}

}  // namespace game
