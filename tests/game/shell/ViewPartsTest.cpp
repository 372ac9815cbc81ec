// Rewards, pop-ups and the small parts of views.
#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "engine/views/Views.h"
#include "game/Managers.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/parts/RainbowText.h"
#include "game/shell/parts/RepeatingButton.h"
#include "game/shell/parts/TransformDeepChildExtension.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/PopUpViewBase.h"
#include "game/shell/screens/ReferenceAssets.h"

using namespace game;

namespace {

std::shared_ptr<BundleContent> Reward(BundleContent::ContentType type, int amount) { return std::make_shared<BundleContent>(type, amount); }

class Rewards : public testing::Test {
protected:
    Managers managers;
    using Kind = BundleContent::ContentType;
    Ref<SceneController> scenes = SceneController::instance;
    Ref<PlayerSaveDataManager> saves = PlayerSaveDataManager::instance;
    Ref<ReferenceAssets> assets = Instantiate(Content::GetTemplate("ReferenceAssets"))->GetComponent<ReferenceAssets>();

    void SetUp() override { PlayerSaveDataManager::data = std::make_shared<PlayerSaveData>(); }
    static std::vector<std::string> Amounts() {
        std::vector<std::string> amounts;
        for (const Ref<RedeemItemCell>& cell : FindAll<RedeemItemCell>()) amounts.push_back(cell->AmountText->text);
        return amounts;
    }
};

TEST_F(Rewards, AreShownAndGranted) {
    assets->SetUpRewardView({Reward(Kind::Coin, 1500), Reward(Kind::Gem, 20)}, true);
    World::Run(0.2);
    EXPECT_EQ(PlayerSaveDataManager::data->iap_coin, 1500);
    EXPECT_EQ(PlayerSaveDataManager::data->iap_gem, 20);
    EXPECT_EQ(Amounts(), (std::vector<std::string>{"x1.5k", "x20"}));

    assets->SetUpRewardView({{RedeemItemCell::Type::Coin, 1500, 0, 0}}, false, "A gift");  // on top, only shown
    World::Run(0.2);
    EXPECT_EQ(PlayerSaveDataManager::data->iap_coin, 1500);
    EXPECT_EQ(Amounts().back(), "x1.5k");
    scenes->RunNewestBackAction();
    World::Frame();
    EXPECT_EQ(Amounts().size(), 2u);
    scenes->RunNewestBackAction();
    World::Frame();
    EXPECT_TRUE(Amounts().empty());
    EXPECT_TRUE(scenes->backActions.empty());
}

TEST_F(Rewards, AreGrantedOnceWhenTheirViewCantBeLoaded) {
    Content::FailNext("");
    assets->SetUpRewardView({Reward(Kind::Coin, 100)}, true);
    World::Run(0.2);
    EXPECT_EQ(PlayerSaveDataManager::data->iap_coin, 100);
}

TEST_F(Rewards, AreGrantedThoughTheSceneEndsBeforeTheirViewIsThere) {
    assets->SetUpRewardView({Reward(Kind::Coin, 100)}, /*apply=*/true);
    Destroy(assets->object);
    World::Run(0.2);
    EXPECT_EQ(Save().iap_coin, 100);
}

TEST_F(Rewards, MessagesComeAndGo) {
    ExpectLog("no term NoSuchTerm");
    assets->DisplayFailureMessage("Msg_FailToShowAdsWithCode", 7, false);
    assets->DisplayFailureMessage("NoSuchTerm", true);
    World::Run(0.5);
    std::vector<std::string> shown;
    for (const Ref<Object>& box : assets->MessageBoxContainer->Children()) shown.push_back(box->GetComponentInChildren<Text>()->text);
    EXPECT_EQ(shown, (std::vector<std::string>{"No advert is ready (7). Please try again later.", "NoSuchTerm"}));
    Time::scale = 0;
    World::Run(2);
    EXPECT_EQ(assets->MessageBoxContainer->ChildCount(), 1) << "a long one stays until it is read";
    World::Run(2);
    EXPECT_EQ(assets->MessageBoxContainer->ChildCount(), 0);
}

TEST_F(Rewards, APopUpOfTheSceneIsHiddenAndOpensAgain) {
    const Ref<PopUpViewBase> popUp = Object::Create("popUp")->AddComponent<PopUpViewBase>();
    for (int i = 0; i < 2; ++i) {
        popUp->object->SetActive(true);
        popUp->Init();
        scenes->RunNewestBackAction();
        EXPECT_TRUE(popUp);
        EXPECT_FALSE(popUp->object->ActiveSelf());
        EXPECT_TRUE(scenes->backActions.empty());
    }
}

TEST(HeldButton, RepeatsUntilItIsLetGo) {
    const Ref<Object> object = Object::Create("button");
    const Ref<Button> button = object->AddComponent<Button>();
    const Ref<RepeatingButton> repeating = object->AddComponent<RepeatingButton>();
    int ticks = 0;
    repeating->OnTick.Add([&] { ++ticks; });
    const auto hold = [&](double seconds) {
        ticks = 0;
        repeating->OnPointerDown({});
        World::Run(seconds);
        repeating->OnPointerLeave({});
        World::Run(1);
        return ticks;
    };
    EXPECT_EQ(hold(1.9), 0);
    EXPECT_EQ(hold(2.5), 3);
    button->interactable = false;
    EXPECT_EQ(hold(3), 0);
    button->interactable = true;
    EXPECT_EQ(hold(2.1), 1);
}

TEST(ViewParts, HuesRiseAndFall) {
    const std::pair<double, float> cases[] = {{0, 0}, {1.5, 0.5}, {3, 1}, {4.5, 0.5}, {6, 0}};
    for (const auto& [seconds, hue] : cases) EXPECT_NEAR(RainbowText::HueAt(seconds, 3), hue, 1e-5) << seconds;
}

TEST(ViewParts, TheNearestChildIsFound) {
    const Ref<Object> root = Object::Create("root");
    const Ref<Object> first = Object::Create("first", root);
    Object::Create("hand", first);
    const Ref<Object> nearer = Object::Create("hand", root);
    EXPECT_EQ(FindDeepChild(root, "root"), root);
    EXPECT_EQ(FindDeepChild(root, "hand"), nearer);
    EXPECT_EQ(FindDeepChildContainName(root, "irs"), first);
    EXPECT_FALSE(FindDeepChild(root, "foot"));
}

}  // namespace
