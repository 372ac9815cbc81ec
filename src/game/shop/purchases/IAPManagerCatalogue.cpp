// The products, and what the bundles among them hold.
#include "engine/content/Content.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/rewards/BundleContent.h"
#include "game/events/records/LimitEvent.h"
#include "game/shop/purchases/IAPManager.h"

namespace game {

const OrderedMap<ProductKey, std::string> IAPManager::LimitProductKeyStrings{
    {ProductKey::EquipmentBundleA, "equipment_limit_bundle_a"},
    {ProductKey::MinionBundleA, "minion_limit_bundle_a"},
    {ProductKey::MinionBundleB, "minion_limit_bundle_b"},
    {ProductKey::SpecialBundleA, "special_limit_bundle_a"},
    {ProductKey::GemsSpecialSale, "event_gems"},
    {ProductKey::EquipmentBundleB, "equipment_limit_bundle_b"},
    {ProductKey::SpecialBundleB, "special_limit_bundle_b"},
    {ProductKey::GemsSpecialSaleB, "event_gems_b"},
    {ProductKey::MinionCollectionDraw, "3x_minion_collection_draw_x5"},
    {ProductKey::EquipmentCollectionDraw, "3x_equipment_collection_draw_x5"},
    {ProductKey::GemsSpecialSaleC, "event_gems_c"},
    {ProductKey::MinionBundleC, "minion_limit_bundle_c"},
    {ProductKey::EquipmentBundleC, "equipment_limit_bundle_c"},
    {ProductKey::SpecialBundleC, "special_limit_bundle_c"},
    {ProductKey::SkinBundleA, "skin_limit_bundle_a"},
    {ProductKey::SkinBundleB, "skin_limit_bundle_b"},
    {ProductKey::SkinBundleC, "skin_limit_bundle_c"},
    {ProductKey::SkinBundleD, "skin_limit_bundle_d"},
    {ProductKey::SkinBundleE, "skin_limit_bundle_e"},
    {ProductKey::EquipmentBundleD, "equipment_limit_bundle_d"},
    {ProductKey::MinionBundleD, "minion_limit_bundle_d"},
    {ProductKey::SpecialBundleD, "special_limit_bundle_d"},
    {ProductKey::GemsSpecialSaleD, "event_gems_d"},
    {ProductKey::GemsSpecialSaleE, "event_gems_e"},
    {ProductKey::LegendMinionBundleA, "legend_minion_limit_bundle_a"},
    {ProductKey::LegendMinionBundleB, "legend_minion_limit_bundle_b"},
    {ProductKey::LegendSpecialBundleA, "special_legend_limit_bundle_a"},
    {ProductKey::LegendSpecialBundleB, "special_legend_limit_bundle_b"},
    {ProductKey::SkinBundleF, "skin_limit_bundle_f"},
    {ProductKey::SkinBundleAllInOne, "skin_bundle_all"},
    {ProductKey::BattlePassA, "battle_pass_a"},
    {ProductKey::BattlePassB, "battle_pass_b"},
    {ProductKey::EquipmentBundleF, "equipment_limit_bundle_f"},
    {ProductKey::MinionBundleF, "minion_limit_bundle_f"},
    {ProductKey::SpecialBundleF, "special_limit_bundle_f"},
    {ProductKey::GemsSpecialSaleF, "event_gems_f"},
    {ProductKey::EquipmentBundleG, "equipment_limit_bundle_g"},
    {ProductKey::MinionBundleG, "minion_limit_bundle_g"},
    {ProductKey::SpecialBundleG, "special_limit_bundle_g"},
    {ProductKey::GemsSpecialSaleG, "event_gems_g"},
    {ProductKey::SkinBundleG, "skin_limit_bundle_g"},
};

const OrderedMap<ProductKey, std::string> IAPManager::ProductKeyStrings = [] {
    OrderedMap<ProductKey, std::string> all{
        {ProductKey::GemsXS, "gemsxs"},
        {ProductKey::GemsS, "gemss"},
        {ProductKey::GemsM, "gemsm"},
        {ProductKey::GemsL, "gemsl"},
        {ProductKey::GemsXL, "gemsxl"},
        {ProductKey::GemsXXL, "gemsxxl"},
        {ProductKey::WelcomeBundle, "welcome_bundle"},
        {ProductKey::ForestBundle, "forest_bundle"},
        {ProductKey::BlazingBundle, "blazing_bundle"},
        {ProductKey::MonthlyPassA, "monthlypassa"},
        {ProductKey::LevelBundleA, "level_bundle_a"},
        {ProductKey::LevelBundleB, "level_bundle_b"},
        {ProductKey::LevelBundleC, "level_bundle_c"},
        {ProductKey::MonthlyMinionBundle, "monthly_minion_bundle"},
        {ProductKey::MonthlyEquipmentBundle, "monthly_equipment_bundle_b"},
        {ProductKey::WeeklyBundle, "weekly_bundle"},
        {ProductKey::DailyBundle, "daily_bundle"},
        {ProductKey::HolyBundle, "holy_bundle"},
        {ProductKey::LevelBundleD, "level_bundle_d"},
        {ProductKey::LevelBundleE, "level_bundle_e"},
        {ProductKey::VezaruBundle, "vezaru_bundle"},
        {ProductKey::LevelBundleF, "level_bundle_f"},
        {ProductKey::LevelBundleG, "level_bundle_g"},
        {ProductKey::NewLevelEquipmentSetBundle, "new_level_equipment_set_bundle"},
        {ProductKey::RenBundle, "ren_bundle"},
        {ProductKey::GemsXXXL, "gemsxxxl"},
        {ProductKey::RenBundleOrigin, "ren_bundle_original"},
        {ProductKey::AstridBundle, "astrid_bundle"},
        {ProductKey::AstridBundleAfterEarlybird, "astrid_bundle_after_earlybird"},
        {ProductKey::MonthlyLegendCardBundle, "monthly_legend_minion_card"},
        {ProductKey::MonthlyEpicCardBundle, "monthly_epic_minion_card"},
        {ProductKey::MonthlyPassGems, "monthly_pass_gem"},
    };
    for (const auto& [key, keyString] : LimitProductKeyStrings) all[key] = keyString;
    return all;
}();

const OrderedMap<ProductKey, int> IAPManager::LEVEL_BUNDLE_REQUIREMENT{
    {ProductKey::LevelBundleA, 9},  {ProductKey::LevelBundleB, 19}, {ProductKey::LevelBundleC, 29}, {ProductKey::LevelBundleD, 39},
    {ProductKey::LevelBundleE, 49}, {ProductKey::LevelBundleF, 59}, {ProductKey::LevelBundleG, 69},
};

const OrderedMap<ProductKey, IAPManager::ProductRefreshType> IAPManager::ProductRefreshDict{
    {ProductKey::MonthlyEquipmentBundle, ProductRefreshType::Monthly},
    {ProductKey::MonthlyMinionBundle, ProductRefreshType::Monthly},
    {ProductKey::WeeklyBundle, ProductRefreshType::Weekly},
    {ProductKey::DailyBundle, ProductRefreshType::Daily},
    {ProductKey::MonthlyLegendCardBundle, ProductRefreshType::Monthly},
    {ProductKey::MonthlyEpicCardBundle, ProductRefreshType::Monthly},
};

const OrderedMap<ProductKey, ProductKey> IAPManager::EARLY_PRODUCTS{
    {ProductKey::RenBundle, ProductKey::RenBundleOrigin},
    {ProductKey::AstridBundle, ProductKey::AstridBundleAfterEarlybird},
};

ProductKey IAPManager::OtherPriceOf(ProductKey key) {
    for (const auto& [early, later] : EARLY_PRODUCTS) {
        if (key == early) return later;
        if (key == later) return early;
    }
    return key;
}

bool IAPManager::IsSoldByEvent(ProductKey key) const {
    const DateTime now = FirebaseUtility::GetDateTime();
    return std::ranges::any_of(eventBases, [&](const std::shared_ptr<LimitEventBase>& event) {
        const auto sale = std::dynamic_pointer_cast<LimitEvent>(event);
        return sale && now < sale->EndDate && std::ranges::count(sale->Products, key, &LimitIAPProduct::productEnum) > 0;
    });
}

int IAPManager::GemPackIndex(ProductKey key) {
    if (key == ProductKey::GemsXXXL) return 6;
    return key >= ProductKey::GemsXS && key <= ProductKey::GemsXXL ? static_cast<int>(key) : -1;
}

// An event may also give a fixed bundle other contents. Of two events with one product, the later in the list holds.
void IAPManager::SetUpBundleContent() {
    Log::Info("!!! SetUpBundleContent");
    BundleContents.clear();
    PurchaseLimit.clear();
    Content::ReadTable("bundles", BundleContents);
    Log::Info("!!! SetUpBundleContent from Server");
    const DateTime now = FirebaseUtility::GetDateTime();
    for (const std::shared_ptr<LimitEventBase>& event : eventBases) {
        const auto sale = std::dynamic_pointer_cast<LimitEvent>(event);
        if (!sale || sale->EndDate <= now) continue;
        for (const LimitIAPProduct& product : sale->Products) {
            BundleContents[product.productEnum] = product.contents;
            if (product.purchaseLimit > 1) PurchaseLimit[product.productEnum] = product.purchaseLimit;
            else PurchaseLimit.erase(product.productEnum);
        }
    }
    Log::Info("!!! SetUpBundleContent finished");
}

}  // namespace game
