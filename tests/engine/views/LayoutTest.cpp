#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/views/Views.h"

using namespace engine;

namespace {

Ref<Object> Page() {
    const Ref<Object> page = Object::Create("Canvas");
    page->AddComponent<Canvas>();
    return page;
}

Ref<Rect> Place(const char* name, const Ref<Object>& parent, glm::vec2 size = {Rect::AUTO, Rect::AUTO}) {
    const Ref<Rect> rect = Object::Create(name, parent)->AddComponent<Rect>();
    rect->SetSize(size);
    return rect;
}

TEST(Column, ThatHangsFromTheTopPushesDownWhatFollowsAChildThatGrows) {
    const Ref<Rect> list = Place("list", Page());
    list->SetAnchor("top");
    list->object->AddComponent<Column>();
    const Ref<Rect> first = Place("first", list->object, {100, 50}), second = Place("second", list->object, {100, 50});
    World::Frame();
    const float before = second->ScreenBox().min.y;
    first->SetHeight(250);
    World::Frame();
    EXPECT_EQ(second->ScreenBox().min.y, before - 200);
}

TEST(Rect, StandsWhereItsAnchorsSay) {
    const Ref<Object> page = Page();
    const float height = page->GetComponent<Rect>()->Size().y;
    EXPECT_EQ(page->GetComponent<Rect>()->Size().x, 1080);

    struct Case {
        const char* anchor;
        glm::vec2 min;  // of the rectangle of 100 × 50, moved by (10, 20)
    };
    for (const Case& c : {Case{"bottom-left", {10, 20}},
                          {"top-right", {990, height - 30}},
                          {"center", {500, height / 2 - 5}},
                          {"top", {500, height - 30}}}) {
        const Ref<Rect> rect = Place(c.anchor, page, {100, 50});
        rect->SetAnchor(c.anchor);
        rect->SetPosition({10, 20});
        EXPECT_EQ(rect->ScreenBox().min, c.min) << c.anchor;
        EXPECT_EQ(rect->Position(), glm::vec2(10, 20)) << c.anchor;
    }

    const Ref<Rect> wide = Place("wide", page, {0, 0});
    wide->SetAnchor("fill");
    wide->SetMargin({10, 20, 30, 40});
    EXPECT_EQ(wide->ScreenBox().min, glm::vec2(10, 40));
    EXPECT_EQ(wide->ScreenBox().max, glm::vec2(1050, height - 20));
}

TEST(Rect, FollowsItsObjectAndBack) {
    const Ref<Object> page = Page();
    const Ref<Rect> rect = Place("flying coin", page, {100, 100});
    rect->object->SetPosition({300, 400, 0});
    EXPECT_EQ(rect->ScreenBox().Centre(), glm::vec2(300, 400));
    rect->SetPosition({0, 0});
    EXPECT_EQ(rect->object->Position().x, 540);

    const Ref<Rect> box = Place("box", page, {200, 200});
    box->SetAnchor("bottom-left");
    rect->object->SetPosition({150, 150, 0});
    rect->object->SetParent(box->object, Attach::KeepWorld);
    EXPECT_EQ(rect->ScreenBox().Centre(), glm::vec2(150, 150));
    EXPECT_EQ(rect->Position(), glm::vec2(50, 50));  // from the new parent's middle

    const Ref<Object> copy = Instantiate(rect->object, glm::vec3(20, 30, 0), glm::quat(1, 0, 0, 0), box->object);
    EXPECT_EQ(copy->GetComponent<Rect>()->ScreenBox().Centre(), glm::vec2(20, 30));
}

TEST(Container, SharesTheSpaceOfARow) {
    const Ref<Rect> bar = Place("bar", Page(), {600, 100});
    bar->SetAnchor("bottom-left");
    const Ref<Row> row = bar->object->AddComponent<Row>();
    row->gap = 10;
    row->padding = {20, 5, 20, 5};
    const Ref<Rect> icon = Place("icon", bar->object, {90, 40}), name = Place("name", bar->object), count = Place("count", bar->object);
    name->weight = 2;
    count->weight = 1;
    bar->LayOut();
    EXPECT_EQ(icon->ScreenBox().min, glm::vec2(20, 30));  // its own height, in the middle
    EXPECT_EQ(name->Size(), glm::vec2(300, 90));
    EXPECT_EQ(count->ScreenBox().max, glm::vec2(580, 95));

    icon->object->SetActive(false);
    World::Frame();
    EXPECT_EQ(name->ScreenBox().min.x, 20);

    row->paused = true;
    icon->object->SetActive(true);
    World::Frame();
    EXPECT_EQ(name->ScreenBox().min.x, 20);
}

TEST(Container, FitsToItsContent) {
    const Ref<Rect> panel = Place("panel", Page());
    panel->SetAnchor("bottom-left");
    const Ref<Column> column = panel->object->AddComponent<Column>();
    column->gap = 8;
    column->padding = glm::vec4(10);
    Place("title", panel->object, {300, 60});
    const Ref<Rect> grid = Place("grid", panel->object);
    const Ref<Grid> cells = grid->object->AddComponent<Grid>();
    cells->columns = 3;
    cells->cell = {80, 40};
    cells->gap = 4;
    for (int i = 0; i < 5; ++i) Place("cell", grid->object);
    World::Frame();
    EXPECT_EQ(panel->Size(), glm::vec2(320, 10 + 60 + 8 + 84 + 10));
    EXPECT_EQ(grid->object->Child(4)->GetComponent<Rect>()->ScreenBox().min, glm::vec2(10 + 84, 10));  // second row, second column
}

TEST(Container, LeavesAChildAloneThatWasMoved) {
    const Ref<Rect> column = Place("column", Page(), {200, 400});
    column->object->AddComponent<Column>();
    const Ref<Rect> first = Place("first", column->object, {100, 50}), second = Place("second", column->object, {100, 50});
    World::Frame();
    first->SetPosition(first->Position() + glm::vec2(500, 0));  // as a tween does
    Place("elsewhere", column->object->Parent());
    World::Frame();
    EXPECT_GT(first->ScreenBox().min.x, 700);
    column->LayOut();
    EXPECT_LT(first->ScreenBox().min.x, 700);
}

TEST(Container, ArrangesWhatComesFromAnotherTreeOrWakesUp) {
    const Ref<Object> view = Object::Create("view"), page = Page();
    page->SetParent(view);
    const Ref<Rect> column = Place("column", page, {200, 400}), first = Place("first", column->object, {100, 50});
    column->object->AddComponent<Column>();
    const Ref<Rect> guest = Place("guest", Object::Create("elsewhere"), {100, 50});
    World::Frame();
    guest->object->SetParent(column->object);
    World::Frame();
    EXPECT_EQ(guest->ScreenBox().max.y, first->ScreenBox().min.y);

    view->SetActive(false);
    first->SetHeight(80);
    World::Frame();
    view->SetActive(true);
    World::Frame();
    EXPECT_EQ(guest->ScreenBox().max.y, column->ScreenBox().max.y - 80);
    Destroy(first->object);
    World::Frame();
    EXPECT_EQ(guest->ScreenBox().max.y, column->ScreenBox().max.y);
}

}  // namespace
