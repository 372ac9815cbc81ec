// The commands that move the clock and the finger, and set the conditions.
#include <stdexcept>

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/pictures/PictureFile.h"
#include "engine/records/Preferences.h"
#include "engine/text/DateTime.h"
#include "engine/text/SteadyClock.h"
#include "engine/text/Texts.h"
#include "engine/views/input/Finger.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "player/script/Script.h"
#include "services/Conditions.h"

namespace script {

using namespace engine;

namespace {
void Until(Words& words) {
    const std::string name = words.Next("the name");
    const float seconds = words.Number("the time");
    if (!World::RunUntil([&] { return Finger::Find(name) || World::quitting; }, seconds) || !Finger::Find(name))
        throw std::runtime_error("it didn't come within " + ToText(seconds) + " s: " + Finger::WhyMissing(name));
}

void UntilGone(Words& words) {
    const std::string name = words.Next("the name");
    const float seconds = words.Number("the time");
    if (!World::RunUntil([&] { return !Finger::Find(name); }, seconds))
        throw std::runtime_error(name + " was still there after " + ToText(seconds) + " s");
}

// With a time it waits that long for the widget to be within a finger's reach, as a player would.
void Press(Words& words) {
    const std::string name = words.Next("the name");
    if (!words.Empty()) World::RunUntil([&] { return Finger::CanPress(name); }, words.Number("the time"));
    Finger::Press(name);
}

void Expect(Words& words) {
    const std::string name = words.Next("the name"), wanted = words.Text(), found = Finger::Read(name);
    if (found != wanted) throw std::runtime_error(name + " reads \"" + found + "\"");
}

void App(Words& words) {
    const std::string what = words.Next("pause, resume, blur, focus or close");
    if (what == "pause" || what == "resume") World::Pause(what == "pause");
    else if (what == "blur" || what == "focus") World::Focus(what == "focus");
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
    if (name == "clock-error") {
        SteadyClock::deviceError = TimeSpan::FromSeconds(static_cast<double>(Words(text).Number("the time")));
        return;
    }
    if (name == "delivery") {
        Content::deliveryTrouble = text;
        return;
    }
    if (name == "relief") {
        Quality::relief = static_cast<int>(Words(text).Number("the relief"));
        return;
    }
    if (name == "load-fail") return Content::FailNext(text);
    if (name == "load-delay") {
        Content::delay = Words(text).Number("the time");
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

// Of a given size it shows what a window of that size does: the game takes the part that has the shape of a phone.
void Picture(Words& words) {
    const std::string file = words.Next("the file");
    const int width = words.Empty() ? 0 : static_cast<int>(words.Number("the width"));
    const int height = words.Empty() ? 0 : static_cast<int>(words.Number("the height"));
    const glm::ivec2 before = Screen::pixels;
    if (width > 0 && height > 0) Screen::FitWindow(width, height);
    PictureFile::Save(Screen::Capture(), file);
    Screen::FitWindow(before.x, before.y);
}

void ResizeWindow(Words& words) {
    const int width = static_cast<int>(words.Number("the width"));
    Screen::FitWindow(width, static_cast<int>(words.Number("the height")));
}

glm::vec2 Place(Words& words) {
    const float x = words.Number("x");
    return {x, words.Number("y")};
}

const Command commands[] = {
    {"run", [](Words& words) { World::Run(words.Number("the time")); }},
    {"until", &Until},
    {"until-gone", &UntilGone},
    {"press", &Press},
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
    {"prefs", &Prefs},
    {"set", &Set, Command::Needs::Nothing},
    {"window", &ResizeWindow},
    {"picture", &Picture},
    {"quit", [](Words&) { World::Quit(); }},
};

}  // namespace

}  // namespace script
