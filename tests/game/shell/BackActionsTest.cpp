#include <gtest/gtest.h>

#include "engine/views/layout/Canvas.h"
#include "game/Managers.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"

using namespace game;

namespace {

using Words = std::vector<std::string>;

class BackActions : public testing::Test {
protected:
    Managers managers;
    Ref<SceneController> scenes = SceneController::instance;
    Words closed;

    // A view that closes as views do: by its own token.
    Ref<Object> Open(const std::string& name) {
        const Ref<Object> view = Object::Create(name);
        auto token = std::make_shared<int>();
        *token = scenes->AddBackAction(view, [this, name, token] {
            closed.push_back(name);
            scenes->BackActionStackRemove(*token);
        });
        tokens[name] = *token;
        return view;
    }
    std::map<std::string, int> tokens;
};

TEST_F(BackActions, TheNewestViewClosesFirst) {
    Open("map");
    Open("shop");
    scenes->RunNewestBackAction();
    scenes->RunNewestBackAction();
    scenes->RunNewestBackAction();  // nothing is left
    EXPECT_EQ(closed, (Words{"shop", "map"}));
}

TEST_F(BackActions, AViewThatCoversTheNewestOneGoesFirst) {
    for (const auto& [name, order] : {std::pair("card", 1006), {"list", 1000}, {"manager", Canvas::AS_PARENT}})
        Open(name)->AddComponent<Canvas>()->order = order;
    for (int i = 0; i < 3; ++i) scenes->RunNewestBackAction();
    EXPECT_EQ(closed, (Words{"manager", "card", "list"}));
}

TEST_F(BackActions, TheSlowestHoldOnTheTimeCountsUntilItOrItsOwnerEnds) {
    const Ref<Object> advert = Object::Create("advert");
    TimeHold boss(scenes, 0.5f), pause(scenes), video(advert);
    pause.Release();
    EXPECT_EQ(Time::scale, 0);
    Destroy(advert);
    World::Frame();
    EXPECT_EQ(Time::scale, 0.5f);
    TimeHold::EndAll();
    EXPECT_EQ(Time::scale, 1);
    EXPECT_FALSE(boss.IsHeld());
}

TEST_F(BackActions, AViewTakesOutItsOwnEntryOnce) {
    Open("map");
    Open("shop");
    scenes->BackActionStackRemove(tokens["map"]);
    scenes->BackActionStackRemove(tokens["map"]);
    scenes->RunNewestBackAction();
    EXPECT_EQ(closed, Words{"shop"});
}

TEST_F(BackActions, ViewsThatAreGoneAreSkipped) {
    Open("map");
    Destroy(Open("shop"));
    scenes->RunNewestBackAction();
    EXPECT_EQ(closed, Words{"map"});
}

TEST_F(BackActions, AnEntryThatFailsGivesWayToTheNext) {
    Open("map");
    scenes->AddBackAction(nullptr, [] { throw std::runtime_error("broken"); });
    scenes->RunNewestBackAction();
    EXPECT_EQ(closed, Words{"map"});
    EXPECT_TRUE(scenes->backActions.empty());
}

TEST_F(BackActions, ClosesAllButTheOldest) {
    for (const char* name : {"a", "b", "c", "d"}) Open(name);
    scenes->ClearAllPopUpByBackAction();
    EXPECT_EQ(closed, (Words{"d", "c", "b"}));
    scenes->ClearAllPopUpByBackAction();
    EXPECT_EQ(scenes->backActions.size(), 1u);
}

TEST_F(BackActions, QueuedPopUpsOpenOneAfterAnother) {
    ExpectLog("can't open");
    Open("page");  // open before the queue begins: it doesn't count
    Words opened;
    scenes->AddQueueAction({[&] {
                                opened.push_back("second");
                                Open("second");
                            },
                            [&] {
                                opened.push_back("broken");
                                throw std::runtime_error("can't open");
                            },
                            [&] { opened.push_back("third"); }});
    Open("first");
    Open("first's detail");
    scenes->RunNewestBackAction();
    EXPECT_EQ(opened, Words{});
    scenes->RunNewestBackAction();
    EXPECT_EQ(opened, Words{"second"});
    scenes->RunNewestBackAction();
    EXPECT_EQ(opened, (Words{"second", "broken", "third"}));
}

// --- The input block, which locks the back key ---

class InputBlock : public testing::Test {
protected:
    Managers managers;
    Ref<SceneController> scenes = SceneController::instance;
    Ref<ReferenceAssets> assets = Object::Create("ReferenceAssets")->AddComponent<ReferenceAssets>();
    Ref<Object> cover = Object::Create("UIBlock");

    void SetUp() override {
        cover->SetActive(false);
        assets->UIBlock = cover;
    }
    void ExpectHolds(int count) {
        EXPECT_EQ(assets->UIBlockCount(), count);
        EXPECT_EQ(scenes->backButtonDisable, count);
        EXPECT_EQ(cover->ActiveSelf(), count > 0);
    }
};

TEST_F(InputBlock, CountsItsHolds) {
    assets->SetUIBlock(true);
    assets->SetUIBlock(true);
    assets->SetUIBlock(false);
    ExpectHolds(1);
    assets->SetUIBlock(false);
    assets->SetUIBlock(false);  // one too many changes nothing
    ExpectHolds(0);
}

TEST_F(InputBlock, AHoldEndsWithItsOwnerOrItsPointer) {
    const Ref<Object> owner = Object::Create("view");
    const std::shared_ptr<UIHold> owned = assets->HoldUI(owner);
    std::shared_ptr<UIHold> hold = assets->HoldUI();
    ExpectHolds(2);
    Destroy(owner);
    World::Frame();
    ExpectHolds(1);
    hold.reset();
    ExpectHolds(0);
}

TEST_F(InputBlock, AResetTakesAllHoldsAndIgnoresLateReleases) {
    const std::shared_ptr<UIHold> old = assets->HoldUI();
    assets->SetUIBlock(true);
    assets->ResetUIBlock();
    ExpectHolds(0);
    const std::shared_ptr<UIHold> current = assets->HoldUI();
    old->Release();
    assets->SetUIBlock(false);
    ExpectHolds(1);
}

TEST_F(InputBlock, GivesItsLocksBackWithItsScene) {
    assets->SetUIBlock(true);
    std::shared_ptr<UIHold> hold = assets->HoldUI(scenes);  // which stays
    Destroy(assets->object);
    World::Frame();
    EXPECT_EQ(scenes->backButtonDisable, 0);
    const BackKeyLock next(scenes);
    hold.reset();
    EXPECT_EQ(scenes->backButtonDisable, 1);
}

}  // namespace
