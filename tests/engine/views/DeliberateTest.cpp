#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "engine/Engine.h"
#include "engine/views/Views.h"
#include "engine/views/input/Finger.h"

using namespace engine;

namespace {

// A list with a button that costs, and another one behind it.
class DeliberateTest : public testing::Test {
protected:
    template <class T> static Ref<T> Add(const Ref<Object>& parent, const char* name, const glm::vec2& size, const glm::vec2& at = {0, 0}) {
        const Ref<T> widget = Object::Create(name, parent)->template AddComponent<T>();
        widget->rect->SetSize(size);
        widget->rect->SetPosition(at);
        return widget;
    }

    void SetUp() override {
        page->AddComponent<Canvas>();
        Add<Button>(page, "behind", {900, 900})->click.Add(page, [this] { ++tapsBehind; });
        list = Add<ScrollView>(page, "list", {900, 900});
        const Ref<Object> content = list->content->object;
        content->AddComponent<Column>();
        Add<Image>(content, "top", {300, 300});
        above = Add<Button>(content, "above", {300, 200});
        buy = Add<Button>(content, "buy", {300, 100});
        Add<Image>(content, "below", {300, 2600});
        buy->object->AddComponent<Deliberate>();
        buy->click.Add(page, [this] { ++bought; });
        World::Run(1);
    }

    // Where it is now, as quick as a finger can.
    int TapsTakenAt(const Ref<Button>& button) {
        const int before = bought;
        const glm::vec2 at = button->GetComponent<Rect>()->ScreenBox().Centre();
        Finger::Pointer("down", at);
        Finger::Pointer("up", at);
        return bought - before;
    }

    Ref<Object> page = Object::Create("Canvas");
    Ref<ScrollView> list;
    Ref<Button> above, buy;
    int bought = 0, tapsBehind = 0;
};

TEST_F(DeliberateTest, OnlyWhatChangesItsPlaceMakesItWait) {
    const Ref<Image> cover = Add<Image>(page, "cover", {1000, 1000});
    const struct {
        const char* what;
        std::function<void()> happens;
        bool waits;
    } cases[] = {
        {"nothing", [] {}, false},
        {"it appears", [&] { buy->object->SetActive(false), World::Frame(), buy->object->SetActive(true); }, true},
        {"its cover goes", [&] { cover->object->SetActive(true), World::Run(1), cover->object->SetActive(false); }, true},
        {"it takes another one's place", [&] { above->object->SetActive(false); }, true},
        {"the player scrolls", [&] { list->SetNormalizedPosition({0, 0.95f}); }, false},
        {"the player scrolls it away and back",
         [&] { list->SetNormalizedPosition({0, 0}), World::Run(1), list->SetNormalizedPosition({0, 0.95f}); }, false},
        {"its amount changes", [&] { buy->rect->SetHeight(120); }, false},
        {"the game stands still", [&] { Time::scale = 0, buy->object->SetActive(false), buy->object->SetActive(true); }, true},
    };
    cover->object->SetActive(false);
    for (const auto& entry : cases) {
        SCOPED_TRACE(entry.what);
        World::Run(1);
        entry.happens();
        World::Frame();
        EXPECT_EQ(TapsTakenAt(buy), entry.waits ? 0 : 1);
        World::Run(0.5);
        EXPECT_EQ(TapsTakenAt(buy), entry.waits ? 0 : 1);
        World::Run(0.1);
        EXPECT_EQ(TapsTakenAt(buy), 1);
    }
    Time::scale = 1;
    EXPECT_EQ(tapsBehind, 0);
}

TEST_F(DeliberateTest, APressThatBeganTooEarlyStaysOneAndAScriptWaits) {
    buy->object->SetActive(false);
    buy->object->SetActive(true);
    World::Run(0.5);
    EXPECT_TRUE(Finger::CanPress("buy"));
    Finger::Hold("buy", 0.4);
    buy->object->SetActive(false);
    buy->object->SetActive(true);
    buy->Press();  // as by a key
    EXPECT_EQ(bought, 0);
    const double before = Time::real;
    Finger::Press("buy");
    EXPECT_EQ(bought, 1);
    EXPECT_NEAR(Time::real - before, Deliberate::MOMENT, 0.05);
}

TEST_F(DeliberateTest, WhoeverTakesSomethingForAButtonThatDoesNotWaitIsTold) {
    ExpectLog("behind takes gems at the first tap");
    buy->click.Add(page, [] { Deliberate::Expect("gems"); });
    Finger::Press("buy");
    list->object->SetActive(false);
    const Ref<Button> behind = page->Child("behind")->GetComponent<Button>();
    behind->click.Add(page, [behind] { Destroy(behind->object), Deliberate::Expect("gems"); });  // as a box that closes first
    Finger::Press("behind");
}

}  // namespace
