#include "game/Title.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/shop/adverts/GetStaminaView.h"
#include "game/title/menu/TitleViewMenuManager.h"

using namespace game;

namespace {

constexpr int POINT = TitleViewMenuManager::SECOND_PER_STAMINA, FULL = 24;

void ComeBackWith(int stamina, int secondsUntilFull) {
    Save().s_stamina = stamina;
    Save().s_staminaTimerMS = FirebaseUtility::GetDateTime().AddSeconds(secondsUntilFull).Milliseconds();
    TitleViewMenuManager::instance->SetUpStaminaBar();
}

TEST(Stamina, GrowsBackByTheClockAndNeverShrinks) {
    const struct {
        int stored, secondsUntilFull, expected;
    } cases[] = {{0, -5, FULL},          {0, 1, FULL - 1}, {0, 3 * POINT, FULL - 3}, {0, 3 * POINT + 1, FULL - 4}, {22, 9 * POINT, 22},
                 {0, 100 * POINT, FULL}, {40, -5, 40}};
    ToMidGameTitle();
    for (const auto& c : cases) {
        ComeBackWith(c.stored, c.secondsUntilFull);
        EXPECT_EQ(Save().s_stamina, c.expected) << c.stored << ", full in " << c.secondsUntilFull;
        EXPECT_EQ(TitleViewMenuManager::instance->StaminaRegenTimeText->object->ActiveSelf(), c.expected < FULL);
    }
}

TEST(Stamina, IsShownAsItIsAtOnceOnComingBack) {
    ToMidGameTitle();
    ComeBackWith(3, 20 * POINT);
    Play("app blur; set clock 2026-03-05T08:00:00; set delay 1; app focus; expect StaminaCounter 24/24; press PlayButton");
}

// As where a laptop was closed with the game in front.
TEST(Stamina, IsShownAsItIsWithoutAReturnToTheGame) {
    ToMidGameTitle();
    ComeBackWith(3, 20 * POINT);
    Play("set clock 2026-03-04T20:00:00; run 0.1; expect StaminaCounter 24/24; press PlayButton");
}

TEST(Stamina, AClockThatIsNotSetYetGivesNothing) {
    ToMidGameTitle();
    ComeBackWith(4, 20 * POINT);
    FirebaseUtility::serverAdditionSecond = FirebaseUtility::NOT_SYNCHRONISED;
    TitleViewMenuManager::instance->SetUpStaminaBar();
    EXPECT_EQ(Save().s_stamina, 4);
}

TEST(Stamina, ThePointThatPaysARunLightsThePlayButton) {
    ToMidGameTitle();
    ComeBackWith(4, 19 * POINT + 3);
    EXPECT_FALSE(Finger::CanPress("PlayButton"));
    Play("run 4; expect StaminaCounter 5/24");
    EXPECT_TRUE(Finger::CanPress("PlayButton"));
}

TEST(Stamina, CountsOnAtAWholeQuarterOfAnHourAndStopsWhenFull) {
    ToMidGameTitle();
    ComeBackWith(0, 2 * POINT);
    Play("run 2; expect StaminaRegenTimeText 14:58");

    ComeBackWith(0, 3);
    PlayerSaveDataManager::instance->GainStamina(1);
    Play("run 5; save s_stamina 24");
}

// The countdown stands still meanwhile, the clock doesn't.
TEST(Stamina, APointThatFallsDueDuringAnAdvertComesOnce) {
    ToMidGameTitle(R"({"pl_playerLevel": 119})");
    ComeBackWith(2, 57 * POINT + 5);
    Play("set advert page; press StaminaCounter; press GetStaminaButton 1; run 10; press AdvertTakeButton 5; run 7; save s_stamina 23");
}

TEST(Stamina, GrowsBackDuringARunToo) {
    ToMidGameTitle(R"({"s_stamina": 24})");
    Play("press PlayButton; until SelectAbilityView 20; run 2; stick 0 1; run 0.2; stick 0 0; run 0.5; save s_stamina 19");
    ReturnAt("2026-03-04T20:00:00");
    ASSERT_TRUE(TitleViewMenuManager::IsStaminaEnough(20, /*startGame=*/false));
    PlayerSaveDataManager::instance->SpendStamina();
    Play("save s_stamina 4");
    ReturnAt("2026-03-05T20:00:00");
    GetStaminaView::GetStanima();
    Play("save s_stamina 44");
}

// The title catches up only once the server has told the time, and a tap may come first.
TEST(Stamina, WhatGrewBackWhileThePlayerWasAwayOutlastsATapAtOnce) {
    ToMidGameTitle();
    const auto comeBackFull = [] {
        ComeBackWith(10, 14 * POINT);
        Save().s_staminaTimerMS -= 20 * POINT * 1000;
    };
    comeBackFull();
    GetStaminaView::GetStanima();
    EXPECT_EQ(Save().s_stamina, FULL + 20);
    comeBackFull();
    PlayerSaveDataManager::instance->GainStamina(5);
    EXPECT_EQ(Save().s_stamina, FULL + 5);
    comeBackFull();
    PlayerSaveDataManager::instance->GainPlayerExp(PlayerSaveDataManager::PlayerRequiredExp());
    EXPECT_EQ(Save().s_stamina, FULL + PlayerSaveDataManager::MaxStamina());

    comeBackFull();
    Play("press PlayButton; until SelectAbilityView 20; run 2; stick 0 1; run 0.2; stick 0 0; run 0.5");
    EXPECT_EQ(Save().s_stamina, PlayerSaveDataManager::MaxStamina() - 5);
}

TEST(Stamina, APriceThatComesWhenItIsSpentFillsNoBar) {
    ToMidGameTitle();
    ComeBackWith(10, 14 * POINT);
    for (int payment = 0; payment < 2; ++payment) {
        PlayerSaveDataManager::instance->notedPrice = {10};
        PlayerSaveDataManager::instance->SpendStamina();
    }
    TitleViewMenuManager::instance->SetUpStaminaBar();
    EXPECT_EQ(Save().s_stamina, 0);
}

TEST(Stamina, TwoTapsOnPlayPayOnce) {
    ToMidGameTitle();
    Play("mark");
    for (int tap = 0; tap < 2; ++tap) TitleViewMenuManager::instance->StartGameButtonOnClick();
    Play("until SelectAbilityView 20; gained s_stamina 0; run 2; stick 0 1; run 0.2; stick 0 0; run 0.5; gained s_stamina -5");
}

}  // namespace
