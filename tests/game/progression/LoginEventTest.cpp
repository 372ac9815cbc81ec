#include "engine/drawing/pictures/Picture.h"
#include "engine/views/Views.h"
#include "game/Title.h"
#include "game/data/rewards/BundleContent.h"
#include "game/progression/login/LoginEvent.h"
#include "game/progression/login/LoginEventPopUpView.h"
#include "game/shop/icons/ExpeditionItemIcon.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

using namespace game;

namespace {

std::shared_ptr<LoginEvent> Publish(const std::string& days) {
    const auto event = std::make_shared<LoginEvent>();
    FromJson(R"({"EventKey": "Week", "StartDate": "2026-03-03T00:00:00", "EndDate": "2026-03-10T00:00:00", "DailyRewards": )" + days + "}",
             *event);
    IAPManager::instance->eventBases.push_back(event);
    IAPManager::instance->CheckAutoPopUpForLoginEvents();
    return event;
}

TEST(LoginEvents, ADayIsPaidOnceAndMissedOnesAreNot) {
    ToMidGameTitle();
    Play("mark");
    const auto event = Publish(R"([{"rewards": [{"contentType": 1, "firstValue": 1}, null, {"contentType": 3, "firstValue": 777}]},
        {"rewards": [{"contentType": 1, "firstValue": 10}]}, {"rewards": [{"contentType": 1, "firstValue": 100}]}])");
    Play("press CloseCalendarButton 2; gained iap_gem 1; save de_dailyEventRecord/Week 0");

    IAPManager::instance->UpdateLoginEvent();
    Play("run 2; until-gone CloseCalendarButton 0");
    event->ShowRewardPopUp(/*isAuto=*/false);
    Play("press CloseCalendarButton 2; gained iap_gem 1");

    ReturnAt("2026-03-07T08:00:00");
    Play("press CloseCalendarButton 2; gained iap_gem 11");
    ReturnAt("2026-03-10T00:00:01");
    Play("until-gone CloseCalendarButton 0; gained iap_gem 11");
}

TEST(LoginEvents, ACalendarOpensByItselfOnlyWithSomethingToGive) {
    ToMidGameTitle();
    Publish(R"([{"rewards": [{"contentType": 1, "firstValue": 1}]}])");
    Play("run 2; expect DateText \"2026-03-03 to 2026-03-09\"; press CloseCalendarButton");
    ReturnAt("2026-03-05T08:00:00");
    Play("run 2; until-gone CloseCalendarButton 0; save de_dailyEventRecord/Week 1");
}

TEST(LoginEvents, WhatIsOwedIsShownOnceThoughTheCalendarWasSeenToday) {
    ToMidGameTitle();
    Publish(R"([{"rewards": [{"contentType": 1, "firstValue": 1}]}, {"rewards": [{"contentType": 1, "firstValue": 10}]}])");
    Play("press CloseCalendarButton 2; mark");
    for (const int latest : {1, 2}) {  // the third day gives nothing
        Save().de_dailyEventRecord["Week"] = latest;
        Save().de_owedSince["Week"] = 1;
        IAPManager::instance->UpdateLoginEvent();
        Play("press CloseCalendarButton 2; run 2; until-gone CloseCalendarButton 0; gained iap_gem " + std::to_string(10 * latest));
    }
}

TEST(LoginEvents, ADayThatGivesAHeroShowsHisFace) {
    ToMidGameTitle();
    Publish(R"([{"rewards": [{"contentType": 2, "firstValue": 6}]}])");
    Play("until CloseCalendarButton 2");
    const Ref<ExpeditionItemIcon> icon = FindAll<LoginEventCell>().front()->GetComponentInChildren<ExpeditionItemIcon>();
    EXPECT_EQ(icon->object->FindDeep("face")->GetComponent<Image>()->picture->key, "Icon_Odo");
    EXPECT_EQ(icon->AmountText->text, "");
}

constexpr const char* CARD_AND_DRAW =
    R"([{"rewards": [{"contentType": 3, "firstValue": 7}, {"contentType": 8, "firstValue": 4, "secondValue": 2}]}])";
constexpr const char* WATCH_BOTH = "press CloseCardButton 3; press RecruitButton 1; press ExitButtonObj 15; save p_minionCards/4 2";

TEST(LoginEvents, WhatIsNewFollowsTheCalendarOnce) {
    ToMidGameTitle();
    const auto event = Publish(CARD_AND_DRAW);
    Play("run 1; until CloseCalendarButton 0; until-gone CloseCardButton 0");
    Play(WATCH_BOTH);
    Play("press CloseCalendarButton 1");
    event->ShowRewardPopUp(/*isAuto=*/false);
    Play("press CloseCalendarButton 2; run 2; save p_minionCards/4 2");
    EXPECT_TRUE(Finger::CanPress("PlayButton"));
    ExpectNothingHeld();
}

TEST(LoginEvents, TheNextPopUpWaitsForWhatADayBringsAndItsCalendar) {
    ToMidGameTitle();
    Publish(
        R"([{"rewards": [{"contentType": 8, "firstValue": 4, "secondValue": 1}, {"contentType": 8, "firstValue": 4, "secondValue": 1}, )"
        R"({"contentType": 2, "firstValue": 6}]}])");
    bool hasCome = false;
    TitleViewMenuManager::instance->AddPopUpEvent([&] { hasCome = true; });
    Play("press RecruitButton 3; press ExitButtonObj 15; press RecruitButton 1; press ExitButtonObj 15; press BackToTitleButton 3; run 1");
    EXPECT_FALSE(hasCome);
    Play("press CloseCalendarButton");
    EXPECT_TRUE(hasCome);
}

TEST(LoginEvents, RewardsComeAlsoWithoutTheCalendar) {
    ToMidGameTitle();
    Play("set load-fail LoginEvent_PopUpView");
    Publish(CARD_AND_DRAW);
    Play(WATCH_BOTH);
    EXPECT_FALSE(TitleViewMenuManager::instance->IsPopUpShowing());
    ExpectNothingHeld();
}

TEST(LoginEvents, TheCalendarShowsTheLatestDay) {
    ToMidGameTitle();
    const auto event = std::make_shared<LoginEvent>();
    event->SetUpNewbieLoginEvent();
    EXPECT_EQ(event->StartDate, DateTime(2026, 3, 4));
    EXPECT_EQ(event->EndDate, DateTime(2026, 3, 11));
    for (int day = 0; day < 7; ++day) {
        Save().de_dailyEventRecord[event->EventKey] = day;
        event->ShowRewardPopUp(/*isAuto=*/false);
        Play("run 1.5");
        const Ref<Object> list = Object::FindAnywhere("CellContainer");
        const Box seen = list->GetComponent<Rect>()->ScreenBox(), row = list->Child(0)->Child(day)->GetComponent<Rect>()->ScreenBox();
        EXPECT_TRUE(row.min.y >= seen.min.y && row.max.y <= seen.max.y) << day;
        Play("key Back");
    }
}

}  // namespace
