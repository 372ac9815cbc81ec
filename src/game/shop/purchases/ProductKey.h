#pragma once

namespace game {

// What is sold for real money. Events' records hold these numbers: new ones go to the end.
// clang-format off
enum class ProductKey {
    GemsXS, GemsS, GemsM, GemsL, GemsXL, GemsXXL, WelcomeBundle, ForestBundle, BlazingBundle, EquipmentBundleA,
    MinionBundleA, MinionBundleB, SpecialBundleA, GemsSpecialSale, MonthlyPassA, EquipmentBundleB, SpecialBundleB,
    GemsSpecialSaleB, MinionCollectionDraw, EquipmentCollectionDraw, GemsSpecialSaleC, LevelBundleA, LevelBundleB,
    LevelBundleC, MonthlyMinionBundle, MonthlyEquipmentBundle, WeeklyBundle, DailyBundle, HolyBundle, LevelBundleD,
    LevelBundleE, MinionBundleC, EquipmentBundleC, SpecialBundleC, SkinBundleA, SkinBundleB, SkinBundleC,
    SkinBundleD, SkinBundleE, VezaruBundle, EquipmentBundleD, MinionBundleD, SpecialBundleD, GemsSpecialSaleD,
    GemsSpecialSaleE, LevelBundleF, LevelBundleG, NewLevelEquipmentSetBundle, LegendMinionBundleA,
    LegendMinionBundleB, LegendSpecialBundleA, LegendSpecialBundleB, RenBundle, SkinBundleF, SkinBundleAllInOne,
    GemsXXXL, RenBundleOrigin, BattlePassA, BattlePassB, EquipmentBundleF, MinionBundleF, SpecialBundleF,
    GemsSpecialSaleF, EquipmentBundleG, MinionBundleG, SpecialBundleG, GemsSpecialSaleG, AstridBundle,
    AstridBundleAfterEarlybird, SkinBundleG, MonthlyLegendCardBundle, MonthlyEpicCardBundle, MonthlyPassGems,
};
// clang-format on

}  // namespace game
