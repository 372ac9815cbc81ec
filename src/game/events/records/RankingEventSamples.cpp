// Records that show the operators what a ranking event holds.
#include "game/data/rewards/BundleContent.h"
#include "game/events/records/RankingEvent.h"

namespace game {

static std::vector<RankingRewardData> SampleBands() {
    constexpr struct {
        int first, last, gems, coins;
    } BANDS[] = {{0, 0, 450, 100000}, {1, 1, 400, 80000}, {2, 2, 350, 75000}, {3, 3, 300, 50000},
                 {4, 4, 250, 40000},  {5, 7, 200, 30000}, {8, 9, 150, 20000}, {10, -1, 100, 10000}};
    using Type = BundleContent::ContentType;
    std::vector<RankingRewardData> bands;
    for (const auto& [first, last, gems, coins] : BANDS)
        bands.push_back(
            {first, last, {std::make_shared<BundleContent>(Type::Gem, gems), std::make_shared<BundleContent>(Type::Coin, coins)}});
    return bands;
}

void RaidBossEvent::GenerateTestEventData() {
    EventKey = "RaidBossTestEvent";
    StartDate = DateTime(2023, 7, 19);
    EndDate = DateTime(2024, 1, 1);
    ViewResultEndDate = DateTime(2024, 1, 8);
    ShopUIs = {{"RaidBossEventButton"}};
    PersonalRewardAddressableKey = "RaidBossReward_Test";
    RankingRewardDatas = SampleBands();
    LevelInfoKey = "RaidBossEvent_LevelInfoData";
    BossID = 75;
}

void MiniGameRankingEvent::GenerateTestEventData() {
    EventKey = "SpiderMiniGameTestEvent";
    StartDate = DateTime(2023, 9, 21);
    EndDate = DateTime(2023, 11, 14);
    ViewResultEndDate = DateTime(2023, 11, 21);
    ShopUIs = {{"SpiderMiniGameEventButton"}};
    PersonalRewardAddressableKey = "SpiderMiniGameReward";
    RankingRewardDatas = SampleBands();
}

}  // namespace game
