#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "game/shop/bundles/WelcomeBundleCell.h"
#include "game/shop/icons/ProductIcon.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/shop/wheels/LuckyDrawBag.h"

using namespace game;

namespace {

TEST(ShopRules, ACountdownShowsItsTwoLargestUnits) {
    const std::tuple<int, const char*, const char*> cases[] = {
        {90061, "1d1h", "1d"}, {86400, "1d0h", "1d"}, {3600, "1h0m", "1h"}, {3599, "59m59s", "59m"}, {59, "59s", "59s"}, {-3, "-3s", "-3s"},
    };
    for (const auto& [seconds, longForm, shortForm] : cases) {
        EXPECT_EQ(ShopViewController::SecondToDateString(seconds, false), longForm);
        EXPECT_EQ(ShopViewController::SecondToDateString(seconds, true), shortForm);
    }
}

TEST(ShopRules, AStruckPriceIsWrittenLikeTheRealOne) {
    const std::tuple<const char*, double, const char*> cases[] = {
        {"$4.99", 4.99, "$19.99"},  {"150 ₽", 150, "600 ₽"},        {"HK$38.00", 38, "HK$152.00"},
        {"4.90 €", 4.9, "19.90 €"}, {"CHF 1.25", 1.25, "CHF 5.00"}, {"120", 120, "$480"},
        {"free", 0, "$0"},
    };
    for (const auto& [text, price, struck] : cases) EXPECT_EQ(WelcomeBundleCell::StruckPrice(text, price, 4), struck);
}

TEST(ShopRules, ALargerAmountHasALargerPicture) {
    EXPECT_EQ(ProductIcon::GemGetKeyByValue(105), "Shop_GemImage1");
    EXPECT_EQ(ProductIcon::GemGetKeyByValue(106), "Shop_GemImage2");
    EXPECT_EQ(ProductIcon::GemGetKeyByValue(951), "Shop_GemImage5");
    EXPECT_EQ(ProductIcon::CoinGetKeyByValue(40000), "Shop_CoinImage1");
}

TEST(ShopRules, EveryRollWinsASegmentWithAChance) {
    LuckyDrawBag bag;
    for (const float chance : {0.f, 0.5f, 0.3f, 0.2f, 0.f}) bag.Contents.emplace_back().percentage = chance;
    const std::pair<float, int> cases[] = {{0, 1}, {0.5f, 1}, {0.6f, 2}, {1, 3}};
    for (const auto& [roll, segment] : cases) EXPECT_EQ(bag.SegmentAt(roll), segment) << roll;
    bag.Contents[3].percentage = 0.1f;
    EXPECT_EQ(bag.SegmentAt(0.95f), std::nullopt);

    ASSERT_FALSE(Content::Keys("wheels").empty());
    for (const std::string& key : Content::Keys("wheels")) {
        const auto wheel = Content::Get<LuckyDrawBag>(key);
        EXPECT_EQ(wheel->Contents.size(), 8u) << key;
        EXPECT_EQ(wheel->SegmentAt(1), 7) << key << ": its chances don't make 1";
    }
}

}  // namespace
