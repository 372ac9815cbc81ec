/*
 * Checks how content files become objects, assets, scenes, texts and downloads, and what is
 * reported when they are wrong. Each test writes its own small JSON files into a content folder
 * under the data folder, asks Content or Translations for them, and compares the result and the
 * logged messages. Requests through Load and Instantiate answer in a later frame, so those tests
 * must run the world before they look; GetTemplate answers at once. Where a file is rewritten,
 * World::Shutdown comes before the next read, since templates already read are remembered.
 */
#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/records/CommonOperations.h"
#include "engine/records/Files.h"
#include "engine/text/Translations.h"

using namespace engine;

// Not in the unnamed namespace: 32-bit ARM's C++ library can't sort such types, and other kinds of records would not be found.
struct Ability : Asset {
    int power = 0;
    std::shared_ptr<Ability> next;
    void Describe(Fields& f) { FIELDS(power, next); }
};

namespace {

const ContentType<Ability> abilities("abilities");

class TestUnit : public Component {
public:
    float speed = 1;
    Ref<Object> head, target, bullet;
    Ref<TestUnit> partner;
    std::vector<Ref<Object>> hands;
    std::shared_ptr<Ability> ability;
    Event<> onDeath;
    int bought = 0;
    bool complete = false;  // found its neighbours when it was created

    // In the scene Fight, "last" stands after the object that carries this component. Finding it
    // here, with head already bound, proves that the whole scene existed before the first
    // OnCreate.
    void OnCreate() override { complete = Object::FindAnywhere("last") && head; }
    void Buy(int count) { bought += count; }
    void BuyOne() { ++bought; }
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(speed, head, target, bullet, partner, hands, ability, onDeath);
        CALLS(Buy, BuyOne);
    }
};
REGISTER(TestUnit);

// A content folder of its own; what is logged meanwhile is kept.
class Content_ : public testing::Test {
protected:
    std::vector<std::string> errors;
    // Declared after errors, because members are initialised in order and the listener writes into
    // that vector. It captures this, so TearDown has to remove it before the fixture goes. Info
    // messages are dropped; everything else counts as an error.
    int listener = Log::AddListener([this](const std::string& message, const std::string&, Log::Kind kind) {
        if (kind != Log::Kind::Info) errors.push_back(message);
    });
    void SetUp() override { Content::SetFolder(Files::DataFolder() + "/content"); }
    void TearDown() override { Log::RemoveListener(listener); }
    static void Write(const std::string& file, const std::string& text) { Files::Write(Content::Folder() + "/" + file, text); }
    static void WriteUnit() {
        // Head, hands and partner are left out on purpose: a link that isn't given is looked for
        // by the field's name. Unit names Bullet and Bullet names Unit, so reading one must cope
        // with the other being half done.
        Write("templates/Unit.json", R"({
            // what most fights are made of
            "layer": "UI", "scale": 2, "rotation": [0, 90, 0],
            "TestUnit": {"speed": 3, "target": "eye", "bullet": "Bullet", "onDeath": ["Buy", 3], "ability": "Fire"},
            "children": {
                "body": {"children": {"head": {"position": [0, 1, 0], "children": {"eye": {}}}}},
                "hands": {"children": {"left": {}, "right": {"active": false}}}
            }})");
        Write("templates/Bullet.json", R"({"TestUnit": {"partner": "Unit"}, "children": {"head": {}}})");
        // Fire leads to Ice and Ice to Fire2, a chain that ends. Echo leads to itself, which is
        // reported only when something asks for it, so the other tests can share this file.
        Write(
            "abilities/all.json",
            R"({"entries": {"Fire": {"power": 5, "next": "Ice"}, "Ice": {"power": 6, "next": "Fire2"}, "Fire2": {}, "Echo": {"next": "Echo"}}})");
    }
};

TEST_F(Content_, TemplatesBindTheirLinks) {
    WriteUnit();
    const Ref<Object> original = Content::GetTemplate("Unit");
    const Ref<TestUnit> unit = original->GetComponent<TestUnit>();
    EXPECT_EQ(errors, std::vector<std::string>{});
    EXPECT_EQ(unit->speed, 3);
    EXPECT_EQ(unit->head, original->Child("body/head"));  // left out: by the field's name
    EXPECT_EQ(unit->target->name, "eye");
    // The list was left out too, and is filled with the children of the object "hands"; the
    // inactive right one counts as well.
    EXPECT_EQ(unit->hands.size(), 2u);
    EXPECT_EQ(unit->bullet, Content::GetTemplate("Bullet"));
    EXPECT_EQ(unit->bullet->GetComponent<TestUnit>()->partner, unit);  // they name each other
    EXPECT_EQ(unit->ability->next->power, 6);
    // The layer is given for the root alone, and its descendants take it over.
    EXPECT_EQ(original->Child("hands")->layer, Layers::Named("UI"));

    const Ref<Object> copy = Instantiate(original);
    const Ref<TestUnit> living = copy->GetComponent<TestUnit>();
    EXPECT_EQ(copy->name, "Unit(Clone)");
    // Links that point inside the template are turned to the matching objects of the copy, while
    // links to other templates and to assets stay shared with the original.
    EXPECT_EQ(living->head, copy->Child("body/head"));
    EXPECT_EQ(living->hands[1], copy->Child("hands/right"));
    EXPECT_EQ(living->bullet, unit->bullet);
    EXPECT_EQ(living->ability, unit->ability);
    // The head sits at height 1 in a root scaled by 2, so it ends at 2; the turn about the y axis
    // doesn't change the height.
    EXPECT_NEAR(copy->Child("body/head")->Position().y, 2, 1e-5);
    living->onDeath.Invoke();
    // The event was bound to the template's own component, but the copy's event calls the copy: it
    // has bought 3, the template still 0.
    EXPECT_EQ(std::make_pair(living->bought, unit->bought), std::make_pair(3, 0));
}

TEST_F(Content_, TemplatesAreMadeFromOthers) {
    ExpectLog("nothing is named close");
    // A bare value in place of a component's fields, as in "TestUnit": 5, sets the first field,
    // here speed. Children may also be an array in which each gives its name.
    Write("views/Frame.json", R"({"TestUnit": {"speed": 2, "onDeath": "BuyOne"}, "children": [
        {"name": "title", "TestUnit": 5}, {"name": "box", "children": {"slot": {}}}, {"name": "close", "TestUnit": {"speed": 4}},
        {"name": "sun", "use": "Day"}]})");
    Write("views/Day.json", R"({"TestUnit": {}, "children": {"haze": {}}})");
    Write("views/Night.json", R"({"children": {"moon": {}}})");
    // The title looks for "close", which the same file takes out with null. The link has to be
    // resolved after the removal, so the expected error names it as not found.
    Write("views/Shop.json", R"({"use": "Frame", "TestUnit": {"onDeath": "items.Buy"}, "children": {
        "title": {"TestUnit": {"head": "close"}}, "close": null, "items": {"TestUnit": {}}}})");
    Content::GetTemplate("Shop");
    EXPECT_EQ(errors, std::vector<std::string>{"content/views/Shop.json: Shop/title: TestUnit.head: nothing is named close"});
    Write("views/Shop.json", R"({"use": "Frame", "TestUnit": {"onDeath": "items.Buy"}, "children": {
        "title": {"TestUnit": {"head": "box"}}, "close": null, "sun": {"use": "Night"}, "items": {"TestUnit": {}}}})");
    World::Shutdown();  // forgets what it has read
    const Ref<Object> shop = Content::GetTemplate("Shop");
    // Shop gives only onDeath for this component, so the speed of 2 comes from Frame: fields are
    // merged one by one, not the component as a whole.
    EXPECT_EQ(shop->GetComponent<TestUnit>()->speed, 2);
    EXPECT_EQ(shop->Child("title")->GetComponent<TestUnit>()->speed, 5);
    EXPECT_EQ(shop->Child("title")->GetComponent<TestUnit>()->head, shop->Child("box"));
    EXPECT_FALSE(shop->Child("close"));
    EXPECT_TRUE(shop->Child("sun/moon"));
    // Naming another template for "sun" replaces Day entirely; neither its child nor its component
    // is left beside the moon.
    EXPECT_FALSE(shop->Child("sun/haze") || shop->Child("sun")->GetComponent<TestUnit>());
    // A child that Frame doesn't have is put into Frame's "slot", not directly under the root.
    const Ref<TestUnit> items = shop->Child("box/slot/items")->GetComponent<TestUnit>();
    // Shop's call takes the place of Frame's BuyOne instead of joining it, so the first bound call
    // already aims at items.
    EXPECT_EQ(shop->GetComponent<TestUnit>()->onDeath.bound.at(0).target, items);
}

TEST_F(Content_, EveryComponentHasTheCommonOperations) {
    std::string heard;
    // TestUnit has no Shout among its own calls, so the name is found among the common operations.
    // The caller is the component that holds the event, hence "boy" before the words.
    CommonOperations()["Shout"] = [&heard](const Ref<Component>& caller, const Value& words) {
        heard = caller->object->name + words.Text();
    };
    Write("templates/Crier.json", R"({"children": {"boy": {"TestUnit": {"onDeath": ["Shout", " runs."]}}}})");
    Instantiate(Content::GetTemplate("Crier"))->GetComponentInChildren<TestUnit>()->onDeath.Invoke();
    // The operation holds a reference to the local string, so it must be gone before the test
    // returns. This empties the whole table, not just the one entry.
    CommonOperations().clear();
    EXPECT_EQ(heard, "boy runs.");
}

TEST_F(Content_, TellsWhatIsWrongWithATemplate) {
    ExpectLog("content/templates/Bad.json");
    WriteUnit();
    // Each case holds the file's text, a part of the first message, and whether the load fails. A
    // value of the wrong form, an unknown layer or a loop fails it; a name that leads nowhere,
    // such as an unknown field, component, operation or asset, is reported, but the rest still
    // loads.
    const std::tuple<const char*, const char*, bool> cases[] = {
        {R"({"TestUnit": {"speed": "fast"}})",
         "content/templates/Bad.json: Bad: TestUnit.speed: a number is expected, found the text \"fast\"", true},
        {R"({"children": {"a": {"TestUnit": {"head": "nose"}}}})",
         "content/templates/Bad.json: Bad/a: TestUnit.head: nothing is named nose", false},
        {R"({"TestUnit": {"onDeath": "Sell"}})",
         "content/templates/Bad.json: Bad: TestUnit.onDeath.bound[0].target: nothing has the operation Sell", false},
        {R"({"TestUnit": {"onDeath": ["Open", "shop.Close"]}})",
         "content/templates/Bad.json: Bad: TestUnit.onDeath.bound[0]: each of several calls needs brackets of its own", true},
        {R"({"TestUnit": {"onDeath": ["Open", 3, "Close"]}})",
         "content/templates/Bad.json: Bad: TestUnit.onDeath.bound[0]: each of several calls needs brackets of its own", true},
        {R"({"use": "Bad"})", "content/templates/Bad.json: Bad uses itself", true},
        {R"({"TestUnit": {"ability": "Echo"}})", "content/abilities/all.json: Echo uses itself", true},
        {R"({"layer": "Sky"})", "content/templates/Bad.json: Bad: layer: there is no layer Sky", true},
        {R"({"TestUnit": {"sped": 1}})", "content/templates/Bad.json: Bad: TestUnit has no sped", false},
        {R"({"TestUnits": {}})", "content/templates/Bad.json: Bad: there is no component TestUnits", false},
        {R"({"TestUnit": {"ability": "Water"}})", "content/templates/Bad.json: Bad: there is no content Water", false},
    };
    for (const auto& [json, expected, fails] : cases) {
        Write("templates/Bad.json", json);
        // Without this the template read in the previous round would be answered again. The errors
        // are cleared only afterwards, so that whatever the shutdown logs doesn't count for the
        // new case.
        World::Shutdown();
        errors.clear();
        const ContentHandle load = Content::Load("Bad");
        World::Frame();
        EXPECT_EQ(load.Failed(), fails) << json;
        ASSERT_FALSE(errors.empty()) << json;
        EXPECT_NE(errors[0].find(expected), std::string::npos) << errors[0];
    }
    // After all the bad files, a good template in the same folder still loads.
    EXPECT_TRUE(Content::GetTemplate("Unit"));
}

TEST_F(Content_, AnswersOnceInALaterFrame) {
    ExpectLog("no content Nothing");
    WriteUnit();
    const Ref<Object> owner = Object::Create("owner"), parent = Object::Create("parent");
    std::vector<std::string> heard;
    // Notes the key of each answer, with " failed" added when there is nothing to give, so one
    // list shows both the order and the outcome.
    auto hear = [&](const ContentHandle& handle) { heard.push_back(handle.Key() + (handle.Failed() ? " failed" : "")); };
    const ContentHandle made = Content::Instantiate("Unit", parent, owner, hear);
    Content::Load("Nothing", nullptr, hear);
    Content::Load<Ability>("Ice", owner, [&](const ContentHandle& handle) { heard.push_back(ToJson(handle.Get<Ability>()->power)); });
    ContentHandle released = Content::Load("Unit", owner, hear);
    // Released before its frame has come, so its callback must stay silent: only three of the four
    // requests are heard.
    released.Release();
    owner->SetActive(false);  // still gets its answers
    EXPECT_TRUE(heard.empty());
    EXPECT_FALSE(made.IsDone());
    World::Run(0.1);
    // The answers come in the order of the requests, even though the second one fails.
    EXPECT_EQ(heard, (std::vector<std::string>{"Unit", "Nothing failed", "6"}));
    EXPECT_EQ(made.GetObject()->Parent(), parent);

    EXPECT_TRUE(Content::ReleaseInstance(made.GetObject()));
    EXPECT_FALSE(made.GetObject());
    // The parent wasn't made by Content::Instantiate, so it is refused and stays alive.
    EXPECT_FALSE(Content::ReleaseInstance(parent));
    EXPECT_TRUE(parent);

    Content::Instantiate("Unit", parent, owner, hear);
    // The owner goes before the answer comes. Then neither the callback is called, so heard stays
    // at 3, nor is an object left under the parent, although the parent itself lives on.
    Destroy(owner);
    World::Run(0.1);
    EXPECT_EQ(heard.size(), 3u);
    EXPECT_EQ(parent->ChildCount(), 0);
}

TEST_F(Content_, ScenesAreCompleteWhenTheirObjectsBegin) {
    WriteUnit();
    // The scene's own "target" overrides the "eye" of the template, and its name is looked up
    // among the scene's objects.
    Write("scenes/Fight.json", R"({"children": {"first": {"use": "Unit", "TestUnit": {"target": "last"}}, "last": {}}})");
    Scene::Load("Fight");
    World::Frame();
    const Ref<TestUnit> unit = Object::FindAnywhere("first")->GetComponent<TestUnit>();
    EXPECT_TRUE(unit->complete);
    EXPECT_EQ(unit->target, Object::FindAnywhere("last"));
    Scene::Unload("Fight");
    World::Frame();
    EXPECT_FALSE(unit);
}

TEST_F(Content_, TranslatesInTheChosenLanguage) {
    ExpectLog("no term Nothing");
    Write("texts/English/shell.json", R"({"Yes": "Yes", "Only": "Only {0}"})");
    Write("texts/English/shop.json", R"({"Buy": "Buy"})");
    Write("texts/Chinese (Traditional)/shell.json", R"({"Yes": "是"})");
    EXPECT_EQ(Translations::Languages(), (std::vector<std::string>{"English", "Chinese (Traditional)"}));
    EXPECT_EQ(Translations::Get("Buy"), "Buy");
    int changes = 0;
    Translations::changed.Add([&] { ++changes; });
    EXPECT_FALSE(Translations::SetLanguage("Korean"));
    // The beginning of the name is enough to find "Chinese (Traditional)".
    EXPECT_TRUE(Translations::SetLanguage("Chinese"));
    EXPECT_EQ(Translations::Get("Yes"), "是");
    // A term that the chosen language lacks falls back to English; one that no language has gives
    // an empty text and a log message.
    EXPECT_EQ(Translations::Get("Only"), "Only {0}");
    EXPECT_EQ(Translations::Get("Nothing"), "");
    EXPECT_EQ(Translations::Get("Yes", "English"), "Yes");

    auto live = std::make_shared<TranslationSource>();
    live->languages["Chinese (Traditional)"]["Yes"] = "好";
    Translations::Replace(live);
    // Replacing the source by the same one again changes nothing. So the listener is called twice
    // in all: for the accepted language and for the first Replace; the refused Korean doesn't
    // count either.
    Translations::Replace(live);
    EXPECT_EQ(Translations::Get("Yes"), "好");
    EXPECT_EQ(changes, 2);
}

TEST_F(Content_, RemoteContentComesByDownload) {
    Content::allDelivered = false;
    // Files are matched by the beginning of their path, so the empty one under "all" takes in
    // every file, the maps included. Only the label "maps" is remote.
    Write("labels.json", R"({"maps": {"files": ["templates/maps/"], "remote": true}, "all": {"files": [""]}})");
    for (int i = 0; i < 20; ++i) Write("templates/maps/Map" + std::to_string(i) + ".json", R"({"children": {"ground": {}}})");
    Write("templates/Here.json", "{}");
    // Remote content is known before it is there: Exists says yes, while GetTemplate throws until
    // the file has been downloaded.
    EXPECT_TRUE(Content::Exists("Map1"));
    EXPECT_TRUE(Content::GetTemplate("Here"));
    EXPECT_THROW(Content::GetTemplate("Map1"), std::runtime_error);

    const auto ask = [](const std::vector<std::string>& labels) {
        const auto size = Content::AskMissingBytes(labels);
        EXPECT_FALSE(size->done);
        World::Frame();
        EXPECT_TRUE(size->done);
        return size->bytes;
    };
    // Each map file is 28 bytes long, so twenty make 560. The maps belong to both labels but are
    // counted once, and the local files add nothing.
    EXPECT_EQ(ask({"maps", "all"}), 20 * 28);  // each file once, and only what is missing
    auto download = Content::FetchLabel("maps");
    World::Frame();
    EXPECT_FALSE(download->done);
    // One frame brings 8 of the 20 equal files, which is 0.4; the download needs further frames to
    // end.
    EXPECT_NEAR(download->progress, 0.4f, 0.01f);
    World::Run(0.1);
    EXPECT_TRUE(download->done);
    EXPECT_EQ(download->error, "");
    EXPECT_EQ(ask({"maps"}), 0);
    EXPECT_EQ(Content::GetTemplate("Map1")->ChildCount(), 1);

    const std::vector<std::string> versions = Content::CachedVersions("maps");
    ASSERT_EQ(versions.size(), 1u);  // the same bytes are kept once
    Content::DeleteUnlisted();
    // The version is still in use by the listed files, so the clean-up must leave it.
    EXPECT_EQ(Content::CachedVersions("maps").size(), 1u);
    Content::DeleteCached("maps", "../../preferences.json");  // not a version
    Content::DeleteCached("maps", versions[0]);
    // All twenty maps share the one version, so deleting it makes every one of them missing again.
    EXPECT_EQ(ask({"maps"}), 20 * 28);
    Files::Write(Files::DataFolder() + "/downloads/maps/" + versions[0], "{");
    EXPECT_EQ(ask({"maps"}), 20 * 28) << "what is left of a damaged one counts as missing";

    // The file on the server no longer matches what is expected of it. The download still ends,
    // but with an error that names the file.
    Write("templates/maps/Map3.json", "cut");
    download = Content::FetchLabel("maps");
    World::Run(0.2);
    EXPECT_TRUE(download->done);
    EXPECT_EQ(download->error, "templates/maps/Map3.json arrived damaged");

    // Clears what the last fetch has kept, so that the next one has to ask for the files again and
    // comes upon the one that is gone.
    Content::DeleteCached("maps", versions[0]);
    Files::Remove(Content::Folder() + "/templates/maps/Map3.json");
    download = Content::FetchLabel("maps");
    World::Run(0.2);
    EXPECT_EQ(download->error, "templates/maps/Map3.json isn't on the server");
}

}  // namespace
