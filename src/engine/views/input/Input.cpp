#include "engine/views/input/Input.h"

#include <set>

#include "engine/Engine.h"
#include "engine/views/input/Finger.h"
#include "engine/views/input/Touches.h"
#include "engine/views/widgets/Joystick.h"
#include "engine/views/widgets/ScrollView.h"
#include "engine/views/widgets/TextField.h"

namespace engine {

namespace {
struct Told {
    enum class Kind { Down, Move, Up, Cancel, Wheel, KeyDown, KeyUp, Text, ReleaseAll } kind;
    int finger = 0;
    glm::vec2 place{0};
    std::string text;    // a key's name, or what was typed
    glm::vec2 steps{0};  // of the wheel
};
std::vector<Told> told;  // since the last frame, in order

std::vector<Input::Touch> touches;
glm::vec2 lastPosition{0};
bool pointerDown = false, pointerHeld = false;

std::set<std::string, std::less<>> keysDown, keysHeld;
bool back = false;
glm::vec2 gamepad{0}, stick{0};
bool stickDown = false, stickUp = false;

constexpr float STICK_MIDDLE = 0.15f;  // of a gamepad's way; closer to the middle is none

void TellFinger(const Told& entry) {
    auto found = std::find_if(touches.begin(), touches.end(),
                              [&](const Input::Touch& touch) { return touch.finger == entry.finger && !touch.ended; });
    if (entry.kind == Told::Kind::Down) {
        if (found != touches.end()) return;
        touches.push_back({entry.finger, entry.place, glm::vec2(0), true, false});
        Touches::Down(entry.finger, entry.place);
    } else if (found != touches.end()) {
        found->movement += entry.place - found->position;
        found->position = entry.place;
        found->ended = entry.kind != Told::Kind::Move;
        if (found->ended) Touches::Up(entry.finger, entry.place, entry.kind == Told::Kind::Cancel);
        else Touches::Move(entry.finger, entry.place);
    }
    if (entry.finger != 0) return;
    lastPosition = entry.place;
    if (entry.kind == Told::Kind::Down) pointerDown = pointerHeld = true;
}

// That a finger could press now: not what a box covers. From the last one to the first.
void FocusNext(TextField& field) {
    std::vector<Ref<TextField>> fields = field.object->Root()->GetComponentsInChildren<TextField>(/*inactiveToo=*/false);
    std::erase_if(fields, [](const Ref<TextField>& one) { return !Finger::Obstacle(one->object).empty(); });
    const auto at = std::ranges::find(fields, Ref<TextField>(&field));
    if (at != fields.end()) fields[(at - fields.begin() + 1) % fields.size()]->Focus();
}

void TellFocused(TextField& field, const std::string& key) {
    const int all = static_cast<int>(field.text.size());
    if (key == "Backspace") field.Erase();
    else if (key == "Delete") field.EraseNext();
    else if (key == "Ctrl+A") field.SelectAll();
    else if (key == "Home") field.MoveCursor(-all);
    else if (key == "End") field.MoveCursor(all);
    else if (key == "Left") field.MoveCursor(-1);
    else if (key == "Right") field.MoveCursor(1);
    else if (key == "Escape" || key == "AC Back") field.EndFocus();
    else if (key == "Tab") FocusNext(field);
    else if (key == "Return" || key == "Keypad Enter") {
        field.EndFocus();
        field.entered.Invoke();
    }
}

void TurnWheel(const Told& entry) {
    for (Ref<Object> at = Touches::Hit(entry.place); at; at = at->Parent())
        if (const Ref<ScrollView> scroll = at->GetComponent<ScrollView>()) return scroll->Wheel(entry.steps);
}
}  // namespace

class InputFrame {
public:
    static void Advance() {
        Clear();
        for (const Told& entry : std::exchange(told, {})) World::Try("input", [&] { Tell(entry); });
        Touches::Frame();
        MoveStick();
    }

    static void Reset() {
        told.clear();
        touches.clear();
        keysHeld.clear();
        gamepad = stick = glm::vec2(0);
        Touches::Forget();
        Clear();
    }

private:
    static void Clear() {
        std::erase_if(touches, [](const Input::Touch& touch) { return touch.ended; });
        for (Input::Touch& touch : touches) {
            touch.movement = glm::vec2(0);
            touch.began = false;
        }
        pointerHeld = std::any_of(touches.begin(), touches.end(), [](const Input::Touch& touch) { return touch.finger == 0; });
        pointerDown = back = false;
        keysDown.clear();
    }

    static void Tell(const Told& entry) {
        const Ref<TextField> field = Input::Focused();
        switch (entry.kind) {
            case Told::Kind::Down:
            case Told::Kind::Move:
            case Told::Kind::Up:
            case Told::Kind::Cancel: return TellFinger(entry);
            case Told::Kind::Wheel: return TurnWheel(entry);
            case Told::Kind::Text:
                if (field) field->Type(entry.text);
                return;
            case Told::Kind::KeyUp: keysHeld.erase(entry.text); return;
            case Told::Kind::KeyDown:
                if (field) return TellFocused(*field, entry.text);
                keysDown.insert(entry.text);
                keysHeld.insert(entry.text);
                if (entry.text == "Escape" || entry.text == "Backspace" || entry.text == "AC Back") back = true;
                return;
            case Told::Kind::ReleaseAll:
                for (const Input::Touch& touch : std::vector<Input::Touch>(touches))
                    if (!touch.ended) TellFinger({Told::Kind::Cancel, touch.finger, touch.position, {}, {}});
                keysHeld.clear();
                stick = glm::vec2(0);  // nobody has let go of it
        }
    }

    static void MoveStick() {
        const auto held = [](const char* a, const char* b) { return keysHeld.contains(a) || keysHeld.contains(b) ? 1.f : 0.f; };
        glm::vec2 next{held("Right", "D") - held("Left", "A"), held("Up", "W") - held("Down", "S")};
        if (next == glm::vec2(0) && glm::length(gamepad) > STICK_MIDDLE) next = gamepad;
        if (glm::length(next) > 1) next = glm::normalize(next);
        const bool was = stick != glm::vec2(0), is = next != glm::vec2(0);
        stickDown = is && !was;
        stickUp = was && !is;
        stick = next;
    }
};

namespace {
const FrameHook hook(Stage::Input, 0, &InputFrame::Advance);
const FrameHook end(Stage::Shutdown, 0, &InputFrame::Reset);
}  // namespace

glm::vec2 Input::PointerPosition() { return lastPosition; }
bool Input::PointerDown() { return pointerDown || (stickDown && !pointerHeld && Joystick::IsAnyActive()); }
bool Input::PointerHeld() { return pointerHeld || (stick != glm::vec2(0) && Joystick::IsAnyActive()); }
const std::vector<Input::Touch>& Input::Touches() { return touches; }

bool Input::Back() { return back; }
bool Input::KeyDown(std::string_view name) { return keysDown.contains(name); }
bool Input::KeyHeld(std::string_view name) { return keysHeld.contains(name); }
glm::vec2 Input::Stick() { return stick; }
bool Input::StickDown() { return stickDown; }
bool Input::StickUp() { return stickUp; }

void Input::TellPointerDown(int finger, const glm::vec2& position) { told.push_back({Told::Kind::Down, finger, position, {}, {}}); }
void Input::TellPointerMove(int finger, const glm::vec2& position) { told.push_back({Told::Kind::Move, finger, position, {}, {}}); }
void Input::TellPointerUp(int finger, const glm::vec2& position) { told.push_back({Told::Kind::Up, finger, position, {}, {}}); }
void Input::TellWheel(const glm::vec2& position, const glm::vec2& steps) { told.push_back({Told::Kind::Wheel, 0, position, {}, steps}); }
void Input::TellKey(std::string_view name, bool down) {
    told.push_back({down ? Told::Kind::KeyDown : Told::Kind::KeyUp, 0, {}, std::string(name), {}});
}
void Input::TellText(std::string_view typed) { told.push_back({Told::Kind::Text, 0, {}, std::string(typed), {}}); }
void Input::TellStick(const glm::vec2& direction) { gamepad = direction; }

void Input::ReleaseAll() {
    told.push_back({Told::Kind::ReleaseAll, 0, {}, {}, {}});
    gamepad = glm::vec2(0);
}

}  // namespace engine
