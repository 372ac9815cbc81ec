#include "player/script/life/Hand.h"

#include <stdexcept>

#include "engine/views/input/Finger.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/tutorial/TutorialPanel.h"
#include "player/script/Script.h"
#include "player/script/monkey/Home.h"

namespace script::Hand {

using namespace game;

namespace {
constexpr double ANSWER = 0.5;  // seconds

// Its list may still glide, but not for long.
bool Tap(const Ref<Object>& widget) {
    constexpr int MOST_LOOKS = 30;
    glm::vec2 at{0}, before{-1};
    for (int look = 0; at != before && look < MOST_LOOKS; ++look) {
        if (look > 0) World::Run(0.1);
        before = at;
        if (!widget || !Finger::Obstacle(widget, &at).empty()) return false;
    }
    Finger::Pointer("down", at);
    Finger::Pointer("up", at);
    World::Run(ANSWER);
    return true;
}

// Down to its end, and then up again.
bool ScrollUntil(const std::function<bool()>& pressed, const std::string& list) {
    constexpr int MOST_STROKES = 14;
    constexpr float STROKE = 260;  // units
    for (int stroke = 0; stroke < 3 * MOST_STROKES; ++stroke) {
        if (pressed()) return true;
        if (!Finger::CanPress(list)) return false;
        Finger::Drag(list, {0, stroke < MOST_STROKES ? STROKE : -STROKE}, 0.6);
        World::Run(ANSWER);
    }
    return false;
}

bool GoOn() {
    for (const char* button : {"CloseCardButton", "GiveUpButton", "continueButtonGO", "RecruitButton", "ForgeButton", "SkipAllButton",
                               "ExitButtonObj", "CloseCalendarButton", "ConfirmButton", "DiceButton", "BtnConfirm", "Btn_done"})
        if (Try(button, 0)) return true;
    for (const Ref<TutorialPanel>& panel : FindAll<TutorialPanel>())
        if (Tap(panel->object)) return true;
    return false;
}
}  // namespace

bool Try(const std::string& name, double seconds) {
    World::RunUntil([&] { return Finger::CanPress(name); }, seconds);
    if (!Finger::CanPress(name)) return false;
    Finger::Press(name);
    World::Run(ANSWER);
    return true;
}

bool Find(const std::string& name, const std::string& list) {
    return ScrollUntil([&] { return Tap(Finger::Find(list + "/" + name)); }, list);
}

bool Find(const Ref<Object>& widget, const std::string& list) {
    return ScrollUntil([&] { return Tap(widget); }, list);
}

void GoHome() {
    constexpr double QUIET = 1.5, PATIENCE = 120;  // seconds
    double disturbed = Time::real;
    for (const double end = Time::real + PATIENCE; Time::real < end && !HasFaulted(); World::Run(0.25)) {
        if (IsHome() && Time::real >= disturbed + QUIET) return;
        if (IsHome()) continue;
        disturbed = Time::real;
        if (GoOn() || !TitleViewMenuManager::instance) continue;
        if (!WouldBackKeyQuit()) Finger::Key("Back");
        else Try("WorldTab", 0);
    }
    Obey("widgets");
    throw std::runtime_error("it finds no way back to the title's map");
}

}  // namespace script::Hand
