#include <filesystem>

#include "AtTheDesk.h"
#include "engine/records/Files.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/events/records/LimitEvent.h"
#include "game/tools/events/EventCreatorSetup.h"
#include "game/tools/settings/MPAutoSetUpManager.h"
#include "services/Conditions.h"

using namespace game;

namespace {

std::string Written(const std::string& path) { return Read(FirebaseUtility::GetEventKey() + "/Event_Fair" + path).Json(); }
std::string Stored(const char* event) { return Read(FirebaseUtility::GetEventKey() + "/" + event).Json(); }
std::string Said(const char* text) { return ReplaceAll(Finger::Read(text), "\n", " "); }  // in one line
void FillInTheFair() { Play("type EventName Fair; type StartDateMM 9; type StartDateDD 05; type EndDateMM 12; type EndDateDD 28"); }
// Only one store drops tokens at a time.
void EndTheHarvest() { OperatorWrite(FirebaseUtility::GetEventKey() + "/Event_Harvest", "null"); }
void ScrollDown() { Play("run 0.5; drag form 0 1700; run 1.5"); }

TEST(EventEditor, WhatItWritesTheGameReadsAlsoAfterASecondUpload) {
    OpenTool("EventEditor");
    EndTheHarvest();
    FillInTheFair();
    Play("press HasEventMp; press DoUpload; run 1; press ButtSeeMPProd");
    ScrollDown();
    Play(
        "press Dropdown_MpProdType; press option4 1; press CheckMPItem; press UploadMPItem; run 1; expect 0/BundleContentDesc UPLOADED "
        "Item #1; expect 1/BundleContentDesc \"*NEW* Item #2\"");
    EXPECT_EQ(Written("/EventMPProducts"), R"([{"CustomPrice":1,"EventRare":0,"ID":1000,"Type":4,"mpType":2}])");
    const std::string first = Written("");

    Play("drag form 0 -1700; run 1.5; press EventSelectorDrop; press option3 1; run 1; expect EventName Fair; press DoUpload; run 1");
    EXPECT_EQ(Written(""), first);
    const auto event = FirebaseUtility::EventBaseDataHandle(first, DateTime(2025, 12, 30));
    ASSERT_TRUE(event);
    EXPECT_EQ(event->StartDate, DateTime(2025, 9, 5));
    EXPECT_EQ(event->GetEventEndDate(), DateTime(2026, 1, 4));

    Play("press HasEventMp; press DoUpload; run 1; press DeleteForGood; run 1");
    EXPECT_EQ(FirebaseUtility::EventBaseDataHandle(Written(""), DateTime(2025, 10, 1))->GetEventEndDate(), DateTime(2025, 12, 28));
}

TEST(EventEditor, AWrongValueIsNamedAndNothingIsWritten) {
    OpenTool("EventEditor");
    const std::string before = Read("GameSetting").Json();
    const std::pair<const char*, const char*> cases[] = {
        {"type EventName a/b", "The event's name must not be empty or hold any of / . # $ [ ]"},
        {"type StartDateDD 31", "The start is no day of the calendar"},
        {"type EndDateMM 1", "The end must come after the start"},
        {"set fail Transact", "The server did not answer"},
        {"type shopKey1 Nothing", "There is no shop element Nothing"},
        {"type shopKey1 EventBundles", "EventBundles belongs on the page"},
        {"type shopKey1 EventMPStoreButton; press shopPage1", "EventMPStoreButton is a button: it doesn't belong on the page"},
        {"type shopKey1 PopUp", "There is no shop element PopUp"},
        {"type shopKey1 \"\"; type EventName DailyRewards",
         "The game would take Event_DailyRewards for another kind of event: give it another name"},
    };
    for (const auto& [typing, mistake] : cases) {
        FillInTheFair();
        Play(typing + std::string("; press DoUpload; run 1"));
        EXPECT_EQ(Said("ErrMsg"), mistake);
    }
    EXPECT_EQ(Read("GameSetting").Json(), before);
}

TEST(EventEditor, AsksBeforeItDeletesAndRefusesWhatHarmsAnotherEvent) {
    OpenTool("EventEditor");
    const std::string before = Stored("Event_Harvest");
    Play("press EventSelectorDrop; press option2 1; run 1; press HasEventMp; press DoUpload; run 1");
    EXPECT_TRUE(Said("questionText").ends_with("24 items of the token store, all use of players' tokens."));
    Play("key Back; run 0.5");
    EXPECT_EQ(Stored("Event_Harvest"), before);

    OperatorWrite(FirebaseUtility::GetEventKey() + "/Event_Harvest/StartDate", R"("2025-09-01T00:00:00")");
    Play("press HasEventMp; type StartDateDD 1; type EndDateMM 9; type EndDateDD 2; press DoUpload; run 1");
    EXPECT_TRUE(Said("questionText").ends_with(": all use of players' tokens."));
    Play("key Back; run 0.5; press HasEventMp");

    FillInTheFair();
    Play("press HasEventMp; press DoUpload; run 1");
    EXPECT_TRUE(Said("ErrMsg").starts_with("Event_Harvest has a token store until "));
    Play("press HasEventMp; type shopKey0 \"\"; press DoUpload; run 1; press IAPTypeSelector; press option5 1; press SetupButt");
    ScrollDown();
    Play("press Add; press ConfirmAdd 1; run 1");
    EXPECT_EQ(Said("ErrMsg"), "Event_GemSale sells GemsSpecialSale at the same time");
}

TEST(EventEditor, WritesOnlyIntoTheEventThatItShows) {
    OpenTool("EventEditor");
    FindAny<EventCreatorSetup>()->EventSelectorDrop->options.clear();  // as after a failed reading
    const auto others = [] { return Read(FirebaseUtility::GetEventKey() + "/Event_Harvest").Json(); };
    const std::string before = others();
    FillInTheFair();
    Play("press ButtSeeMPProd; run 1; expect ErrMsg Upload the event first, or choose it in the list");
    Play("type EventName Harvest; press DoUpload; run 1; expect ErrMsg Event_Harvest exists: choose it in the list");
    EXPECT_EQ(others(), before);

    // A copy under a new name begins without products, and its rows say so.
    Play("press EventSelectorDrop; press option1 1; run 1; expect SetupButtText SET_0; type EventName Fair; press CanDelete; run 1");
    Play("expect ErrMsg Upload the event first, or choose it in the list; press DoUpload; run 1; expect SetupButtText SETUP");
}

TEST(EventEditor, ListsAnEventWhoseFirstAnswerWasLost) {
    OpenTool("EventEditor");
    FillInTheFair();
    services::Conditions::FailNext(services::Answer::TimedOut(), "Transact", /*applied=*/true);
    Play("press DoUpload; run 1; expect ErrMsg The server did not answer; press DoUpload; run 1");
    EXPECT_EQ(Said("ErrMsg"), "Event_Fair exists: choose it in the list");
    Play("set fail \"Read GameSetting\"; press DoUpload; run 1");
    EXPECT_EQ(Said("ErrMsg"), "The list of events isn't there yet: The server did not answer");
    Play("run 3; press EventSelectorDrop; press option1 1; run 1; expect EventName Fair; press DoUpload; run 1; expect ErrMsg \"\"");
}

TEST(EventEditor, AShopElementKeepsItsPlaceOnThePage) {
    OpenTool("EventEditor");
    FillInTheFair();
    Play("press DoUpload; run 1");
    OperatorWrite(FirebaseUtility::GetEventKey() + "/Event_Fair/ShopUIs", R"([{"keyString": "GemSaleBundles", "targetParent": 3}])");
    Play("press EventSelectorDrop; press option3 1; run 1; expect shopKey0 GemSaleBundles; type EndDateDD 27; press DoUpload; run 1");
    EXPECT_EQ(Written("/ShopUIs/0/targetParent"), "3");
    EXPECT_NE(Written("/EndDate").find("12-27"), std::string::npos);
}

TEST(EventEditor, AProductGetsItsContentsAndItsPickUpPools) {
    OpenTool("EventEditor");
    FillInTheFair();
    Play("press DoUpload; run 1; press IAPTypeSelector; press option4 1; press SetupButt");
    ScrollDown();
    Play("press IsPickup; type MinionInput 12; type EquipInput 30; press Add; press ConfirmAdd 1; run 1; expect SetupButtText SET_0");
    EXPECT_EQ(Written("/Products/0"),
              R"({"contents":[{"contentType":0,"firstValue":100000},{"contentType":1,"firstValue":1500},)"
              R"({"contentType":4,"firstValue":30,"secondValue":2},{"contentType":3,"firstValue":12}],"productEnum":12})");
    const auto pools = [] { return Read(FirebaseUtility::GetEditorPath() + "PickUpPool").Children(); };
    ASSERT_EQ(pools().size(), 2u);
    EXPECT_EQ(pools()[0].Child("EquipmentBGID").Text(), "1030");

    Play("run 1; press ButtSeePickUpPool");
    ScrollDown();
    Play("press OfferDelete; press DeleteItem 1; run 1");
    ASSERT_EQ(pools().size(), 1u);
    EXPECT_EQ(pools()[0].Child("ID").Text(), "12");

    // What takes the place of the only product is again the first: the game reads a list.
    Play("press ButtSeeProduct; run 0.5; press CanDelete; press DeleteForGood 1; run 1; expect SetupButtText SETUP");
    Play("press IAPTypeSelector; press option2 1; press SetupButt");
    ScrollDown();
    Play("press Add; run 0.5; expect ErrMsg This bundle needs a minion; type MinionInput 12; press Add; press ConfirmAdd 1; run 1");
    Play("expect SetupButtText SET_0");

    // Another product in its place takes nothing over from it, and what another operator has added stays.
    Play("press genProd_0/head/IAPTypeSelector; press option8 1; press genProd_0/head/SetupButt");
    ScrollDown();
    Play("press Add; press ConfirmAdd 1; run 1");
    EXPECT_EQ(Written("/Products/0/contents"), R"([{"contentType":1,"firstValue":3750}])");
    OperatorWrite(FirebaseUtility::GetEventKey() + "/Event_Fair/Products/1/productEnum", "11");
    Play("press genProd_new/head/IAPTypeSelector; press option9 1; press genProd_new/head/SetupButt");
    ScrollDown();
    Play("press Add; press ConfirmAdd 1; run 1");
    EXPECT_EQ(Said("ErrMsg"), "Somebody has added that one meanwhile: choose Event_Fair in the list again");
    EXPECT_EQ(Written("/Products/1"), R"({"productEnum":11})");
    OperatorWrite(FirebaseUtility::GetEventKey() + "/Event_Fair/Products",
                  R"([{"productEnum":1}, {"productEnum":2}, {"productEnum":3}, {"productEnum":4}])");
    FindAny<EventCreatorSetup>()->ShowProductsAnew();
    Play("run 1; press genProd_new/head/IAPTypeSelector; press option9 1; press genProd_new/head/SetupButt");
    ScrollDown();
    Play("press Add; press ConfirmAdd 1; run 1");
    EXPECT_EQ(Said("ErrMsg"), "The shop shows four products of an event, and this would be the fifth");
}

TEST(LiveSettingsTool, ShowsSeasonsAndRaisesTheNotice) {
    OperatorWrite("GameSetting/Editor/Spring", R"({
        "Event": {"a": {"StartDate": "2025-03-03T00:00:00", "EndDate": "2025-10-20T00:00:00",
            "Products": [{"productEnum": 10, "contents": [{"contentType": 0, "firstValue": 1500}, {"contentType": 3, "firstValue": 1}]}]},
            "broken": {"StartDate": 5}},
        "PickUpPool": {"b": {"StartDate": "2025-03-01T00:00:00", "EndDate": "2025-04-10T00:00:00"}}})");
    OpenTool("LiveSettings");
    Play("press NoticeVersionBtn; run 1; set fail \"Transact NoticeVersion\"; press NoticeVersionBtn; run 1");
    Play("expect NoticeVersionText \"65 (The server did not answer)\"; press NoticeVersionBtn; press NoticeVersionBtn; run 1");
    Play("expect NoticeVersionText 66");
    EXPECT_EQ(Read("NoticeVersion").Text(), "66");
    Play("press EditEventVersionCodeBtn; run 1; expect Spring/DateText 1/3 - 20/10; press Spring; run 1; expect coins/value 1.5k");
    Play("press EditEventVersionCodeBtn; run 1; type NewEventVersionCodeInputField Au tumn; press CreateButton");
    Play("press EditEventVersionCodeBtn 1; run 1; expect Autumn/DateText 3/3 - 20/10");
}

TEST(LiveSettingsTool, SuggestsFirstTheMinionsThatWereOfferedLeast) {
    const auto rares = MPAutoSetUpManager::Suggestions(1, {5, 3, 5});
    ASSERT_GT(rares.size(), 2u);
    EXPECT_EQ(rares.front().score, 0);
    EXPECT_EQ(std::pair(rares.end()[-2].minion, rares.end()[-2].score), std::pair(3, 2));
    EXPECT_EQ(std::pair(rares.back().minion, rares.back().score), std::pair(5, 4));
}

TEST(LiveSettingsTool, ExportsEachVersionsOwnFunnel) {
    OperatorWrite("Analyticz", R"json({
        "0-45": {"StartWave": {"0-3-12(2)": 7, "2-0-0(0)": 1, "odd": 1}, "Death": {"0-3-12(2)": 2.0}},
        "1-45": {"StartWave": {"0-3-12(2)": 1, "0-3-2(1)": 4}},
        "11-01": {"NewbieProgress-Clear": {"1-0-0(0)": 3}}})json");
    OpenTool("LiveSettings");
    std::filesystem::current_path(Files::DataFolder());
    const auto rowsOf = [](const std::string& version, const std::string& file) {
        Play("press FunnelTab; type VersionInput " + version + "; press ExportButton; run 1; expect ExportStatus Output finished");
        const std::string csv = Files::Read(file);
        return csv.substr(csv.find('\n') + 1);
    };
    EXPECT_EQ(rowsOf("0.45", "FunnelData_0_45.csv"), "0,3,12,2,7,0,2");
    EXPECT_EQ(rowsOf("1.45", "FunnelData_1_45.csv"), "0,3,2,1,4,0,0\n0,3,12,2,1,0,0");
    EXPECT_EQ(rowsOf("45", "FunnelData_45.csv"), "0,3,2,1,0,0,0,4,0,0,4,0,0\n0,3,12,2,7,0,2,1,0,0,8,0,2");
    EXPECT_EQ(rowsOf("11.01", "FunnelData_11_01.csv"), "1,0,0,0,0,3,0");
    Play("type VersionInput ../1; press ExportButton; expect ExportStatus A version has only digits and points");
}

TEST(LiveSettingsTool, WritesABareEvent) {
    OpenTool("LiveSettings");
    Play("press BareEventTab; type EventKey Old; type StartDate 2025-09-01; type EndDate 2025-09-30; press UploadButton; run 1");
    EXPECT_EQ(Read("Event/Old/RedeemEndDate").Text(), "2025-10-07T00:00:00");
}

}  // namespace
