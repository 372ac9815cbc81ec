// Limited purchases, and the expedition board.
#include <limits>

#include "engine/text/Texts.h"
#include "game/cloud/database/BestKnownTime.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/run/levels/MapLevelSetting.h"

namespace game {

namespace {

using ProductKey = IAPManager::ProductKey;

bool IsSkinBundle(ProductKey key) {
    return (key >= ProductKey::SkinBundleA && key <= ProductKey::SkinBundleE) || key == ProductKey::SkinBundleF ||
           key == ProductKey::SkinBundleG;
}

// The flag of the bundles that are sold once; none for all other products.
bool PlayerSaveData::* OnceFlag(ProductKey key) {
    switch (key) {
        case ProductKey::WelcomeBundle: return &PlayerSaveData::iap_boughtWelcomeBundle;
        case ProductKey::ForestBundle: return &PlayerSaveData::iap_boughtForestBundle;
        case ProductKey::BlazingBundle: return &PlayerSaveData::iap_boughtBlazingBundle;
        default: return nullptr;
    }
}

std::optional<int> Limit(ProductKey key) {
    if (!IAPManager::instance->PurchaseLimit.contains(key)) return std::nullopt;
    return IAPManager::instance->PurchaseLimit.at(key);
}

int TimesBought(const std::string& record) {
    return static_cast<int>(std::ranges::count(PlayerSaveDataManager::data->iap_boughtLimitSale, record));
}

bool IsBoughtAnywhere(ProductKey key) {
    return std::ranges::any_of(PlayerSaveDataManager::data->iap_boughtLimitSale, [&](const std::string& record) {
        return Split(record, '|').front() == IAPManager::ProductKeyStrings.at(key);
    });
}

}  // namespace

std::string PlayerSaveDataManager::GetIAPProductKeyString(ProductKey productKey, const std::string& eventKey, const DateTime& day) const {
    std::string name = IAPManager::LimitProductKeyStrings.Get(productKey, IAPManager::ProductKeyStrings.Get(productKey));
    if (name.empty()) return name;
    if (productKey == ProductKey::NewLevelEquipmentSetBundle)
        return name + "|" + std::to_string(MapLevelSetting::instance->levelInfos.size());
    if (!eventKey.empty()) name += "|" + eventKey;
    if (!IAPManager::ProductRefreshDict.contains(productKey)) return name;

    switch (IAPManager::ProductRefreshDict.at(productKey)) {
        case IAPManager::ProductRefreshType::Daily: return name + "@" + day.Format("yyyy-MM-dd");
        case IAPManager::ProductRefreshType::Weekly:
            return name + "@week" + std::to_string((day.Date() - DateTime(2022, 1, 17)).Days() / 7);
        case IAPManager::ProductRefreshType::Monthly: return name + "@" + day.Format("yyyy-MM");
    }
    return name;
}

bool PlayerSaveDataManager::CheckBundleReachBoughtLimit(ProductKey productKey, const std::string& eventKey) const {
    if (const auto flag = OnceFlag(productKey)) return data.get()->*flag;
    if (IAPManager::LEVEL_BUNDLE_REQUIREMENT.contains(productKey) &&
        data->pl_playerLevel < IAPManager::LEVEL_BUNDLE_REQUIREMENT.at(productKey))
        return true;
    // A hero is bought once, at either price and from whichever event.
    if (const ProductKey other = IAPManager::OtherPriceOf(productKey); other != productKey)
        return IsBoughtAnywhere(productKey) || IsBoughtAnywhere(other);
    if (IsSkinBundle(productKey)) {
        for (const std::string& record : data->iap_boughtLimitSale) {
            const std::vector<std::string> parts = Split(record, '|');
            if (parts.size() >= 2 && parts[0] == IAPManager::NameOf(productKey) && parts[1] == eventKey) return true;
        }
    }
    const std::string record = GetIAPProductKeyString(productKey, eventKey, FirebaseUtility::GetDateTime());
    return record.empty() || TimesBought(record) >= Limit(productKey).value_or(1);
}

int PlayerSaveDataManager::GetBundleBoughtCount(ProductKey productKey, const std::string& eventKey) const {
    if (!Limit(productKey)) return CheckBundleReachBoughtLimit(productKey, eventKey) ? 1 : 0;
    return TimesBought(GetIAPProductKeyString(productKey, eventKey, FirebaseUtility::GetDateTime()));
}

void PlayerSaveDataManager::SetBundleBought(ProductKey productKey, const std::string& eventKey, std::optional<DateTime> paidOn) {
    if (const auto flag = OnceFlag(productKey)) {
        data.get()->*flag = true;
        SaveChanged(data.get()->*flag);
    } else {
        data->iap_boughtLimitSale.push_back(GetIAPProductKeyString(productKey, eventKey, paidOn.value_or(FirebaseUtility::GetDateTime())));
        SaveChanged(data->iap_boughtLimitSale);
    }
}

// --- Expeditions ---

void PlayerSaveDataManager::DeleteExpiredExpeditions(bool saveData) {
    data->ex_todayCount = data->ex_todayCount < 0 ? -1 : 0;
    data->ex_todayAssignedExpeditions.clear();
    for (auto at = data->ex_expeditions.begin(); at != data->ex_expeditions.end();) {
        if (at->second->Started) {
            data->ex_todayAssignedExpeditions.push_back(at->first);
            ++at;
        } else {
            std::erase(data->ex_expeditionsOrder, at->first);
            at = data->ex_expeditions.erase(at);
        }
    }
    if (!saveData) return;
    SaveChanged(data->ex_expeditions, data->ex_expeditionsOrder, data->ex_todayCount, data->ex_todayAssignedExpeditions);
}

double PlayerSaveDataManager::MinExpeditionTime() {
    constexpr std::int64_t NEVER = std::numeric_limits<std::int64_t>::max();
    const std::int64_t now = BestKnownTime().Milliseconds() / 1000;
    std::int64_t soonest = NEVER;
    for (const auto& [id, expedition] : data->ex_expeditions)
        if (expedition->Started && expedition->EndTime > now) soonest = std::min(soonest, expedition->EndTime);
    if (soonest == NEVER) return -1;
    return static_cast<double>(soonest - now) * 1000 + static_cast<double>(DateTime::UtcNow().Milliseconds());
}

void PlayerSaveDataManager::DebugExpedition() {
    Log::Info("--> Expedition --------------");
    Log::Info(Format("Today count: {0}", data->ex_todayCount));
    Log::Info(Format("Generated expedition count: {0}", data->ex_expeditions.size()));
    for (const auto& [id, expedition] : data->ex_expeditions)
        Log::Info(Format("-> {0} -- Expedition ID: {1}", id, expedition->ExpeditionID));
    Log::Info("-----------------------------");
}

}  // namespace game
