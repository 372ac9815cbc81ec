// Everything that a designer wrote, as the game loads it. A mistake is logged as a fault, and so fails the test.
#include <gtest/gtest.h>

#include <filesystem>
#include <regex>
#include <set>

#include <nlohmann/json.hpp>

#include "engine/content/Content.h"
#include "engine/content/FaultWatch.h"
#include "engine/content/Library.h"
#include "engine/core/Copies.h"
#include "engine/drawing/models/Material.h"
#include "engine/drawing/models/Model.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/motion/AnimatorController.h"
#include "engine/motion/TreeScript.h"
#include "engine/records/Files.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/Play.h"
#include "game/Prelude.h"

using namespace game;

namespace {

std::string AllWritten() {
    std::string written;
    for (const ContentFile& file : Library::List().Files())
        if (file.IsJson()) written += Files::Read(Library::PathOf(file));
    return written;
}

// The texts in quotes that follow each `lead` in `text`, where they stand alone and are not joined into a longer one.
std::set<std::string> TextsAfter(const std::string& text, const std::string& lead) {
    std::set<std::string> found;
    for (std::size_t at = text.find(lead); at != std::string::npos; at = text.find(lead, at + 1)) {
        const std::size_t open = text.find_first_not_of(" \n", at + lead.size()), close = text.find('"', open + 1);
        if (text[open] == '"' && text[text.find_first_not_of(" \n", close + 1)] != '+')
            found.insert(text.substr(open + 1, close - open - 1));
    }
    found.erase("");
    return found;
}

// Sounds are played by the names that the audio managers' lists give them, or by their clips'.
std::set<std::string> SoundNames() {
    std::set<std::string> names;
    const auto collect = [&](auto& self, const Value& value) -> void {
        if (value.IsArray())
            for (const Value& item : value.Items()) self(self, item);
        if (!value.IsObject()) return;
        if (value["clip"].IsText()) names.insert({value["clip"].Text(), value["name"].ToText()});
        for (const auto& [name, member] : value.Fields()) self(self, member);
    };
    for (const ContentFile& file : Library::List().Files())
        if (file.IsJson() && file.Folder() != "animators") collect(collect, *Library::Parsed(file));
    return names;
}

// Terms and styles are looked up only when a widget shows; looking them up here reports those that are missing.
void LookUpWhatWidgetsName(const Object& tree) {
    for (const Ref<Widget>& widget : tree.GetComponentsInChildren<Widget>()) {
        const Value fields = ToValue(*widget);
        const auto text = [&](const char* name) { return fields[name].IsText() ? fields[name].Text() : std::string(); };
        Translations::Get(text("term"));
        Translations::Get(text("placeholder"));
        Theme::TextOf(text("textStyle"));
        if (dynamic_cast<Text*>(widget.Get())) Theme::TextOf(text("style"));
        else Theme::BoxOf(text("style"));
    }
}

// On a screen, a link that found no child is most likely misspelt. One that code sets is written `null`, or is no field.
void RefuseUnboundLinks() {
    Library::onUnbound = [](const std::string& file, const Component& holder, const std::string& field) {
        const bool isOnScreen = holder.GetComponent<Rect>() || (file.starts_with("views/") && holder.GetComponentInChildren<Rect>());
        const bool isEngines = std::string_view(typeid(holder).name()).starts_with("N6engine");  // whose links are optional
        if (isOnScreen && !isEngines)
            ADD_FAILURE() << file << ": " << holder.object->Path() << ": " << holder.Type().name << "." << field << " is bound to nothing";
    };
}

TEST(GameContent, TemplatesViewsAndScenesLoadWithoutAMistake) {
    // What others are made from may call operations that come with those others: it is checked as a part of them.
    const std::set<std::string> bases = TextsAfter(AllWritten(), "\"use\":");
    RefuseUnboundLinks();
    for (const char* folder : {"templates", "views"})
        for (const std::string& key : Content::Keys(folder))
            if (!bases.contains(key)) World::Try(key, [&] { LookUpWhatWidgetsName(*Content::GetTemplate(key)); });
    for (const std::string& scene : Content::Keys("scenes"))
        World::Try(scene, [&] {
            for (const Ref<Object>& root : Library::SceneRoots(scene)) {
                LookUpWhatWidgetsName(*root);
                Copies::Discard(root);
            }
        });
    Library::onUnbound = {};
}

template <class T> void ExpectAllLoad(const char* folder) {
    for (const std::string& key : Content::Keys(folder))
        World::Try(key, [&] { EXPECT_TRUE(Content::Get<T>(key)) << folder << "/" << key; });
}

TEST(GameContent, RecordsLoadWithoutAMistake) {
    ExpectAllLoad<ClipSet>("clips");
    ExpectAllLoad<AnimatorController>("animators");
    ExpectAllLoad<TreeScript>("trees");
    ExpectAllLoad<Material>("materials");
    for (const std::string& key : Content::Keys("models")) World::Try(key, [&] { EXPECT_TRUE(Model::Template(key)) << key; });
    const Value icons = Value::Parse(Files::Read(Content::Folder() + "/icons.json"), true);
    for (const auto& [key, icon] : icons.Fields()) Picture::Named(key)->Read();
}

// The managers of the start-up read them, with the rows and pictures that they name.
TEST(GameContent, TablesLoadWithoutAMistake) { Play("prepare saves/MidGame.json; call parts/ToTitle.txt"); }

TEST(GameContent, HoldsWhatTheCodeNames) {
    std::string code;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Content::BuiltFolder() + "/../src/game"))
        if (entry.is_regular_file()) code += Files::Read(entry.path());
    code = std::regex_replace(code, std::regex(R"(\b(Open|Load)(PopUp)?<\w+>\()"), "$1<>(");
    const std::set<std::string> sounds = SoundNames();
    const auto isContent = [](const std::string& key) { return Content::Exists(key) || Picture::Exists(key); };
    const auto isMessage = [](const std::string& key) { return key.find(' ') != std::string::npos || Translations::Has(key); };
    const auto isSound = [&](const std::string& key) { return sounds.contains(key); };
    const struct {
        const char* kind;
        std::function<bool(const std::string&)> exists;
        std::vector<std::string> calls;
    } kinds[] = {
        {"content", isContent, {"Content::Instantiate(", "Content::Load(", "GetTemplate(", "GetGameObject(", "Open<>(", "Load<>("}},
        {"picture", &Picture::Exists, {"SetPicture(", "Picture::Named("}},
        {"term", &Translations::Has, {"Translations::Get(", "SetTerm("}},
        {"term", isMessage, {"DisplayFailureMessage("}},
        {"sound", isSound, {"PlaySound(", "StopSound(", "PlayMusic(", "PlayBossMusic("}},
    };
    for (const auto& [kind, exists, calls] : kinds)
        for (const std::string& call : calls)
            for (const std::string& key : TextsAfter(code, call))
                if (!exists(key)) ADD_FAILURE() << call << "\"" << key << "\"): there is no such " << kind;
    for (const std::string& key : TextsAfter(AllWritten(), "\"PlaySound\","))
        if (!isSound(key)) ADD_FAILURE() << "content plays " << key << ": there is no such sound";
}

// The later one would take the place of the first without a word.
TEST(GameContent, HasNoMemberTwiceInAnObject) {
    using Event = nlohmann::json::parse_event_t;
    for (const auto& file : std::filesystem::recursive_directory_iterator(Content::Folder())) {
        if (file.path().extension() != ".json") continue;
        std::vector<std::set<std::string>> names;  // of the objects around
        const auto look = [&](int, Event event, const nlohmann::json& name) {
            if (event == Event::object_start) names.emplace_back();
            if (event == Event::object_end) names.pop_back();
            if (event == Event::key && !names.back().insert(name).second) ADD_FAILURE() << file.path() << " names " << name << " twice";
            return true;
        };
        EXPECT_FALSE(nlohmann::json::parse(Files::Read(file.path()), look, true, /*ignore_comments=*/true).is_null());
    }
}

TEST(GameContent, GivesATermOneTextInALanguage) {
    std::map<std::string, std::pair<std::string, std::string>> known;  // by folder and term: its text and file
    for (const ContentFile& file : Library::List().Files()) {
        if (file.Folder() != "texts") continue;
        for (const auto& [term, text] : Library::Parsed(file)->Fields()) {
            const std::string language = file.path.substr(0, file.path.find('/', file.path.find('/') + 1));
            const auto& [first, firstFile] = known.try_emplace(language + term, text.Text(), file.path).first->second;
            if (first != text.Text()) ADD_FAILURE() << term << " has one text in " << firstFile << " and another in " << file.path;
        }
    }
}

TEST(GameContent, HasEveryTextInEveryLanguageWithTheSamePlaceholders) {
    const auto placeholders = [](const std::string& text) {
        std::set<char> numbers;
        for (std::size_t at = text.find('{'); at != std::string::npos; at = text.find('{', at + 1)) numbers.insert(text[at + 1]);
        return numbers;
    };
    const auto source = Translations::Source();
    for (const auto& [language, texts] : source->languages)
        for (const auto& [term, english] : source->languages.at("English")) {
            if (!texts.contains(term)) ADD_FAILURE() << language << " lacks " << term;
            else EXPECT_EQ(placeholders(texts.at(term)), placeholders(english)) << language << ": " << term;
        }
}

}  // namespace
