#include "Script.h"

#include <cstdio>
#include <fstream>
#include <map>
#include <sstream>
#include <stdexcept>

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/pictures/PictureFile.h"
#include "engine/records/Preferences.h"
#include "engine/text/DateTime.h"
#include "engine/text/Texts.h"
#include "engine/views/input/Finger.h"
#include "engine/views/widgets/Widget.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "services/Conditions.h"

using namespace engine;

namespace {
// The words of a line; one with blanks stands in quotes.
class Words {
public:
    explicit Words(const std::string& line) : rest(line) { Skip(); }

    bool Empty() const { return rest.empty(); }
    std::string Next(const char* what) {
        if (rest.empty()) throw std::runtime_error(std::string(what) + " is missing");
        const bool quoted = rest.front() == '"';
        const std::size_t end = rest.find(quoted ? '"' : ' ', quoted ? 1 : 0);
        if (quoted && end == std::string::npos) throw std::runtime_error("a quote is left open");
        const std::string word = rest.substr(quoted ? 1 : 0, end == std::string::npos ? end : end - (quoted ? 1 : 0));
        rest.erase(0, end == std::string::npos ? end : end + (quoted ? 1 : 0));
        Skip();
        return word;
    }
    float Number(const char* what) {
        const std::string word = Next(what);
        if (const std::optional<float> number = ParseFloat(word)) return *number;
        throw std::runtime_error(std::string(what) + " is no number: " + word);
    }
    // All that is left, with its blanks.
    std::string Text() {
        if (!rest.empty() && rest.front() == '"' && rest.find('"', 1) == rest.size() - 1) return Next("the text");
        return std::exchange(rest, {});
    }

private:
    void Skip() {
        while (!rest.empty() && (rest.front() == ' ' || rest.front() == '\t')) rest.erase(0, 1);
        while (!rest.empty() && (rest.back() == ' ' || rest.back() == '\t' || rest.back() == '\r')) rest.pop_back();
    }
    std::string rest;
};

void Print(const std::string& text) {
    std::fputs((text + "\n").c_str(), stdout);
    std::fflush(stdout);
}

void Until(Words& words) {
    const std::string name = words.Next("the name");
    const float seconds = words.Number("the time");
    if (!World::RunUntil([&] { return Object::Find(name) || World::quitting; }, seconds) || !Object::Find(name))
        throw std::runtime_error(name + " was not there within " + ToText(seconds) + " s");
}

void Expect(Words& words) {
    const std::string name = words.Next("the name"), wanted = words.Text(), found = Finger::Read(name);
    if (found != wanted) throw std::runtime_error(name + " reads \"" + found + "\"");
}

void App(Words& words) {
    const std::string what = words.Next("pause, resume or close");
    if (what == "pause" || what == "resume") World::Pause(what == "pause");
    else if (what == "close") World::Quit();
    else throw std::runtime_error("the application can't " + what);
}

void Set(Words& words) {
    const std::string name = words.Next("the name"), text = words.Text();
    if (name == "clock") {
        const std::optional<DateTime> time = DateTime::Parse(text);
        if (!time) throw std::runtime_error("this is no time: " + text);
        return DateTime::SetClock(*time);
    }
    if (name == "delivery") {
        Content::deliveryTrouble = text;
        return;
    }
    Value value = text;
    try {
        value = Value::Parse(text);
    } catch (const std::runtime_error&) {
    }  // a bare word
    if (!services::Conditions::Set(name, value)) throw std::runtime_error("there is no setting " + name);
}

void Prefs(Words& words) {
    const std::string key = words.Next("the key");
    if (const std::optional<std::string> value = game::NewPlayerPrefs::GetString(key)) return Print(*value);
    if (!Preferences::Has(key)) throw std::runtime_error("neither store holds " + key);
    Print(Preferences::GetText(key, ToText(Preferences::GetFloat(key, static_cast<float>(Preferences::GetInt(key))))));
}

void Picture(Words& words) {
    const std::string file = words.Next("the file");
    const int width = words.Empty() ? 0 : static_cast<int>(words.Number("the width"));
    const int height = words.Empty() ? 0 : static_cast<int>(words.Number("the height"));
    PictureFile::Save(Screen::Capture(width, height), file);
}

glm::vec2 Place(Words& words) {
    const float x = words.Number("x");
    return {x, words.Number("y")};
}

using Command = std::function<void(Words&)>;
const std::map<std::string, Command> COMMANDS{
    {"run", [](Words& words) { World::Run(words.Number("the time")); }},
    {"until", &Until},
    {"press", [](Words& words) { Finger::Press(words.Next("the name")); }},
    {"hold",
     [](Words& words) {
         const std::string name = words.Next("the name");
         Finger::Hold(name, words.Number("the time"));
     }},
    {"type",
     [](Words& words) {
         const std::string name = words.Next("the name");
         Finger::Type(name, words.Text());
     }},
    {"drag",
     [](Words& words) {
         const std::string name = words.Next("the name");
         const glm::vec2 by = Place(words);
         Finger::Drag(name, by, words.Empty() ? 0.3 : static_cast<double>(words.Number("the time")));
     }},
    {"stick", [](Words& words) { Finger::Stick(Place(words)); }},
    {"pointer",
     [](Words& words) {
         const std::string action = words.Next("down, move or up");
         Finger::Pointer(action, Place(words));
     }},
    {"key", [](Words& words) { Finger::Key(words.Next("the key")); }},
    {"app", &App},
    {"read", [](Words& words) { Print(Finger::Read(words.Next("the name"))); }},
    {"expect", &Expect},
    {"tree", [](Words& words) { Print(DescribeTree(words.Text())); }},
    {"prefs", &Prefs},
    {"set", &Set},
    {"picture", &Picture},
    {"quit", [](Words&) { World::Quit(); }},
};

void Obey(const std::string& line) {
    Words words(line);
    const std::string name = words.Next("the command");
    const auto command = COMMANDS.find(name);
    if (command == COMMANDS.end()) throw std::runtime_error("there is no such command");
    if (World::quitting && name != "quit") throw std::runtime_error("the game has ended");
    command->second(words);
    if (!words.Empty()) throw std::runtime_error("too many words");
}

// --- The tree ---

std::string Rounded(float value) { return ToText(value, "0.##"); }

// The shapes of a model are left out, but not what it carries.
bool IsShapeOnly(const Object& object) {
    for (const Component* component : object.Components())
        if (component->Type().name != "Part") return false;
    const std::vector<Ref<Object>> children = object.Children();
    return std::all_of(children.begin(), children.end(), [](const Ref<Object>& child) { return IsShapeOnly(*child); });
}

void DescribeObject(std::string& out, const Object& object, std::size_t depth) {
    out += std::string(depth * 2, ' ') + object.name;
    if (!object.ActiveSelf()) {
        out += " (off)\n";
        return;
    }
    std::string components, text;
    bool isWidget = false;
    for (Component* component : object.Components()) {
        const std::string& type = component->Type().name;
        if (type == "Rect") isWidget = true;
        else components += (components.empty() ? ": " : ", ") + type + (component->Enabled() ? "" : " (off)");
        if (Widget* widget = dynamic_cast<Widget*>(component); widget && text.empty()) text = widget->ReadOut();
    }
    out += components;
    if (const glm::vec3 at = object.Position(); !isWidget && at != glm::vec3(0))
        out += " at " + Rounded(at.x) + " " + Rounded(at.y) + " " + Rounded(at.z);
    if (!text.empty()) out += " \"" + ReplaceAll(text, "\n", "\\n") + "\"";
    out += '\n';
    const bool isModel = components.find("Model") != std::string::npos;
    for (const Ref<Object>& child : object.Children())
        if (!isModel || !IsShapeOnly(*child)) DescribeObject(out, *child, depth + 1);
}
}  // namespace

std::string DescribeTree(const std::string& name) {
    std::string out;
    if (!name.empty()) {
        const Ref<Object> found = Object::Find(name);
        if (!found) throw std::runtime_error("there is no active " + name);
        DescribeObject(out, *found, 0);
    } else {
        for (int scene = 0; scene < SceneCount(); ++scene)
            for (const Object* root : std::vector<Object*>(RootObjects(scene))) DescribeObject(out, *root, 0);
    }
    if (!out.empty()) out.pop_back();
    return out;
}

int RunScript(const std::string& file) {
    std::ifstream script(file);
    if (!script) {
        std::fprintf(stderr, "%s can't be read\n", file.c_str());
        return 1;
    }
    std::string line;
    for (int number = 1; std::getline(script, line); ++number) {
        const std::size_t start = line.find_first_not_of(" \t\r");
        if (start == std::string::npos || line[start] == '#') continue;
        try {
            Obey(line);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s:%d: %s: %s\n", file.c_str(), number, line.c_str(), error.what());
            return 1;
        }
        if (line.compare(start, 4, "quit") == 0) break;
    }
    if (!World::quitting) World::Quit();
    World::Frame();
    return 0;
}
