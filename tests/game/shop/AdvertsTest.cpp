#include <gtest/gtest.h>

#include "engine/views/input/Finger.h"
#include "game/Play.h"
#include "game/combat/enemies/TreasureEnemy.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/WholeRun.h"
#include "game/run/choice/AngelBlessViewController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/adverts/AdsManager.h"
#include "game/shop/adverts/GetStaminaView.h"
#include "services/Adverts.h"
#include "services/Services.h"

using namespace game;

namespace {

void OfferStamina() {
    GetStaminaView::Show();
    Play("run 1; mark");
}

TEST(Adverts, PayOnlyWhenWatchedAndLeaveTheGameAsItWas) {
    Play("prepare saves/AfterActOne.json; call parts/ToTitle.txt");
    const struct {
        const char* commands;
        int stamina;
    } cases[] = {
        {"press GetStaminaButton; press AdvertCloseButton 5", 0},
        {"press GetStaminaButton; until AdvertCloseButton 5; key Back", 0},
        {"set advert fail; press GetStaminaButton; run 3", 0},
        {"set advert none; press GetStaminaButton", 0},
        {"set advert page; press GetStaminaButton 2; press AdvertTakeButton 10", 20},
        {"set advert late; press GetStaminaButton; run 3", 20},
        {"set advert watched; press GetStaminaButton; run 3", 20},
    };
    for (const auto& [commands, stamina] : cases) {
        SCOPED_TRACE(commands);
        OfferStamina();
        const TimeHold slow(AdsManager::instance, 0.5f);
        Play(std::string(commands) + "; run 1; gained s_stamina " + std::to_string(stamina));
        EXPECT_EQ(Time::scale, 0.5f);
        EXPECT_FALSE(ReferenceAssets::instance->BlackUIBlock->Active());
        EXPECT_EQ(GetStaminaView::instance->object->Active(), stamina == 0);
    }
    OfferStamina();
    EXPECT_FALSE(Finger::CanPress("GetStaminaButton")) << "three a day";
    Play("press BuyStaminaButton; gained iap_gem -10; gained s_stamina 20");
}

// Watched to its end, and reported long after the close.
struct SlowAdverts : services::Adverts {
    Listener listener;

    void Init(const std::string&, Listener next) override { listener = std::move(next); }
    bool HasVideo() const override { return true; }
    void Show(const std::string&) override { listener.closed(); }
    void Pause(bool) override {}
};

SlowAdverts& UseSlowAdverts() {
    auto slow = std::make_unique<SlowAdverts>();
    SlowAdverts& adverts = *slow;
    services::Get().adverts = std::move(slow);
    AdsManager::instance->OnStart();
    return adverts;
}

TEST(Adverts, PayHoweverLateTheRewardIsReported) {
    Play("prepare saves/AfterActOne.json; call parts/ToTitle.txt");
    SlowAdverts& adverts = UseSlowAdverts();
    OfferStamina();
    Play("press GetStaminaButton; run 6; kept s_stamina");
    adverts.listener.rewarded();
    World::Frame();
    NewPlayerPrefs::Close();  // a kill would lose what isn't on the disk by now
    EXPECT_EQ(PlayerSaveData::Read(NewPlayerPrefs::GetString("data").value())->s_stamina, Save().s_stamina);
    Play("run 1; gained s_stamina 20");
    adverts.listener.rewarded();
    Play("run 1; gained s_stamina 20");
}

TEST(Adverts, PayForARunThatThePlayerHasLeft) {
    const struct {
        std::string offer;
        int times, stamina;  // what it gives of the run's coins, and costs
    } cases[] = {{"TripleGoldButton/offer", 2, 0}, {"DoubleRewardButton/offer", 1, 1}};
    Play("prepare saves/Rich.json; prepare {\"s_stamina\": 200}; call parts/ToTitle.txt");
    for (const auto& [offer, times, stamina] : cases) {
        SCOPED_TRACE(offer);
        Play("home; press SpecialTab; press CoinCellar 2; press Difficulty1 2; until PauseButton 20; fight 400; press SkipButton 5");
        Play("press SkipButton 5; run 1.5");
        for (int card = 0; card < 4 && !Finger::CanPress(offer); ++card) Play("key Back; run 1.5");
        SlowAdverts& adverts = UseSlowAdverts();
        const std::int64_t earned = QuestManager::instance->inGameCoin;
        Play("press " + offer + "; run 4; press continueButtonGO; until TitleViewMenuManager 20; run 2; mark");
        adverts.listener.rewarded();
        Play("run 1; gained iap_coin " + std::to_string(times * earned) + "; gained s_stamina " + std::to_string(-stamina));
        Play("expect StaminaCounter/amount " + std::to_string(Save().s_stamina) + "/" +
             std::to_string(PlayerSaveDataManager::MaxStamina()));
    }
}

SlowAdverts& WatchForAChestAndLeave() {
    Play("prepare saves/Rich.json; prepare {\"iap_chestTimersMS\": [0, 0, 0, 0]}; call parts/ToTitle.txt; home; press ShopTab");
    Play("press MainPageButton 1");
    SlowAdverts& adverts = UseSlowAdverts();
    Play("press MinionChest/ChestAdvert 2; run 4; mark; press WorldTab; press PlayButton 1; until PauseButton 20");
    return adverts;
}

TEST(Adverts, OpenAChestAlsoOffline) {
    SlowAdverts& adverts = WatchForAChestAndLeave();
    Play("set offline true; app blur; app focus; run 2");
    adverts.listener.rewarded();
    Play("run 1; gained owedDraws 1");
}

TEST(Adverts, OpenAChestForAPlayerWhoHasLeftTheShop) {
    SlowAdverts& adverts = WatchForAChestAndLeave();
    adverts.listener.rewarded();
    Play("run 1; gained owedDraws 1");
    EXPECT_GT(Save().iap_chestTimersMS.at(0), Save().iap_chestTimersMS.at(1));
    adverts.listener.rewarded();
    Play("run 1; gained owedDraws 1");
}

// She has gone, and another choice is open as the reward is told.
TEST_F(WholeRun, AWatchedAdvertPaysThoughThePlayerHasSaidNoToTheAngel) {
    Begin();
    SlowAdverts& adverts = UseSlowAdverts();
    Level().ShowAngelBlessUI();
    Play("run 0.1");
    const LevelManager::Ability offered = Level().AngelBlessView->angelBlessAbility;
    Play("press angelBlessAdsCell 3; run 4; press AngelBackButton 3");
    Earn(90);
    Play("until SelectAbilityView 5; run 2");
    adverts.listener.rewarded();
    Play("run 1");
    EXPECT_EQ(Level().selectedAbilities.size(), 1u);
    TakeCard();
    EXPECT_EQ(Level().selectedAbilities.at(2), offered);
    EXPECT_EQ(Stored().selectedAbilityIndexes.size(), 3u);
}

TEST_F(WholeRun, AWatchedAdvertPaysThoughItsWheelIsClosed) {
    Save().tm_todayTreasureCount = 3;
    Begin();
    SlowAdverts& adverts = UseSlowAdverts();
    TreasureEnemy::OweWheel("TreasureLuckyDrawWheel");
    Earn(0);
    Play("until MainWheel 5; run 1; press DrawButtonObj; press adsCell 15; run 4; press BackButtonObj 2; run 1");
    const auto owned = [] {
        return Save().iap_gem + Save().iap_coin + Save().eq_enhancementStone + Save().mp_equipmentMP + Save().mp_minionMP;
    };
    const std::int64_t before = owned();
    adverts.listener.rewarded();
    Play("run 1");
    EXPECT_GT(owned(), before);
}

TEST(Adverts, APassSkipsThem) {
    Play("prepare saves/AfterActOne.json; call parts/ToTitle.txt; set advert none");
    PlayerSaveDataManager::instance->isSkipAds = true;
    OfferStamina();
    Play("press GetStaminaButton; gained s_stamina 20");
}

}  // namespace
