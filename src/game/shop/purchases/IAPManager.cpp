// The catalogue of products, and what is asked of purchases and live events until they are built.
#include "game/shop/purchases/IAPManager.h"
#include "game/NotBuilt.h"
#include "game/SingleInstance.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/events/records/LimitEventBase.h"
#include "game/shop/purchases/PeriodPass.h"
#include "game/shop/purchases/ProductKey.h"

namespace game {

REGISTER(IAPManager);

namespace {

struct Product {
    std::string name;
    std::string keyString;  // the end of its id in the store
    bool isLimited;         // sold by events only
};

// By the number of the product key.
const std::vector<Product>& Catalogue() {
    static const std::vector<Product> products{
        {"GemsXS", "gemsxs", false},
        {"GemsS", "gemss", false},
        {"GemsM", "gemsm", false},
        {"GemsL", "gemsl", false},
        {"GemsXL", "gemsxl", false},
        {"GemsXXL", "gemsxxl", false},
        {"WelcomeBundle", "welcome_bundle", false},
        {"ForestBundle", "forest_bundle", false},
        {"BlazingBundle", "blazing_bundle", false},
        {"EquipmentBundleA", "equipment_limit_bundle_a", true},
        {"MinionBundleA", "minion_limit_bundle_a", true},
        {"MinionBundleB", "minion_limit_bundle_b", true},
        {"SpecialBundleA", "special_limit_bundle_a", true},
        {"GemsSpecialSale", "event_gems", true},
        {"MonthlyPassA", "monthlypassa", false},
        {"EquipmentBundleB", "equipment_limit_bundle_b", true},
        {"SpecialBundleB", "special_limit_bundle_b", true},
        {"GemsSpecialSaleB", "event_gems_b", true},
        {"MinionCollectionDraw", "3x_minion_collection_draw_x5", true},
        {"EquipmentCollectionDraw", "3x_equipment_collection_draw_x5", true},
        {"GemsSpecialSaleC", "event_gems_c", true},
        {"LevelBundleA", "level_bundle_a", false},
        {"LevelBundleB", "level_bundle_b", false},
        {"LevelBundleC", "level_bundle_c", false},
        {"MonthlyMinionBundle", "monthly_minion_bundle", false},
        {"MonthlyEquipmentBundle", "monthly_equipment_bundle_b", false},
        {"WeeklyBundle", "weekly_bundle", false},
        {"DailyBundle", "daily_bundle", false},
        {"HolyBundle", "holy_bundle", false},
        {"LevelBundleD", "level_bundle_d", false},
        {"LevelBundleE", "level_bundle_e", false},
        {"MinionBundleC", "minion_limit_bundle_c", true},
        {"EquipmentBundleC", "equipment_limit_bundle_c", true},
        {"SpecialBundleC", "special_limit_bundle_c", true},
        {"SkinBundleA", "skin_limit_bundle_a", true},
        {"SkinBundleB", "skin_limit_bundle_b", true},
        {"SkinBundleC", "skin_limit_bundle_c", true},
        {"SkinBundleD", "skin_limit_bundle_d", true},
        {"SkinBundleE", "skin_limit_bundle_e", true},
        {"VezaruBundle", "vezaru_bundle", false},
        {"EquipmentBundleD", "equipment_limit_bundle_d", true},
        {"MinionBundleD", "minion_limit_bundle_d", true},
        {"SpecialBundleD", "special_limit_bundle_d", true},
        {"GemsSpecialSaleD", "event_gems_d", true},
        {"GemsSpecialSaleE", "event_gems_e", true},
        {"LevelBundleF", "level_bundle_f", false},
        {"LevelBundleG", "level_bundle_g", false},
        {"NewLevelEquipmentSetBundle", "new_level_equipment_set_bundle", false},
        {"LegendMinionBundleA", "legend_minion_limit_bundle_a", true},
        {"LegendMinionBundleB", "legend_minion_limit_bundle_b", true},
        {"LegendSpecialBundleA", "special_legend_limit_bundle_a", true},
        {"LegendSpecialBundleB", "special_legend_limit_bundle_b", true},
        {"RenBundle", "ren_bundle", false},
        {"SkinBundleF", "skin_limit_bundle_f", true},
        {"SkinBundleAllInOne", "skin_bundle_all", true},
        {"GemsXXXL", "gemsxxxl", false},
        {"RenBundleOrigin", "ren_bundle_original", false},
        {"BattlePassA", "battle_pass_a", true},
        {"BattlePassB", "battle_pass_b", true},
        {"EquipmentBundleF", "equipment_limit_bundle_f", true},
        {"MinionBundleF", "minion_limit_bundle_f", true},
        {"SpecialBundleF", "special_limit_bundle_f", true},
        {"GemsSpecialSaleF", "event_gems_f", true},
        {"EquipmentBundleG", "equipment_limit_bundle_g", true},
        {"MinionBundleG", "minion_limit_bundle_g", true},
        {"SpecialBundleG", "special_limit_bundle_g", true},
        {"GemsSpecialSaleG", "event_gems_g", true},
        {"AstridBundle", "astrid_bundle", false},
        {"AstridBundleAfterEarlybird", "astrid_bundle_after_earlybird", false},
        {"SkinBundleG", "skin_limit_bundle_g", true},
        {"MonthlyLegendCardBundle", "monthly_legend_minion_card", false},
        {"MonthlyEpicCardBundle", "monthly_epic_minion_card", false},
        {"MonthlyPassGems", "monthly_pass_gem", false},
    };
    return products;
}

OrderedMap<IAPManager::ProductKey, std::string> KeyStrings(bool limited) {
    OrderedMap<IAPManager::ProductKey, std::string> strings;
    for (std::size_t key = 0; key < Catalogue().size(); ++key)
        if (Catalogue()[key].isLimited == limited) strings[static_cast<IAPManager::ProductKey>(key)] = Catalogue()[key].keyString;
    return strings;
}

}  // namespace

const std::string& IAPManager::NameOf(ProductKey key) {
    static const std::string unknown;
    const auto index = static_cast<std::size_t>(key);
    return index < Catalogue().size() ? Catalogue()[index].name : unknown;
}

OrderedMap<IAPManager::ProductKey, std::string> IAPManager::ProductKeyStrings = KeyStrings(false);
OrderedMap<IAPManager::ProductKey, std::string> IAPManager::LimitProductKeyStrings = KeyStrings(true);

const OrderedMap<IAPManager::ProductKey, int> IAPManager::LEVEL_BUNDLE_REQUIREMENT{
    {ProductKey::LevelBundleA, 9},  {ProductKey::LevelBundleB, 19}, {ProductKey::LevelBundleC, 29}, {ProductKey::LevelBundleD, 39},
    {ProductKey::LevelBundleE, 49}, {ProductKey::LevelBundleF, 59}, {ProductKey::LevelBundleG, 69},
};

const OrderedMap<IAPManager::ProductKey, IAPManager::ProductRefreshType> IAPManager::ProductRefreshDict{
    {ProductKey::MonthlyEquipmentBundle, ProductRefreshType::Monthly},
    {ProductKey::MonthlyMinionBundle, ProductRefreshType::Monthly},
    {ProductKey::WeeklyBundle, ProductRefreshType::Weekly},
    {ProductKey::DailyBundle, ProductRefreshType::Daily},
    {ProductKey::MonthlyLegendCardBundle, ProductRefreshType::Monthly},
    {ProductKey::MonthlyEpicCardBundle, ProductRefreshType::Monthly},
};

void IAPManager::OnCreate() { BecomeOnlyInstance(*this); }

bool IAPManager::IsServerBlocking() const { return false; }  // nothing can be bought yet
void IAPManager::PurchaseSaveFinish(bool) {}

void IAPManager::Init() {
    NotBuilt("IAPManager.Init");
    CheckPeriodPass();
}
void IAPManager::CheckPeriodPass() {
    NotBuilt("IAPManager.CheckPeriodPass");
    FirebaseUtility::GetAllPeriodPass([self = Ref(this)](const Passes& read) {
        if (self) self->passes = std::make_shared<Passes>(read);
    });
}
void IAPManager::CheckPeriodPassResourcePerDay(const std::shared_ptr<PeriodPass>&, bool) {
    NotBuilt("IAPManager.CheckPeriodPassResourcePerDay");
}
void IAPManager::SetUpLimitSale() { NotBuilt("IAPManager.SetUpLimitSale"); }
void IAPManager::UpdateLoginEvent() { NotBuilt("IAPManager.UpdateLoginEvent"); }
void IAPManager::ClearData() { NotBuilt("IAPManager.ClearData"); }

void IAPManager::CheckAutoPopUpForLoginEvents() { NotBuilt("IAPManager.CheckAutoPopUpForLoginEvents"); }
void IAPManager::AddPersonalEventRuntime(const std::shared_ptr<LimitEventBase>&) { NotBuilt("IAPManager.AddPersonalEventRuntime"); }

}  // namespace game
