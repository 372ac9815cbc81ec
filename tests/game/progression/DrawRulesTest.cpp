#include <gtest/gtest.h>

#include <map>

#include "../Managers.h"
#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/records/Files.h"
#include "engine/text/Numbers.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/EquipmentSet.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/progression/draws/odds/ChestProbViewController.h"
#include "services/Ask.h"
#include "services/Conditions.h"

using namespace game;

namespace {

using Type = LuckyDrawPool::Type;

std::shared_ptr<LuckyDrawData> LivePool(Type type, int id, std::vector<int> subIDs = {}) {
    auto pool = std::make_shared<LuckyDrawData>();
    pool->PoolType = type;
    pool->ID = id;
    pool->subIDs = std::move(subIDs);
    pool->StartDate = DateTime(2025, 9, 1);
    pool->InitServerData();
    return pool;
}

std::shared_ptr<LuckyDrawData> TablePool(const std::string& key) {
    auto pool = std::make_shared<LuckyDrawData>();
    pool->InitScriptabltObject(Tables::Find<LuckyDrawPool>(key));
    return pool;
}

std::string Odds(const LuckyDrawData& pool) {
    std::string text;
    for (const auto& line : ChestProbViewController::LinesOf(pool, /*skipRarityProb=*/false))
        text += (line.isPickUp ? line.term + "/" + ToText(line.rarity) : "") + "=" + ToText(line.share * 100, "0.####") + " ";
    return text;
}

class DrawRules : public testing::Test {
protected:
    Managers managers;
    Ref<PartyManager> party = Managers::Make<PartyManager>();

    // Every card has a line of the odds, and comes as often as that says. A pick-up item may also come as any item does.
    void ExpectDrawsKeepTheOdds(LuckyDrawData& pool) {
        constexpr int DRAWS = 2000;
        std::map<std::pair<int, int>, int> drawn;  // by ID and rarity
        for (int i = 0; i < DRAWS; ++i) {
            Save().eq_equipments.clear();
            const std::vector<LuckyDrawResult> cards = pool.DrawCard();
            ASSERT_FALSE(cards.empty());
            const bool isSet = pool.PoolType == Type::EquipmentSet;
            ++drawn[{isSet ? party->equipmentDatabase->data[cards[0].ID]->EquipmentSetID : cards[0].ID, cards[0].rareInt}];
        }
        const auto expectShare = [&](float share, auto counts, float more = 0) {
            int count = 0;
            for (const auto& [card, times] : drawn) count += counts(card.first, card.second) ? times : 0;
            const float chance = share + more, margin = 4 * std::sqrt(std::max(chance * (1 - chance), 0.f) / DRAWS) + 0.0001f;
            EXPECT_GE(static_cast<float>(count) / DRAWS, share - margin);
            EXPECT_LE(static_cast<float>(count) / DRAWS, chance + margin);
        };
        std::array<float, Equipment::RARE_COUNT> byRarity{};
        const bool isOfPickUpsAlone = pool.rarityProbabilities.empty();  // each is named, and none is the pick of a week
        for (const auto& line : ChestProbViewController::LinesOf(pool, /*skipRarityProb=*/isOfPickUpsAlone)) {
            SCOPED_TRACE(line.term);
            byRarity.at(line.rarity) += line.share;
            const auto isOfLine = [&](int id, int rarity) {
                return rarity == line.rarity &&
                       (std::ranges::count(pool.subIDs, id) && !isOfPickUpsAlone ? "OtherPickUpItem" : pool.PickUpTerm(id)) == line.term;
            };
            const bool comesAnyway = pool.isServerData && pool.PoolType == Type::Equipment;
            const bool isCard = !line.term.starts_with("Rarity_");
            EXPECT_EQ(line.isPickUp, isCard && !isOfPickUpsAlone);
            if (isCard) expectShare(line.share, isOfLine, comesAnyway ? 0.05f : 0);
        }
        for (int listed = 0; listed < Equipment::RARE_COUNT; ++listed)
            expectShare(byRarity[listed], [listed](int, int rarity) { return rarity == listed; });
    }
};

TEST_F(DrawRules, TheOddsThatAreShownAreThoseOfTheDraw) {
    std::vector<std::shared_ptr<LuckyDrawData>> pools{LivePool(Type::Minion, 21), LivePool(Type::Minion, 7, {1, 3, 10}),
                                                      LivePool(Type::Equipment, 16), LivePool(Type::Equipment, 46, {16, 52})};
    for (const auto& [key, row] : Content::Table("draw_pools")->Fields()) pools.push_back(TablePool(key));
    for (const auto& pool : pools) {
        SCOPED_TRACE(pool->GetPoolName());
        ExpectDrawsKeepTheOdds(*pool);
    }
}

TEST_F(DrawRules, PickUpsTakeTheirSharesFromTheRarities) {
    EXPECT_EQ(Odds(*LivePool(Type::Minion, 7)), "=0 =78 =20 C_Oriel/3=2 ");
    EXPECT_EQ(Odds(*LivePool(Type::Minion, 1)), "=0 =60 =20 C_Pip/0=20 ");
    EXPECT_EQ(Odds(*LivePool(Type::Equipment, 46)), "=0 =80 =17.5 EQ_ThunderRake/2=2.5 ");
    EXPECT_EQ(Odds(*LivePool(Type::Equipment, 16, {18, 40})),
              "=0 =68.75 =16.25 EQ_Ladle/1=7.5 EQ_Ladle/2=2.5 OtherPickUpItem/1=3.75 OtherPickUpItem/2=1.25 ");
    EXPECT_EQ(Odds(*LivePool(Type::Minion, 9999, {-3, 101})), "=0 =80 =20 ");  // unknown, and a summoned one

    IAPManager::instance->pickUpDrawDatas[Type::Minion] = {LivePool(Type::Minion, 10), LivePool(Type::Minion, 11)};
    IAPManager::instance->pickUpDrawDatas[Type::Minion][0]->isNotAvailable = false;
    LuckyDrawData current;
    current.InitWithCurrPickUp(Type::Minion);
    EXPECT_EQ(Odds(current), "=0 =80 =15 C_Brisket/2=5 ");
}

TEST_F(DrawRules, ARarityWhoseMinionsAreAllPickUpsGivesTheNextLower) {
    party->minionRarityDict[CharacterRarity::Epic] = {21};
    const auto pool = LivePool(Type::Minion, 21);
    pool->rarityProbabilities = {0, 0, 1};
    const LuckyDrawResult card = pool->DrawCard().at(0);
    EXPECT_EQ(card.rareInt, 1);
    EXPECT_EQ(party->minionDatabase->datas[card.ID]->rare, CharacterRarity::Rare);
}

TEST_F(DrawRules, ADrawGrantsWhatItShows) {
    const auto marlow = TablePool("JustMarlow");
    EXPECT_TRUE(marlow->DrawCard().at(0).isCardNew);
    EXPECT_FALSE(marlow->DrawCard().at(0).isCardNew);
    EXPECT_EQ(Save().p_minionCards.at(4), 1);

    const std::vector<LuckyDrawResult> pieces = TablePool("EpicSet")->DrawCard();
    std::vector<int> shown, owned;
    for (const LuckyDrawResult& piece : pieces) shown.push_back(piece.ID);
    for (const auto& [id, item] : Save().eq_equipments)
        if (item->rare == Equipment::Rare::Epic) owned.push_back(item->dataTreeID);
    EXPECT_EQ(shown, owned);
    EXPECT_EQ(shown, Save().eq_equipments.begin()->second->EquipmentSet()->SetDataTreeIDs);
}

TEST_F(DrawRules, OnlyLivePoolsAreCounted) {
    const auto uncounted = LivePool(Type::Minion, 10);
    uncounted->NoPatio = true;
    for (const auto& pool : {LivePool(Type::Equipment, 7, {3, 4}), LivePool(Type::Equipment, 7), LivePool(Type::Equipment, 7), uncounted,
                             TablePool("MinionLow")})
        pool->DrawCard();
    EXPECT_EQ(Save().iap_drawCounts, (OrderedMap<std::string, int>{{"Equipment-MultiPickUp-84", 1}, {"Equipment-7-2025-09-01", 2}}));
}

// --- Banners ---

bool LoadsItsBanner(const std::shared_ptr<LuckyDrawData>& pool) {
    const auto isLoaded = std::make_shared<bool>(false);
    pool->LoadImageData([isLoaded] { *isLoaded = true; });
    return World::RunUntil([isLoaded] { return *isLoaded; }, 1) && pool->previewInfoImage;
}

TEST_F(DrawRules, EveryWeekHasItsPickUpAndItsBanner) {
    SignInAnonymously();
    for (int week = 0; week < 30; ++week) {
        for (const Type type : {Type::Minion, Type::Equipment}) {
            const DateTime monday = DateTime(2026, 3, 2).AddDays(7 * week);
            const auto pool = FirebaseUtility::FitGapPickUpData(monday, monday.AddDays(7), type);
            EXPECT_FALSE(pool->pickUpData.empty()) << pool->GetPoolName();
            if (week <= 10) {
                EXPECT_TRUE(LoadsItsBanner(pool)) << pool->GetPoolName();
            }
        }
    }
}

TEST_F(DrawRules, ABannerIsDownloadedOnceUnlessItsCopyIsBroken) {
    SignInAnonymously();
    ASSERT_TRUE(LoadsItsBanner(LivePool(Type::Minion, 21)));
    Files::Write(Files::DataFolder() + "/mi.dat", "half a pict");
    ASSERT_TRUE(LoadsItsBanner(LivePool(Type::Minion, 21)));

    services::Conditions::delay = 100;
    EXPECT_TRUE(LoadsItsBanner(LivePool(Type::Minion, 21)));
    EXPECT_FALSE(LoadsItsBanner(LivePool(Type::Minion, 27)));
}

}  // namespace
