#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/records/Files.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "engine/views/input/Finger.h"
#include "engine/views/letters/CharacterKind.h"
#include "engine/views/painting/Brush.h"
#include "engine/views/painting/Theme.h"

using namespace engine;

namespace {

class WidgetTest : public testing::Test {
protected:
    Ref<Object> page = [] {
        const Ref<Object> made = Object::Create("Canvas");
        made->AddComponent<Canvas>();
        return made;
    }();

    template <class T> Ref<T> Add(const char* name, glm::vec2 size, glm::vec2 position = {0, 0}, Ref<Object> parent = nullptr) {
        const Ref<T> widget = Object::Create(name, parent ? parent : page)->template AddComponent<T>();
        const Ref<Rect> rect = widget->object->template GetComponent<Rect>();
        rect->SetSize(size);
        rect->SetPosition(position);
        return widget;
    }
    std::string ErrorOf(const std::function<void()>& call) {
        try {
            call();
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    }
};

TEST_F(WidgetTest, WhatAPageHidesIsNotDrawnAndAStillPageNotAgain) {
    Object::Create("Camera")->AddComponent<Camera>();
    Object::Create("Box")->AddComponent<Part>()->object->SetPosition({0, 0, 5});
    const Ref<Image> cover = Add<Image>("cover", {Screen::WIDTH, Screen::Height()});
    cover->style = "page";
    World::Frame();
    const Pixels pixels = Screen::Capture();
    EXPECT_EQ(Painter::figures.solids, 0);
    EXPECT_EQ(pixels.At(0, 0)[0], 0xF3) << "up to its edges";
    EXPECT_FALSE(Screen::HasChanged());

    cover->color.a = 0.5f;
    EXPECT_TRUE(Screen::HasChanged());
    Screen::Capture();
    EXPECT_EQ(Painter::figures.solids, 1);
    EXPECT_TRUE(Screen::HasChanged()) << "what the camera sees may move";
}

TEST_F(WidgetTest, AButtonIsPressedOnlyWhereAFingerReachesIt) {
    const Ref<Button> button = Add<Button>("play", {200, 100});
    int clicks = 0;
    button->click.Add([&] { ++clicks; });
    Finger::Press("play");
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(Input::PointerDown() && Input::PointerHeld());  // also the game's, in the same frame

    button->interactable = false;
    EXPECT_EQ(ErrorOf([] { Finger::Press("play"); }), "\"play\" is disabled");
    button->interactable = true;

    const Ref<Image> cover = Add<Image>("cover", {1080, 1920});
    EXPECT_EQ(ErrorOf([] { Finger::Press("play"); }), "\"play\" is covered by \"Canvas/cover\"");
    const Ref<Group> group = cover->object->AddComponent<Group>();
    group->input = false;
    Finger::Press("play");
    EXPECT_EQ(clicks, 2);
    Destroy(cover->object);

    const Ref<Object> popUp = Object::Create("PopUp");
    popUp->AddComponent<Canvas>()->order = 5;
    Add<Image>("panel", {500, 500}, {0, 0}, popUp);
    EXPECT_EQ(ErrorOf([] { Finger::Press("play"); }), "\"play\" is covered by \"PopUp/panel\"");
    popUp->GetComponent<Canvas>()->SetEnabled(false);
    Finger::Press("play");

    page->GetComponent<Canvas>()->SetEnabled(false);
    EXPECT_EQ(ErrorOf([] { Finger::Press("play"); }), "\"play\" is not seen");
    EXPECT_EQ(clicks, 3);
}

TEST_F(WidgetTest, AButtonGoesDownInTheFrameInWhichAFingerDoes) {
    const Ref<Button> button = Add<Button>("play", {200, 100});
    button->style = "action";
    World::Frame();
    EXPECT_EQ(button->ChildShift().y, 0);
    Input::TellPointerDown(0, button->rect->ScreenBox().Centre());
    World::Frame();
    EXPECT_LT(button->ChildShift().y, 0);
}

TEST_F(WidgetTest, TwoFingersOnAButtonPressItOnceAndTwoTapsTwice) {
    const Ref<Button> button = Add<Button>("buy", {200, 100});
    int clicks = 0;
    button->click.Add([&] { ++clicks; });
    const glm::vec2 at = button->rect->ScreenBox().Centre();
    const auto wait = [](int frames) {
        for (int i = 0; i < frames; ++i) World::Frame();
    };
    for (const int held : {0, 1})  // frames; 0: all of it within one slow picture
        for (const int framesApart : {0, 1, 4}) {
            for (const int finger : {0, 1}) Input::TellPointerDown(finger, at);
            wait(held);
            Input::TellPointerUp(0, at);
            wait(framesApart);
            Input::TellPointerUp(1, at);
            World::Frame();
            EXPECT_EQ(std::exchange(clicks, 0), 1) << held << " " << framesApart;

            for (int tap = 0; tap < 2; ++tap) {
                Input::TellPointerDown(0, at);
                wait(held);
                Input::TellPointerUp(0, at);
                wait(framesApart);
            }
            World::Frame();
            EXPECT_EQ(std::exchange(clicks, 0), 2) << held << " " << framesApart;
        }
}

TEST_F(WidgetTest, ADoubleClickDoesNotPressWhatItsFirstClickHasOpened) {
    const Ref<Button> item = Add<Button>("item", {600, 100}), card = Add<Button>("card", {600, 600});
    int clicks = 0;
    item->click.Add([&] { card->object->SetActive(true); });
    card->click.Add([&] { ++clicks; });
    const struct {
        const char* opened;
        double pause;  // seconds
        float aside;   // units
        int clicks;
    } cases[] = {{"card", 0.04, 0, 0}, {"card", 0.3, 20, 0}, {"card", 0.42, 0, 1}, {"card", 0.04, 100, 1}, {"item", 0.04, 0, 1}};
    for (const auto& entry : cases) {
        card->object->name = entry.opened;
        card->object->SetActive(false);
        World::Run(1);
        const glm::vec2 at = item->rect->ScreenBox().Centre();
        for (const glm::vec2& place : {at, at + glm::vec2(entry.aside, 0)}) {
            Finger::Pointer("down", place);
            Finger::Pointer("up", place);
            World::Run(entry.pause);
        }
        EXPECT_EQ(std::exchange(clicks, 0), entry.clicks) << entry.opened << " " << entry.pause << " " << entry.aside;
    }
}

TEST_F(WidgetTest, AFingerFindsByAPathWithoutEveryLevelAndTellsWhatIsSwitchedOff) {
    const Ref<Object> box = Add<Image>("box", {500, 500})->object, row = Add<Image>("row", {400, 100}, {0, 0}, box)->object;
    Add<Button>("buy", {100, 100}, {0, 0}, row);
    const Ref<Object> copy = Instantiate(box, page);
    EXPECT_EQ(Finger::Find("Canvas/box/buy"), box->Child("row/buy"));
    box->SetActive(false);
    EXPECT_EQ(Finger::Find("box/buy"), copy->Child("row/buy"));
    Destroy(copy);
    World::Frame();
    EXPECT_EQ(ErrorOf([] { Finger::Press("box/buy"); }), "\"Canvas/box\" is switched off");
    EXPECT_EQ(ErrorOf([] { Finger::Press("box/sell"); }), "there is no \"box/sell\"");
}

TEST_F(WidgetTest, AFingerThatSlidesOffDoesNotClick) {
    const Ref<PointerTarget> card = Add<PointerTarget>("card", {200, 200});
    std::string heard;
    card->down.Add([&](Pointer) { heard += "down "; });
    card->up.Add([&](Pointer) { heard += "up "; });
    card->leave.Add([&](Pointer) { heard += "leave "; });
    card->click.Add([&](Pointer) { heard += "click "; });
    card->hold.Add([&](Pointer) { heard += "hold "; });
    Finger::Drag("card", {300, 0});
    EXPECT_EQ(std::exchange(heard, ""), "down leave up ");
    Finger::Hold("card", 0.6);
    EXPECT_EQ(std::exchange(heard, ""), "down hold up click leave ");
}

TEST_F(WidgetTest, TwoFingersMoveApart) {
    Input::TellPointerDown(0, {400, 900});
    Input::TellPointerDown(1, {600, 900});
    World::Frame();
    Input::TellPointerMove(1, {650, 900});
    Input::TellPointerMove(0, {380, 900});
    World::Frame();
    ASSERT_EQ(Input::Touches().size(), 2u);
    EXPECT_EQ(Input::Touches()[0].movement, glm::vec2(-20, 0));
    EXPECT_EQ(Input::Touches()[1].movement, glm::vec2(50, 0));
    Input::TellPointerUp(0, {380, 900});
    World::Frame();
    EXPECT_TRUE(Input::Touches()[0].ended);
    World::Frame();
    EXPECT_EQ(Input::Touches().size(), 1u);
}

TEST_F(WidgetTest, AFingerIsHeldAsLongAsItIsDown) {
    const glm::vec2 at{400, 900};
    Input::TellPointerDown(0, at);
    Input::TellPointerUp(0, at);
    Input::TellPointerDown(0, at);  // a second tap within the frame
    World::Frame();
    World::Frame();
    EXPECT_TRUE(Input::PointerHeld());
    Input::TellPointerUp(0, at);
    World::Frame();

    Input::TellPointerDown(0, at);
    Input::ReleaseAll();  // the window lost the focus at once
    World::Frame();
    World::Frame();
    EXPECT_FALSE(Input::PointerHeld());
}

TEST_F(WidgetTest, AFingerPressesWhatIsSeenOfAHalfHiddenRowAndNotThePageBehindIt) {
    int pageClicks = 0, rowClicks = 0;
    const Ref<Button> page = Add<Button>("page", {600, 1000});
    page->click.Add([&] { ++pageClicks; });
    const Ref<ScrollView> scroll = Add<ScrollView>("scroll", {400, 130}, {0, 0}, page->object);
    scroll->content->object->AddComponent<Column>()->gap = 10;
    for (const char* row : {"b0", "b1"}) Add<Button>(row, {400, 90}, {0, 0}, scroll->content->object)->click.Add([&] { ++rowClicks; });
    World::Frame();
    Finger::Press("b1");
    EXPECT_EQ(rowClicks, 1);
    EXPECT_EQ(pageClicks, 0);
}

TEST_F(WidgetTest, AScrollViewTakesTheDragFromItsButtons) {
    const Ref<ScrollView> scroll = Add<ScrollView>("scroll", {400, 600});
    scroll->content->object->AddComponent<Column>()->gap = 10;
    int clicks = 0;
    for (int i = 0; i < 20; ++i)
        Add<Button>(("b" + std::to_string(i)).c_str(), {400, 90}, {0, 0}, scroll->content->object)->click.Add([&] { ++clicks; });
    World::Frame();
    EXPECT_EQ(scroll->NormalizedPosition(), glm::vec2(0, 1));
    EXPECT_EQ(ErrorOf([] { Finger::Press("b7"); }), "\"b7\" is scrolled out of view");

    Finger::Drag("b3", {0, 300});
    EXPECT_EQ(clicks, 0);
    EXPECT_LT(scroll->NormalizedPosition().y, 0.9f);
    scroll->SetNormalizedPosition({0, 1});
    const glm::vec2 thumb = scroll->rect->ScreenBox().Centre();
    Finger::Pointer("down", thumb);
    Finger::Pointer("move", thumb + glm::vec2(25, 5));  // it sets out sideways
    Finger::Pointer("move", thumb + glm::vec2(25, 80));
    Finger::Pointer("up", thumb + glm::vec2(25, 80));
    EXPECT_EQ(clicks, 0);
    EXPECT_LT(scroll->NormalizedPosition().y, 1);
    scroll->SetNormalizedPosition({0, 0});
    Finger::Press("b19");
    EXPECT_EQ(clicks, 1);
    for (const auto& [speed, isMeant] : {std::pair(1500, false), {250, true}}) {
        scroll->velocity.y = static_cast<float>(-speed);
        Finger::Hold("b17", 0.3);
        EXPECT_EQ(std::exchange(clicks, 1) > 1, isMeant) << speed;
        EXPECT_EQ(scroll->velocity, glm::vec2(0));
    }

    Input::TellPointerDown(0, scroll->rect->ScreenBox().Centre());
    World::Frame();
    Input::TellPointerMove(0, scroll->rect->ScreenBox().Centre() + glm::vec2(0, 250));
    World::Frame();
    EXPECT_LT(scroll->NormalizedPosition().y, 0);  // pulled past its end
    Input::TellPointerUp(0, scroll->rect->ScreenBox().Centre());
    World::Run(2);
    EXPECT_EQ(scroll->NormalizedPosition().y, 0);
}

TEST_F(WidgetTest, AListHasOnlyTheItemsThatAreSeen) {
    const Ref<Object> object = Object::Create("list", page);
    const Ref<Text> item = Add<Text>("item", {400, 100}, {0, 0}, object);
    const Ref<List> list = object->AddComponent<List>();
    list->rect->SetSize({400, 450});
    list->columns = 2;
    const auto show = [](Object& shown, int index) { shown.GetComponent<Text>()->text = std::to_string(index); };
    list->Fill(1000, show);
    EXPECT_EQ(list->VisibleItems().size(), 10u);
    EXPECT_EQ(list->ItemAt(3)->GetComponent<Text>()->text, "3");

    list->ScrollTo(500);
    EXPECT_EQ(list->VisibleItems().size(), 10u);
    EXPECT_EQ(list->VisibleItems().front()->GetComponent<Text>()->text, "500");

    list->Fill(3, show);
    EXPECT_EQ(list->VisibleItems().size(), 3u);
    EXPECT_EQ(list->NormalizedPosition().y, 1);
}

TEST_F(WidgetTest, ATextFieldKeepsWhatItsFilterLetsThrough) {
    const Ref<TextField> field = Add<TextField>("name", {400, 80});
    field->limit = 6;
    field->filter = [](char32_t c) { return KindOf(c) == CharacterKind::Other; };
    std::string ended;
    field->ended.Add([&](const std::string& text) { ended = text; });
    Finger::Press("name");
    EXPECT_TRUE(Input::Focused());
    Input::TellText("Zo\u0308e\u2603 Ann!");  // a combining mark and a snowman are refused
    Input::TellKey("Left", true);
    Input::TellKey("Backspace", true);
    World::Frame();
    EXPECT_EQ(field->text, "Zoe n");
    EXPECT_FALSE(Input::Back());
    Finger::Key("Return");
    EXPECT_EQ(ended, "Zoe n");
    Finger::Key("Back");
    EXPECT_TRUE(Input::Back());
    Finger::Type("name", "Ann");
    EXPECT_EQ(Finger::Read("name"), "Ann");
}

TEST_F(WidgetTest, ATextFieldIsEditedAsOnADesktop) {
    const Ref<TextField> field = Add<TextField>("name", {400, 80});
    field->limit = 5;
    field->text = "\u6c38\u5c71";
    field->Focus();
    const struct {
        const char *key, *typed, *text;
    } steps[] = {
        {"Home", "a", "a\u6c38\u5c71"},  {"Delete", "", "a\u5c71"}, {"End", "b", "a\u5c71b"}, {"Delete", "", "a\u5c71b"},
        {"Ctrl+A", "Wil\nlow", "Willo"}, {"Ctrl+A", "", "Willo"},   {"Delete", "", ""},       {"Home", "Ann", "Ann"},
    };
    for (const auto& [key, typed, text] : steps) {
        Finger::Key(key);
        Input::TellText(typed);
        World::Frame();
        EXPECT_EQ(field->text, text) << key;
    }
    const Box box = field->rect->ScreenBox();
    const auto mark = [](const glm::vec2& at) {
        Finger::Pointer("down", at);
        Finger::Pointer("up", at);
        Input::TellText("!");
        World::Frame();
    };
    for (const std::string text : {"Ann", "\u05d0\u05d1"}) {
        field->text = text;
        mark(box.min);
        mark(box.max);
        EXPECT_EQ(field->text, "!" + text + "!");
    }
    field->limit = 0;
    field->text = std::string(99, 'a');
    field->EndFocus();
    mark(box.Centre());
    EXPECT_LT(field->text.find('!'), 50u) << "the focus moved the text before the click was read";
    Finger::Key("End");
    mark(box.Centre());
    mark(box.Centre());
    EXPECT_NE(field->text.find("!!"), std::string::npos) << "a click moved the text below the pointer";
}

TEST_F(WidgetTest, TabLeadsThroughTheFieldsThatCouldBePressed) {
    const Ref<TextField> name = Add<TextField>("name", {400, 80}, {0, 200}), fixed = Add<TextField>("fixed", {400, 80}, {0, 100}),
                         word = Add<TextField>("word", {400, 80});
    fixed->interactable = false;
    name->Focus();
    for (const Ref<TextField>& next : {word, name}) {
        Finger::Key("Tab");
        EXPECT_TRUE(next->HasFocus());
    }
    const Ref<Image> box = Add<Image>("box", {Screen::WIDTH, Screen::Height()});
    const Ref<TextField> code = Add<TextField>("code", {400, 80}, {0, 0}, box->object);
    code->Focus();
    Finger::Key("Tab");
    EXPECT_TRUE(code->HasFocus()) << "the others are covered";
}

// As a code that closes its box once it is whole: the box below isn't closed, too.
TEST_F(WidgetTest, WhoEndsTypingPressesNothingElse) {
    const Ref<TextField> code = Add<TextField>("code", {400, 80});
    code->changed.Add([&](const std::string&) { code->object->SetActive(false); });
    Finger::Type("code", "1");
    EXPECT_FALSE(Input::Back());
}

TEST_F(WidgetTest, ChoicesGoToTheirListeners) {
    const Ref<Dropdown> sort = Add<Dropdown>("sort", {300, 80});
    sort->options = {"Level", "Rarity", "Newest"};
    int chosen = -1;
    sort->changed.Add([&](int index) { chosen = index; });
    Finger::Press("sort");
    World::Frame();
    Finger::Press("option1");
    EXPECT_EQ(chosen, 1);
    EXPECT_EQ(Finger::Read("sort"), "Rarity");
    EXPECT_FALSE(sort->IsOpen());

    const Ref<Slider> volume = Add<Slider>("volume", {400, 60}, {0, 300});
    Finger::Drag("volume", {400, 0});
    EXPECT_EQ(volume->Value(), 1);

    const Ref<Object> tabs = Add<Row>("tabs", {400, 100}, {0, -400})->object;
    for (const char* name : {"left", "right"}) Add<Toggle>(name, {100, 100}, {0, 0}, tabs)->choice = true;
    Finger::Press("left");
    Finger::Press("right");
    EXPECT_EQ(Finger::Read("left") + Finger::Read("right"), "offon");
}

TEST_F(WidgetTest, AStickMovesWithFingerAndKeys) {
    const Ref<Joystick> stick = Add<Joystick>("stick", {600, 600});
    Input::TellPointerDown(0, {500, 900});
    World::Frame();
    Input::TellPointerMove(0, {500 + 65, 900});
    World::Frame();
    EXPECT_EQ(stick->Direction(), glm::vec2(0.5f, 0));
    Input::ReleaseAll();
    World::Frame();
    EXPECT_EQ(stick->Direction(), glm::vec2(0));
    Input::TellKey("W", true);
    Input::TellKey("Right", true);
    World::Frame();
    EXPECT_NEAR(stick->Vertical(), 0.7071f, 1e-4);
    EXPECT_TRUE(Input::PointerDown());  // as if a finger moved it
}

TEST_F(WidgetTest, TextsWrapAndKnowTheirTags) {
    const Ref<Text> text = Add<Text>("text", {300, Rect::AUTO});
    text->size = 34;
    text->text = "The <b>quick</b> <color=#FF0000>brown</color> fox <jumps> over the lazy dog";
    World::Frame();
    EXPECT_GT(text->LineCount(), 2);
    EXPECT_NEAR(text->rect->Size().y, static_cast<float>(text->LineCount()) * 34 * 1.2f, 1);
    std::string read = text->Plain();
    std::replace(read.begin(), read.end(), '\n', ' ');
    EXPECT_EQ(read, "The quick brown fox <jumps> over the lazy dog");

    text->rich = false;  // as a player may have typed
    text->wrap = false;
    text->text = "<b>Ann</b> \u6c38\u5c71 \u0e44\u0e17\u0e22";
    EXPECT_EQ(text->Plain(), text->text);
}

TEST_F(WidgetTest, ChineseBreaksBeforeANumberAndNeverBeforeAStop) {
    const Ref<Text> text = Add<Text>("text", {34 * 6.2f, Rect::AUTO});
    text->size = 34;
    text->align = Text::Align::Left;
    text->text = "全队攻击提高15%。";
    World::Frame();
    EXPECT_EQ(text->Plain(), "全队攻击提高\n15%。");
}

TEST_F(WidgetTest, ChineseBeginsItsLastLineWithAPhraseThatFits) {
    const Ref<Text> text = Add<Text>("text", {34 * 14.5f, Rect::AUTO});
    text->size = 34;
    const std::pair<const char*, const char*> wrapped[] = {
        {"金币好沉啊。把它们变成肌肉怎么样？", "金币好沉啊。\n把它们变成肌肉怎么样？"},
        {"这个按钮可以切换难度，随时能回来。", "这个按钮可以切换难度，\n随时能回来。"},
        {"倒下的随从过一会儿会回来。保护好你的英雄。", "倒下的随从过一会儿会回来。\n保护好你的英雄。"}};
    for (const Text::Align align : {Text::Align::Left, Text::Align::Centre}) {
        text->align = align;
        for (const auto& [whole, lines] : wrapped) {
            text->text = whole;
            EXPECT_EQ(text->Plain(), lines);
        }
    }
}

TEST_F(WidgetTest, ChineseInTheMiddleStandsThereAlsoWithAStop) {
    const Ref<Text> text = Add<Text>("text", {400, 100});
    text->size = 50;
    for (const char* line : {"新", "新！", "！？", "「新」", "今天到此。"}) {
        text->text = line;
        World::Frame();
        float left = INFINITY, right = -INFINITY;
        for (const Brush::Painted& letter : Brush::OnScreen()) {
            left = std::min(left, letter.box.min.x);
            right = std::max(right, letter.box.max.x);
        }
        EXPECT_NEAR((left + right) / 2, Screen::WIDTH / 2, 3) << line;
    }
}

TEST_F(WidgetTest, NoWordIsLeftAloneOnTheLastLine) {
    const Ref<Text> text = Add<Text>("text", {400, Rect::AUTO});
    text->text = "Pip\nThe smallest squire in the whole land";
    World::Frame();
    EXPECT_EQ(text->Plain(), "Pip\nThe smallest squire\nin the whole land");
    text->align = Text::Align::Left;
    EXPECT_EQ(text->Plain(), "Pip\nThe smallest squire in the\nwhole land");
    text->text = "The smallest squire in the land";
    EXPECT_EQ(text->Plain(), "The smallest squire\nin the land");
}

TEST_F(WidgetTest, ATermFollowsTheLanguage) {
    ExpectLog("no term No_Such_Term");
    auto source = std::make_shared<TranslationSource>();
    source->languages["English"] = {{"Greeting", "Hello, {0}! {1}"}};
    source->languages["German"] = {{"Greeting", "Hallo, {0}!"}};
    Translations::Replace(source);
    Translations::SetLanguage("English");
    const Ref<Text> greeting = Add<Text>("greeting", {400, 80}), unknown = Add<Text>("unknown", {400, 80});
    greeting->SetTerm("Greeting", {"Ann"});
    unknown->SetTerm("No_Such_Term");
    EXPECT_EQ(greeting->text, "Hello, Ann! {1}");
    EXPECT_EQ(unknown->text, "No_Such_Term");

    Translations::SetLanguage("German");
    EXPECT_EQ(greeting->text, "Hallo, Ann!");
    greeting->text = "Moin";
    Translations::SetLanguage("English");
    EXPECT_EQ(greeting->text, "Moin");
}

TEST(Theme, TellsOfNamesThatLeadToThemselves) {
    ExpectLog("the theme has no colour");
    ExpectLog("is a part of itself");
    EXPECT_THROW(Theme::Load(Value::Parse(R"({"texts": {"big": {"base": "big"}}})")), std::runtime_error);
    Theme::Load(Value::Parse(R"({"colors": {"day": "night", "night": "day"}})"));
    EXPECT_EQ(Theme::Color("day"), glm::vec4(1, 0, 1, 1));
    Content::SetFolder(Files::DataFolder() + "/content");
    Files::Write(Content::Folder() + "/icons.json",
                 R"({"Ring": {"layers": [{"icon": "Pearl"}]}, "Pearl": {"layers": [{"icon": "Ring"}]}})");
    Picture::Named("Ring")->Read();
}

}  // namespace
