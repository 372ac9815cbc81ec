// The party tab by finger. Rich.json has the minions 1, 4 and 6 in the party.
#include "ExpectLog.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/roster/Roster.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/details/MinionAbilityCell.h"
#include "game/roster/minions/MinionRules.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/roster/minions/PartyViewMinionDetailView.h"
#include "game/roster/parts/WorldStage.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {
namespace {

constexpr int NOBODY = PartyManager::EMPTY_MINION_INDEX;

PartyViewController& PartyTab() { return *PartyViewController::instance; }

void ToPartyTab(const std::string& fields = "{}") {
    ToRichTitle(fields);
    Play("home; press PartyTab; run 0.3");
}

std::vector<int> ShownIn(const Ref<Object>& container, std::size_t most = 99) {
    std::vector<int> ids;
    for (const Ref<Object>& child : container->Children()) {
        const Ref<CharacterCell> card = child->GetComponent<CharacterCell>();
        if (child->ActiveSelf() && ids.size() < most) ids.push_back(card ? card->ID : NOBODY);
    }
    return ids;
}

void OpenMinion(int id) {
    for (const Ref<CharacterCell>& card : PartyTab().object->GetComponentsInChildren<CharacterCell>(/*inactiveToo=*/false))
        if (card->ID == id) card->OnClickHandle();
    World::Run(0.3);
}

void TapSlot(int slot) {
    const glm::vec2 place = PartyTab().UsingMinionContainer->Child(slot)->GetComponent<Rect>()->ScreenBox().Centre();
    Finger::Pointer("down", place);
    Finger::Pointer("up", place);
}

void ExpectParty(const std::array<int, 3>& party) {
    EXPECT_EQ(Save().p_usingMinion, party);
    EXPECT_EQ(ShownIn(PartyTab().UsingMinionContainer), std::vector(party.begin(), party.end()));
    const std::vector<int> listed = ShownIn(PartyTab().MinionListContainer);
    for (const auto& [id, level] : Save().p_minionLevels) EXPECT_NE(std::ranges::count(listed, id), std::ranges::count(party, id)) << id;
}

// Nothing of the tab is left for the key to close.
void ExpectBackLeavesTheTab() {
    Play("key Back; run 0.1");
    EXPECT_EQ(TitleViewMenuManager::instance->lastViewIndex, TitleViewMenuManager::WORLD_TAB);
}

TEST(PartyTab, SortsOwnedMinionsFirstAndRemembersHow) {
    ToPartyTab(R"({"p_usingMinion": [8192, 8192, 8192], "p_minionLevels": {"13": 2, "3": 2, "7": 0, "2": 5}})");
    const std::pair<const char*, std::vector<int>> cases[] = {
        {"SortById", {2, 3, 7, 13, 1}},
        {"SortByRarity", {7, 3, 2, 13, 8}},
        {"SortByType", {13, 3, 2, 7, 10}},
        {"SortByLevel", {2, 3, 13, 7, 8}},
    };
    for (const auto& [option, first] : cases) {
        Play(std::string("press SortMinionsButton; press ") + option);
        EXPECT_EQ(ShownIn(PartyTab().MinionListContainer, 5), first) << option;
    }
    SceneController::instance->ChangeMainScene(SceneController::eScene::TitleView, /*showLoading=*/true);
    Play("run 5; home; press PartyTab");
    EXPECT_EQ(ShownIn(PartyTab().MinionListContainer, 5), cases[3].second);

    PartyManager::instance->AddMinionCards(47, 1);
    Play("press WorldTab; press PartyTab");
    EXPECT_EQ(ShownIn(PartyTab().MinionListContainer, 6), (std::vector{2, 3, 13, 7, 47, 8}));
}

TEST(PartyTab, PutsMinionsInAndTakesThemOut) {
    ToPartyTab();
    OpenMinion(4);
    Play("expect DetailViewUseButtonText \"Send home\"; press DetailViewUseButton");
    ExpectParty({1, NOBODY, 6});

    OpenMinion(7);
    Play("press DetailViewUseButton; key Back; press DetailViewUseButton");  // the key brings the card back
    TapSlot(1);
    PartyTab().SwapCells(PartyTab().usingCells.front());  // a second tap during the flight
    World::Run(1);
    ExpectParty({1, 7, 6});

    OpenMinion(2);
    Play("press DetailViewUseButton");
    TapSlot(0);
    World::Run(1);
    ExpectParty({2, 7, 6});
    ExpectBackLeavesTheTab();
    EXPECT_TRUE(FindAll<WorldStage>().empty());
}

TEST(PartyTab, WhoIsAwayStaysAway) {
    ToPartyTab(
        R"({"ex_expeditions": {"3": {"ExpeditionID": 3, "EndTime": 1900000000, "AssignedMinions": [7, 9, 10, 12], "Started": true}}})");
    OpenMinion(7);
    Play("press DetailViewUseButton; until FailureMessageBox 1");
    EXPECT_FALSE(PartyTab().isSwapMode);
}

TEST(PartyTab, CardsThatFailedToLoadComeWhenItIsOpened) {
    ExpectLog("CharacterCell");
    Play("prepare saves/Rich.json; press StartButton 20; set load-fail CharacterCell");
    Play("until TitleViewMenuManager 30; run 3; home");
    EXPECT_TRUE(PartyTab().minionCells.empty());
    Play("press PartyTab; run 1");
    ExpectParty({1, 4, 6});
    Play("press HeroTab; run 1; press HeroNext; expect HeroNameText Tobin");
}

TEST(PartyTab, LeavesNothingOpenBehind) {
    ToPartyTab();
    Play("press TeamEffectButton");
    OpenMinion(7);
    Play("press DetailViewUseButton; press HeroTab; run 0.5");
    EXPECT_FALSE(PartyTab().isSwapMode);
    ExpectBackLeavesTheTab();

    Play("run 1; press PartyTab; set load-delay 1");
    OpenMinion(7);
    Play("press CloseMinionButton 2; run 2");  // before its stage has come
    EXPECT_TRUE(FindAll<WorldStage>().empty());
}

TEST(PartyTab, LevelsUpForCoinsAndCardsOrAnItem) {
    ToPartyTab();
    constexpr std::int64_t RICH = 1'000'000;
    const struct {
        int id, level, cards, items;
        std::int64_t coins;
        const char* refusal;
        int cardsAfter, itemsAfter;
        std::int64_t price;
    } cases[] = {
        {1, 3, 9, 1, RICH, "", 1, 1, 160},  // Normal, in the party
        {3, 3, 4, 0, 1600, "", 0, 0, 1600},
        {3, 3, 4, 0, 1599, "Msg_CoinNotEnough", 4, 0, 0},
        {3, 3, 3, 1, RICH, "Msg_CardNotEnough", 3, 1, 0},
        {10, 0, 0, 1, RICH, "", 0, 0, 2000},  // Epic: the item stands in
        {7, 0, 1, 1, RICH, "", 0, 1, 20000},  // Legendary: cards go first
        {7, 0, 0, 1, RICH, "", 0, 0, 20000},
        {7, 6, 5, 1, RICH * 9, "Msg_MinionReachMaxLevel", 5, 1, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        std::int64_t& items = c.id == 7 ? Save().iap_minionUpgradeItem : Save().iap_epicMinionUpgradeItem;
        Save().p_minionLevels[c.id] = c.level;
        Save().p_minionCards[c.id] = c.cards;
        Save().iap_coin = c.coins;
        items = c.items;
        PartyTab().Reload(/*showDetail=*/false);
        OpenMinion(c.id);
        EXPECT_EQ(MinionLevelUp::Of(c.id).Refusal(), c.refusal);
        Play("press DetailViewUpgradeButton; run 0.2");
        if (c.itemsAfter < c.items) Play("expect DetailViewSpecialUpgradeGO/count 1/1; press UseItemButton");
        if (*c.refusal) PartyTab().Upgrade();  // as the tutorial does
        EXPECT_EQ(Save().p_minionLevels.at(c.id), c.level + (*c.refusal ? 0 : 1));
        EXPECT_EQ(Save().p_minionCards.at(c.id), c.cardsAfter);
        EXPECT_EQ(items, c.itemsAfter);
        EXPECT_EQ(Save().iap_coin, c.coins - c.price);
        Play("key Back");
    }
}

TEST(PartyTab, DecomposesNoMoreThanTheSpareCards) {
    ToPartyTab();
    OpenMinion(6);  // Epic, with 3 cards
    Play("mark; press DecomposeButton; press lessButton 1; expect countText 0");
    EXPECT_FALSE(Finger::CanPress("ConfirmDecomposeButton"));
    Play("hold moreButton 0.8; expect countText 2; press NoCardsButton");
    Play("press AllCardsButton; press moreButton; expect countText 3; expect DecomposeMPGainText 60; press ConfirmDecomposeButton");
    EXPECT_FALSE(PartyTab().Decompose(1));
    Play("run 1; expect Purse/amount 60");
    Play("gained mp_minionMP 60; save p_minionCards/6 0; save p_minionLevels/6 0; home; press PartyTab");

    Save().p_minionCards[7] = 30'000'000;  // Legendary
    OpenMinion(7);
    EXPECT_TRUE(PartyTab().Decompose(30'000'000));
    EXPECT_EQ(Save().mp_minionMP, std::numeric_limits<int>::max());
}

TEST(PartyTab, ItsDotTellsOfANewMinionAndEndsNoPlacing) {
    ToRichTitle(R"({"iap_coin": 0, "p_usingMinion": [1, 8192, 8192], "p_minionLevels": {"1": 0}, "p_minionCards": {"1": 0}})");
    Play("home; until-gone PartyTab/notice 0");
    PartyManager::instance->AddMinionCards(4, 1);
    Play("until PartyTab/notice 1; press PartyTab; run 0.3");
    OpenMinion(4);
    Play("press DetailViewUseButton");
    PartyManager::instance->AddMinionCards(6, 1);
    World::Run(0.1);
    TapSlot(1);
    World::Run(1);
    ExpectParty({1, 4, NOBODY});
}

TEST(PartyTab, ALentMinionCountsDownAndLeaves) {
    ToPartyTab(R"({"p_usingMinion": [1, 8, 6], "p_minionLevels": {"1": 0, "6": 0, "8": 6, "47": 6}, )"
               R"("p_timeLimitMinions": {"8": "-1|03-05-2026", "47": "-1|03-05-2026"}})");
    OpenMinion(8);
    Play("expect TimeLimitPanel/time \"13h left\"; until-gone DetailViewUpgradeButton 0; key Back");
    OpenMinion(47);
    Play("press DetailViewUseButton; set clock 2026-03-05T00:00:01");
    GameManager::instance->CheckResourceExpire();
    ExpectParty({1, NOBODY, 6});
    EXPECT_FALSE(PartyTab().isSwapMode);
    ExpectBackLeavesTheTab();
}

TEST(PartyTab, AMinionOfOnesOwnStaysWhenItsLoanEnds) {
    ToPartyTab(R"({"p_usingMinion": [1, 4, 6], "p_minionLevels": {"1": 3, "4": 50, "6": 0}, "p_timeLimitMinions": {"4": "1|03-05-2026"}})");
    Play("set clock 2026-03-05T00:00:01");
    GameManager::instance->CheckResourceExpire();
    ExpectParty({1, 4, 6});
    Play("save p_minionLevels/4 1");
}

TEST(PartyTab, AddsUpWhatTheWholePartyGets) {
    ToPartyTab(R"({"p_usingMinion": [13, 7, 2], "p_minionLevels": {"1": 0, "13": 1, "7": 0, "2": 2}})");
    Play("press TeamEffectButton; expect HealthBonus/value +13%; expect CoinBonus/value +18%; until-gone AttackBonus 0");
    OpenMinion(1);  // whose gift is the hero's alone
    Play("press DetailViewUseButton");
    TapSlot(2);
    Play("run 1; until-gone CoinBonus 0; until-gone AttackBonus 0; expect HealthBonus/value +13%");
    Save().p_usingMinion.fill(NOBODY);
    EXPECT_TRUE(TeamBonus::Sums().empty());
}

// A term or a picture that is missing is a fault.
TEST(PartyTab, EveryMinionHasItsCard) {
    ToPartyTab();
    for (const Ref<CharacterCell>& card : PartyTab().minionCells) {
        card->OnClickHandle();
        World::Run(0.1);
        EXPECT_EQ(static_cast<bool>(PartyTab().detailView), !card->isLocked);
        for (const Ref<Text>& text : FindAny<MinionDetailView>()->object->GetComponentsInChildren<Text>(/*inactiveToo=*/false))
            EXPECT_EQ(text->Plain().find_first_of("{_"), std::string::npos) << text->Plain();
        Play("key Back");
    }
}

TEST(PartyTab, ASecondSkillGetsACellAndRoomForIt) {
    ToPartyTab();
    const auto& minions = PartyManager::instance->minionDatabase->datas;
    minions[7]->passives.push_back(minions[1]->passives.front());
    OpenMinion(7);
    const Ref<MinionAbilityCell> second = PartyTab().detailView->AbilityCells.at(1);
    EXPECT_EQ(second->SkillNextValue->text, "6%");
    EXPECT_GE(second->GetComponent<Rect>()->ScreenBox().min.y, PartyTab().detailView->DetailViewLevelText->rect->ScreenBox().max.y);
}

TEST(MinionSkills, AreWrittenInTheirUnit) {
    using Type = MinionSkillType;
    const std::tuple<Type, float, const char*> cases[] = {
        {Type::SummonMinion, 2, "Lv.3"},       {Type::SummonMinion, 0.25f, "25%"},     {Type::ActionCoolDown, 7.5f, "7.5 s"},
        {Type::AttackCount, 1200.4f, "1,200"}, {Type::AttackDebuff, -0.125f, "12.5%"},
    };
    for (const auto& [type, value, text] : cases) EXPECT_EQ(MinionAbilityCell::MinionSkillValueString(type, value, 2), text);
}

}  // namespace
}  // namespace game
