// The game stays in memory for ten days, as on every phone: each of them has its calendar, missions, gift, dungeons and expeditions.
#include "game/Title.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/progression/expeditions/ExpeditionCell.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/run/flow/QuestManager.h"
#include "services/Ask.h"

using namespace game;

namespace {

std::string DungeonOf(const DateTime& day) {
    const auto& loop = FirebaseUtility::DESCENDED_BASIC_LOOP;
    return loop[static_cast<std::size_t>((day - DateTime(2025, 8, 7)).Days()) % loop.size()];
}

// Each day's gift, all published before the first.
std::string Gifts(const DateTime& first, int days) {
    std::string gifts;
    for (int day = 0; day < days; ++day)
        gifts += Format(R"({0}"Day{1}": {"Gem": 7, "StartDate": "{2}T00:00:00", "ExpireDate": "{3}T00:00:00"})", day == 0 ? "" : ", ", day,
                        first.AddDays(day).Format("yyyy-MM-dd"), first.AddDays(day + 2).Format("yyyy-MM-dd"));
    return "{" + gifts + "}";
}

void LeaveRun() {
    while (!Finger::CanPress("PauseButton")) Play("fight 1");
    Play("press PauseButton; press HomeButton 1; press LeaveButton 1; until TitleViewMenuManager 20; run 4");
}

// A run, a purchase and an expedition.
void LiveADay() {
    Play("home; level 1; fight 3");
    LeaveRun();
    Play("home; mark");
    Play("press GemCounter; run 1; press GemsXS 2; press BuyButton 2; press SheetBuyButton 3; run 5; gained iap_gem 50 100; home");
    Play("press WorldTab; run 0.5; press Btn_Exped; run 0.5");
    while (Finger::CanPress("ClaimButton")) Play("press ClaimButton; run 6; press Btn_done 5; run 1");
    const auto& rows = ExpeditionViewController::instance->cells;
    const auto waiting = std::ranges::find_if(rows, [](const Ref<ExpeditionCell>& row) { return !row->expedition->Started; });
    ASSERT_NE(waiting, rows.end());
    Play("press " + (*waiting)->object->name + "; run 0.5; press btn_autoArrange; press btn_start; run 2; home");
}

bool IsCounted(const std::string& calendar, const DateTime& day) {
    return Save().de_lastGrantDays.Get(calendar) == (day - DateTime(1970, 1, 1)).Days();
}

TEST(TenDays, EachHasAllThatADayBrings) {
    const DateTime first(2026, 3, 4);
    // What is open at midnight, and which read and which load fail after it.
    const struct {
        const char *screen, *read, *load;
    } days[] = {
        {},
        {"press HeroTab", "Read PersonalEvent", "LoginEvent_PopUpView"},
        {"press PartyTab", "Read RedeemCode/Public", "GiftBox_Panel"},
        {"press ShopTab", "DescendedLevels", "LoginEvent_PopUpView"},
        {"press SpecialTab", "/Event", "GiftBox_Panel"},
        {"press MissionsButton", "NoticeVersion", "DescendedDungeonCell"},
        {"press GiftsButton", "Read RedeemCode", "GiftBox_Panel"},
        {"press Btn_Exped", "Read GameSetting", "LoginEvent_PopUpView"},
        {"press DrawerButton; press SettingsButton 2", "GetServerTimestamp", "GiftBox_Panel"},
        {"level 1; fight 3", "Read", "MissionCell"},
    };
    const int count = static_cast<int>(std::size(days));
    Play(R"(set clock 2026-03-04T12:00:00; prepare saves/Rich.json
        prepare {"t_tutorialPhase": 1, "normal_level": 16, "nightmare_level": 0, "latestSeenLevel": 3, "lastMissionUpdate": 1772625600000})");
    Play("call parts/ToTitle.txt; press SkipButton 5; press CloseEventButton 5; press CloseCalendarButton 5");
    OperatorWrite("RedeemCode/Public", Gifts(first, count).c_str());
    for (int day = 1; day < count; ++day) {
        const DateTime date = first.AddDays(day);
        SCOPED_TRACE(date.ToText());
        LiveADay();
        Play(days[day].screen);
        Play("app blur; set clock " + date.AddSeconds(-3).Format("yyyy-MM-ddTHH:mm:ss") + "; app focus; run 1");
        Play(Format("set fail \"{0}\"; set load-fail {1}; run 20", days[day].read, days[day].load));
        if (QuestManager::instance) LeaveRun();
        Play("follow; press WorldTab; run 1");
        EXPECT_TRUE(IsCounted(day < 7 ? "NewbieLoginEvent" : "Event_Welcome", date));
        Play("press MissionsButton; run 0.1; mark; press RedeemAllButton 1; run 1; gained iap_gem 10 60; home");
        Play("press GiftsButton; run 1");
        if (!Object::FindAnywhere("GiftBox_Panel(Clone)")) Play("press GiftsButton");  // its load has failed
        Play(Format("until \"Gift Day{0}\" 5; home; press SpecialTab; until DungeonList/content/{1} 5; home", day, DungeonOf(date)));
    }
}

}  // namespace
