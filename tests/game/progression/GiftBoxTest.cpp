#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/Title.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/progression/gifts/RedeemCodeData.h"
#include "services/Ask.h"

using namespace game;

namespace {

std::string OwnNode() { return "RedeemCode/" + FirebaseLoginManager::userID; }

// As a new start does.
void ReadGiftsAndOpen() {
    FirebaseUtility::PersonalCachedGift.clear();
    FirebaseUtility::GetGiftItems(
        [](const services::Answer&, const FirebaseUtility::Gifts& gifts) { *PlayerSaveDataManager::instance->GiftDatas = gifts; });
    Play("run 1; home; press GiftsButton; until GiftList 1; run 0.5");
}

void OpenBoxWith(const char* gifts) {
    ToMidGameTitle();
    OperatorWrite("RedeemCode/Public", "null");
    OperatorWrite(OwnNode(), gifts);
    ReadGiftsAndOpen();
}

void Take(const std::string& key) { Play("press \"Gift " + key + "/end/RedeemButton\"; run 1"); }
void Clear() { Play("press ClearRecordButton; press ClearGiftsButton 1; run 1"); }

TEST(GiftBox, AGiftGivesAllThatItHoldsOnce) {
    OpenBoxWith(R"({"All": {"NoEndDate": true, "Coin": 1, "Gem": 2, "PlayerExp": 3, "Stamina": 4, "Ruby": 5, "Amethyst": 6, "Emerald": 7,
        "Stone": 8, "MinionCards": {"1": 9, "777": 1}, "EquipmentDatas": {"16": [2, 2, 3, 9], "5000": [0]}}})");
    Play("mark");
    Take("All");
    Play(R"(gained iap_coin 1; gained iap_gem 2; gained pl_playerExp 3; gained s_stamina 4; gained mp_equipmentMP 5; gained mp_minionMP 6
        gained mp_emarald 7; gained eq_enhancementStone 8; gained p_minionCards/1 9; gained eq_equipments 3; until-gone GiftCountObject 0)");
    EXPECT_EQ(Object::FindAnywhere("RedeemView(Clone)")->GetComponentsInChildren<RedeemItemCell>().size(), 8 + 1 + 2);

    ReadGiftsAndOpen();
    Play("until \"Gift All/RedeemedBlock\" 0");
    EXPECT_FALSE(Finger::CanPress("RedeemButton"));
}

// The open box shows the records of the reading before.
TEST(GiftBox, AGiftThatIsReadAnewInTheOpenBoxGivesWhatItHoldsNowAndOnce) {
    OpenBoxWith(R"({"Late": {"NoEndDate": true, "Gem": 2}})");
    Play("mark");
    OperatorWrite(OwnNode() + "/Late/Gem", "3");
    ReturnAt("2026-03-04T13:30:00");
    Take("Late");
    Play("home; until-gone GiftCountObject 0; press GiftsButton; until GiftList 1; run 0.5; until \"Gift Late/RedeemedBlock\" 0");
    ReturnAt("2026-03-04T15:00:00");
    Play("home; press GiftsButton; until GiftList 1; run 0.5; until \"Gift Late/RedeemedBlock\" 0; gained iap_gem 3");
}

TEST(GiftBox, AWithdrawnGiftLeavesTheOpenBox) {
    OpenBoxWith(R"({"Late": {"NoEndDate": true, "Gem": 2}, "Self-Late": {"NoEndDate": true, "Gem": 2}})");
    OperatorWrite(OwnNode(), "null");
    ReturnAt("2026-03-04T13:30:00");
    Play("until EmptyBoxObject 0; until-gone GiftCountObject 0");
}

TEST(GiftBox, APassPaysEachDayOnceWhileTheGameStaysInMemory) {
    ToMidGameTitle();
    Play("set purchase deliver; press ShopTab; run 1; drag BundlePage 0 600 0.6; run 1; press MonthlyPassACell 2; press BuyPassButton 2");
    for (const char* day : {"5-3-2026", "6-3-2026"}) {
        Play("run 3; home; set fail Self-MonthlyPassA");  // it isn't online yet as the gifts are read
        ReturnAt(std::string("2026-03-0") + day[0] + "T12:00:00");
        Play("run 3; home; press GiftsButton; until GiftList 1; run 0.5");
        Take(std::string("Self-MonthlyPassA--") + day);
    }
    Play("home; press GiftsButton; until GiftList 1; run 0.5; until \"Gift Self-MonthlyPassA--5-3-2026/RedeemedBlock\" 0");
}

TEST(GiftBox, ADayOfAPassThatIsTakenAndClearedDoesNotComeAgain) {
    ToMidGameTitle();
    Play("set purchase deliver; press ShopTab; run 1; drag BundlePage 0 600 0.6; run 1; press MonthlyPassACell 2; press BuyPassButton 2");
    Play("run 3; home; set fail Self-MonthlyPassA");
    ReturnAt("2026-03-05T12:00:00");
    Play("run 3; home; press GiftsButton; until GiftList 1; run 0.5");
    Take("Self-MonthlyPassA--5-3-2026");
    Play("home; press GiftsButton; until GiftList 1; run 0.5");
    Clear();
    ReturnAt("2026-03-06T12:00:00");
    Play("run 3; home; press GiftsButton; until GiftList 1; run 0.5; until \"Gift Self-MonthlyPassA--6-3-2026\" 0");
    Play("until-gone \"Gift Self-MonthlyPassA--5-3-2026\" 0");
}

// Its gift is on its way to the server meanwhile.
TEST(GiftBox, ADayOfAPassThatIsTakenAndClearedAtOnceDoesNotComeAgain) {
    ToMidGameTitle();
    Play("set purchase deliver; press ShopTab; run 1; drag BundlePage 0 600 0.6; run 1; press MonthlyPassACell 2; press BuyPassButton 2");
    Play("run 3; home; set delay 9");
    ReturnAt("2026-03-05T12:00:00");
    Play("home; press GiftsButton; until GiftList 1; run 0.5");
    Take("Self-MonthlyPassA--5-3-2026");
    Play("key Back; run 0.5");
    Clear();
    World::Run(30);
    EXPECT_FALSE(OperatorRead(OwnNode() + "/Self-MonthlyPassA--5-3-2026").Exists());
}

TEST(GiftBox, WhatWasLentIsNotGivenOnceItsDateHasCome) {
    OpenBoxWith(
        R"({"Both": {"NoEndDate": true, "Gem": 2, "ItemExpiryDate": "03-04-2026", "MinionCards": {"29": 1}, "EquipmentDatas": {"12": [2]}},
        "Lent": {"NoEndDate": true, "ItemExpiryDate": "03-04-2026", "MinionCards": {"29": 1}},
        "Tomorrow": {"NoEndDate": true, "ItemExpiryDate": "03-05-2026", "EquipmentDatas": {"12": [2]}}})");
    Play("mark");
    Take("Both");
    EXPECT_EQ(Object::FindAnywhere("RedeemView(Clone)")->GetComponentsInChildren<RedeemItemCell>().size(), 1);
    Play("key Back; run 0.5");
    Take("Lent");
    Play("until-gone RedeemView(Clone) 0; gained iap_gem 2; kept eq_equipments; kept p_minionLevels; kept p_timeLimitMinions");
    Take("Tomorrow");
    Play("gained eq_equipments 1");
}

TEST(GiftBox, ANewItemLiesAboveTheListOfRewards) {
    OpenBoxWith(R"({"New": {"NoEndDate": true, "Coin": 1, "EquipmentDatas": {"12": [2]}, "MsgMail": "Sorry"}})");
    Take("New");
    Play(
        "key Back; run 0.5; until-gone NewItemCardView 0; until RedeemView 0; key Back; run 0.5; until-gone "
        "RedeemView(Clone) 0");
}

TEST(GiftBox, SaysWhenItIsUnread) {
    ToMidGameTitle();
    PlayerSaveDataManager::instance->GiftDatas = nullptr;
    Play("press GiftsButton; run 0.5; expect EmptyBoxObject/words \"Your post hasn't come in yet…\"");
}

TEST(GiftBox, WhatIsLentAddsNoCards) {
    OpenBoxWith(R"({"Loan": {"NoEndDate": true, "ItemExpiryDate": "03-09-2026", "MinionCards": {"7": 5}, "EquipmentDatas": {"16": [1]}}})");
    Take("Loan");
    Play("save p_minionCards/7 0; save p_timeLimitMinions/7 -1|03-09-2026; save eq_timeLimitEquipments/1 03-09-2026");
}

TEST(GiftBox, OnlyAMinionThatCanGainByItIsLent) {
    OpenBoxWith(R"({"Loan": {"NoEndDate": true, "ItemExpiryDate": "03-09-2026", "MinionCards": {"1": 1, "4": 1}}})");
    Save().p_minionLevels[4] = UpgradeManager::MinionMaxLevel(PartyManager::instance->minionDatabase->datas[4]->rare);
    Take("Loan");
    Play(R"(save p_timeLimitMinions {"1":"3|03-09-2026"})");
}

TEST(GiftBox, RowsAreSortedLockedAndCleared) {
    OpenBoxWith(R"({"Old": {"StartDate": "2026-01-01T00:00:00", "NoEndDate": true, "Gem": 1},
        "New": {"StartDate": "2026-03-01T00:00:00", "ExpireDate": "2026-04-01T00:00:00", "Gem": 1},
        "Brief": {"StartDate": "2026-02-01T00:00:00", "ExpireDate": "2026-03-04T12:01:00", "Gem": 1}})");
    EXPECT_EQ(RowsOf("GiftList/content"), "Gift New Gift Brief Gift Old ");
    Take("Old");
    Play("key Back");
    EXPECT_FALSE(Finger::CanPress("ClearRecordButton"));
    Take("New");
    Play("key Back; run 60; until-gone GiftCountObject 0; mark");
    Take("Brief");
    Play("kept iap_gem; expect \"Gift Brief/middle/ExpireDateText\" Expired; press FilterButton");
    EXPECT_EQ(RowsOf("GiftList/content"), "Gift Old ");
    Play("press FilterButton");
    Clear();
    EXPECT_EQ(RowsOf("GiftList/content"), "Gift Brief Gift Old ");

    Play("press UnlockButton; save r_unlockedGifts/0 Old");
    Play("press FilterButton");
    EXPECT_TRUE(Object::FindAnywhere("EmptyBoxObject")->GetComponentInChildren<Text>()->text.starts_with("No gift here is locked."));
    Play("press FilterButton");
    Clear();
    ReadGiftsAndOpen();
    Play("until EmptyBoxObject 0");
}

TEST(GiftBox, AnOwnGiftIsForgottenOnlyWithTheServer) {
    OpenBoxWith(
        R"({"Self-A": {"ExpireDate": "2027-01-01T00:00:00", "Gem": 1}, "Self-B": {"ExpireDate": "2027-01-01T00:00:00", "Gem": 1}})");
    Take("Self-A");
    Play("key Back; set fail \"Update RedeemCode/\"");
    Clear();
    ReadGiftsAndOpen();
    EXPECT_EQ(RowsOf("GiftList/content"), "Gift Self-B ");

    Take("Self-B");
    Play("key Back");
    Clear();
    EXPECT_EQ(Save().r_receivedGifts, std::vector<std::string>{"Self-A"});
    EXPECT_FALSE(OperatorRead(OwnNode() + "/Self-B").Exists());
}

TEST(GiftBox, AGiftForAPlaceNamesItsEvent) {
    OpenBoxWith(R"({"Self-RaidBossTestEvent_2": {"NoEndDate": true, "Gem": 2, "MsgKey": "Words"}})");
    EXPECT_EQ(Object::FindAnywhere("Gift Self-RaidBossTestEvent_2")->FindDeep("ContentText")->GetComponent<Text>()->text,
              "Raid: The Straw Ox\nWords");
}

TEST(GiftBox, AMessageMayHaveArguments) {
    const std::pair<const char*, const char*> cases[] = {
        {"Title_Gifts", "Gifts"},          {"Sorry, {0} %s", "Sorry, {0} %s"},           {"TimeLeft|Title_Gifts", "Title_Gifts left"},
        {"EventDatePeriod|A|B", "A to B"}, {"{0} {1} {2}|Title_Gifts|A|B", "Gifts A B"}, {"{0} {3}|Title_Gifts|A|B|1", "Gifts Alder"},
        {"{3}|A|B|C|999", "999"},
    };
    for (const auto& [key, text] : cases) {
        RedeemCodeData gift;
        gift.MsgKey = key;
        EXPECT_EQ(gift.Message(), text);
    }
}

}  // namespace
