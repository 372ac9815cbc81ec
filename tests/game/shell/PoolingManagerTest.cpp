#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "game/Managers.h"
#include "game/shell/scenes/PoolingManager.h"

using namespace game;

namespace {

class Pool : public testing::Test {
protected:
    Managers managers;
    Ref<PoolingManager> pool = Object::Create("Pool")->AddComponent<PoolingManager>();
    Ref<Object> original = Object::Create("Spark");
    Ref<Object> parent = Object::Create("parent");

    void SetUp() override {
        pool->hideContainer = Object::Create("hidden", pool->object);
        pool->hideContainer->SetActive(false);
        original->SetLocalScale(2);
    }
};

TEST_F(Pool, GivesTheOldestOneThatWaits) {
    const Ref<Object> first = pool->GetGameObject(original);
    const Ref<Object> second = pool->GetGameObject(original);
    EXPECT_NE(first, second);
    first->SetLocalScale(5);
    first->SetPosition({1, 2, 3});
    pool->HideGameObject(first);
    pool->HideGameObject(first);  // it waits already
    pool->HideGameObject(second);
    EXPECT_FALSE(first->Active());
    EXPECT_TRUE(first->ActiveSelf());

    EXPECT_EQ(pool->GetGameObject(original, parent), first);
    EXPECT_EQ(first->Parent(), parent);
    EXPECT_EQ(first->LocalPosition(), glm::vec3(0));
    EXPECT_EQ(first->LocalScale(), glm::vec3(2));
    EXPECT_EQ(pool->GetGameObject(original), second);
    EXPECT_NE(pool->GetGameObject(original), first);
}

TEST_F(Pool, SkipsWhatWasDestroyedWhileItWaited) {
    const Ref<Object> gone = pool->GetGameObject(original);
    const Ref<Object> kept = pool->GetGameObject(original);
    pool->HideGameObject(gone);
    pool->HideGameObject(kept);
    Destroy(gone);
    EXPECT_EQ(pool->GetGameObject(original), kept);
}

TEST_F(Pool, LoadsAContentKeyOnceForAllWhoAsk) {
    std::vector<Ref<Object>> got;
    const auto take = [&](const Ref<Object>& item) { got.push_back(item); };
    const Ref<Object> gone = Object::Create("gone");
    pool->GetGameObject("SuccessMessageBox", take, parent);
    pool->GetGameObject("SuccessMessageBox", take, gone);
    pool->GetGameObject("SuccessMessageBox", take);
    Destroy(gone);
    EXPECT_TRUE(got.empty());
    World::Run(0.1);
    ASSERT_EQ(got.size(), 2u);  // nobody waits below a parent that is gone
    EXPECT_EQ(got[0]->Parent(), parent);

    pool->HideGameObject(got[0]);
    pool->GetGameObject("SuccessMessageBox", take);  // loaded: within the call, and used again
    ASSERT_EQ(got.size(), 3u);
    EXPECT_EQ(got[2], got[0]);
}

TEST_F(Pool, TriesAgainAfterAFailedLoad) {
    Content::FailNext("SuccessMessageBox");
    int calls = 0;
    for (const int callsAfter : {0, 1}) {
        pool->GetGameObject("SuccessMessageBox", [&](const Ref<Object>&) { ++calls; });
        World::Run(0.1);
        EXPECT_EQ(calls, callsAfter);
    }
}

}  // namespace
