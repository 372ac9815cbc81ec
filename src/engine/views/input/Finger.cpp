#include "engine/views/input/Finger.h"

#include "engine/Engine.h"
#include "engine/drawing/Screen.h"
#include "engine/views/ViewParts.h"
#include "engine/views/input/Input.h"
#include "engine/views/input/Touches.h"
#include "engine/views/layout/Canvas.h"
#include "engine/views/layout/Layout.h"
#include "engine/views/widgets/Button.h"
#include "engine/views/widgets/Group.h"
#include "engine/views/widgets/Slider.h"
#include "engine/views/widgets/Text.h"
#include "engine/views/widgets/TextField.h"

namespace engine {

namespace {
bool Bears(const Object& object, std::string_view path) {
    const std::size_t slash = path.rfind('/');
    const std::string_view last = path.substr(slash + 1), name = object.name;
    if (name != last && !(name.starts_with(last) && name.substr(last.size()) == "(Clone)")) return false;
    if (slash == std::string_view::npos) return true;
    for (Ref<Object> above = object.Parent(); above; above = above->Parent())
        if (Bears(*above, path.substr(0, slash))) return true;
    return false;
}

// In the order of the trees.
std::vector<Ref<Object>> AllNamed(std::string_view name, bool evenSwitchedOff = false) {
    std::vector<Ref<Object>> found;
    const auto search = [&](auto& self, const Ref<Object>& at) -> void {
        if (!evenSwitchedOff && !at->Active()) return;
        if (Bears(*at, name)) found.push_back(at);
        for (const Ref<Object>& child : at->Children()) self(self, child);
    };
    for (int scene = 0; scene < SceneCount(); ++scene)
        for (Object* root : RootObjects(scene)) search(search, root);
    return found;
}

bool IsShownCanvas(const Ref<Object>& object) {
    for (Ref<Object> at = object; at; at = at->Parent())
        if (const Ref<Canvas> canvas = at->GetComponent<Canvas>()) return Layout::IsShown(*canvas);
    return false;
}

std::string WhyDisabled(const Ref<Object>& object) {
    const Ref<Object> handler = Touches::HandlerAt(object);
    if (!handler) return "";
    if (const Ref<Button> button = handler->GetComponent<Button>(); button && !button->IsInteractable()) return "is disabled";
    if (const Ref<TextField> field = handler->GetComponent<TextField>(); field && !field->interactable) return "is disabled";
    if (const Ref<Slider> slider = handler->GetComponent<Slider>(); slider && !slider->interactable) return "is disabled";
    return "";
}

// The one that a player could press now; else the reason why the first can't be.
std::pair<Ref<Object>, glm::vec2> Reach(std::string_view name) {
    const std::vector<Ref<Object>> candidates = AllNamed(name);
    if (candidates.empty()) throw std::runtime_error(Finger::WhyMissing(name));
    std::string reason;
    for (const Ref<Object>& candidate : candidates) {
        glm::vec2 at{0};
        const std::string obstacle = Finger::Obstacle(candidate, &at);
        if (obstacle.empty()) return {candidate, at};
        if (reason.empty()) reason = obstacle;
    }
    throw std::runtime_error("\"" + std::string(name) + "\" " + reason);
}
}  // namespace

Ref<Object> Finger::Find(std::string_view name) {
    const std::vector<Ref<Object>> found = AllNamed(name);
    return found.empty() ? nullptr : found.front();
}

std::string Finger::WhyMissing(std::string_view name) {
    const std::vector<Ref<Object>> hidden = AllNamed(name, /*evenSwitchedOff=*/true);
    if (hidden.empty()) return "there is no \"" + std::string(name) + "\"";
    Ref<Object> off = hidden.front();
    while (off->ActiveSelf() && off->Parent()) off = off->Parent();
    return "\"" + off->Path() + "\" is switched off";
}

bool Finger::IsSeen(const Ref<Object>& object) {
    if (!object || !object->Active() || !IsShownCanvas(object)) return false;
    for (Ref<Object> at = object; at; at = at->Parent())
        if (const Ref<Group> group = at->GetComponent<Group>(); group && group->Enabled() && group->alpha < 0.02f) return false;
    const Ref<Rect> rect = object->GetComponent<Rect>();
    return rect && rect->ScreenBox().Meets({{0, 0}, {Screen::WIDTH, Screen::Height()}});
}

std::string Finger::Obstacle(const Ref<Object>& object, glm::vec2* at) {
    const Ref<Rect> rect = object->GetComponent<Rect>();
    if (!rect) return "is no widget";
    if (!object->Active()) return "is not there";
    Layout::Frame();
    if (!IsSeen(object)) return "is not seen";
    if (const std::string reason = WhyDisabled(object); !reason.empty()) return reason;
    std::string reason = "is outside the screen";
    const Box screen{{0, 0}, {Screen::WIDTH, Screen::Height()}}, box = rect->ScreenBox();
    for (const glm::vec2& part :
         {glm::vec2(0.5f), glm::vec2(0.5f, 0.2f), glm::vec2(0.5f, 0.8f), glm::vec2(0.2f, 0.5f), glm::vec2(0.8f, 0.5f)}) {
        const glm::vec2 point = glm::mix(box.min, box.max, part);
        if (!screen.Contains(point)) continue;
        if (!Touches::IsReachable(*object, point)) {  // what lies there instead may be a page that it belongs to
            reason = "is scrolled out of view";
            continue;
        }
        const Ref<Object> hit = Touches::Hit(point);
        if (hit && (hit->IsUnder(object) || object->IsUnder(hit))) {
            if (at) *at = point;
            return "";
        }
        reason = hit ? "is covered by \"" + hit->Path() + "\"" : "takes no finger";
    }
    return reason;
}

// As a player, who has to see what a tap will buy.
void Finger::Press(std::string_view name) {
    constexpr double PATIENCE = 3;  // seconds
    const auto takesPress = [&] {
        const glm::vec2 at = Reach(name).second;
        const Ref<Object> handler = Touches::HandlerAt(Touches::Hit(at));
        const Ref<Button> button = handler ? handler->GetComponent<Button>() : nullptr;
        return !button || button->TakesPress(Time::real, at);
    };
    World::RunUntil(takesPress, PATIENCE);
    const glm::vec2 at = Reach(name).second;
    Input::TellPointerDown(0, at);
    Input::TellPointerUp(0, at);
    World::Frame();
}

void Finger::Hold(std::string_view name, double seconds) {
    const glm::vec2 at = Reach(name).second;
    Input::TellPointerDown(0, at);
    World::Run(seconds);
    Input::TellPointerUp(0, at);
    World::Frame();
}

void Finger::Drag(std::string_view name, const glm::vec2& by, double seconds) {
    const glm::vec2 from = Reach(name).second;
    Input::TellPointerDown(0, from);
    World::Frame();
    const int steps = std::max(static_cast<int>(std::lround(seconds / Time::STEP)), 1);
    for (int step = 1; step <= steps; ++step) {
        Input::TellPointerMove(0, from + by * (static_cast<float>(step) / static_cast<float>(steps)));
        World::Frame();
    }
    Input::TellPointerUp(0, from + by);
    World::Frame();
}

void Finger::Type(std::string_view name, const std::string& text) {
    const Ref<Object> object = Reach(name).first;
    const Ref<TextField> field = object->GetComponentInChildren<TextField>();
    if (!field) throw std::runtime_error("\"" + std::string(name) + "\" is no text field");
    Press(name);
    while (field && field->HasFocus() && !field->text.empty()) {
        field->MoveCursor(static_cast<int>(field->text.size()));
        field->Erase();
    }
    Input::TellText(text);
    World::Frame();
    if (field) field->EndFocus();
}

std::string Finger::Read(std::string_view name) {
    const std::vector<Ref<Object>> candidates = AllNamed(name);
    if (candidates.empty()) throw std::runtime_error(Finger::WhyMissing(name));
    Ref<Object> object = candidates.front();
    for (const Ref<Object>& candidate : candidates)
        if (IsSeen(candidate)) {
            object = candidate;
            break;
        }
    return Read(object);
}

bool Finger::CanPress(std::string_view name) {
    return std::ranges::any_of(AllNamed(name), [](const Ref<Object>& candidate) { return Obstacle(candidate).empty(); });
}

std::vector<Ref<Object>> Finger::Pressable() {
    std::vector<Ref<Object>> found;
    for (int scene = 0; scene < SceneCount(); ++scene)
        for (Object* root : RootObjects(scene))
            for (const Ref<Rect>& rect : root->GetComponentsInChildren<Rect>(/*inactiveToo=*/false))
                if (Touches::HandlerAt(rect->object) == rect->object && Obstacle(rect->object).empty()) found.push_back(rect->object);
    return found;
}

std::string Finger::Read(const Ref<Object>& object) {
    for (const Ref<Widget>& widget : object->GetComponents<Widget>())
        if (const std::string read = widget->ReadOut(); !read.empty()) return read;
    for (const Ref<Text>& text : object->GetComponentsInChildren<Text>(false))
        if (!text->text.empty()) return text->Plain();
    return "";
}

void Finger::Stick(const glm::vec2& direction) { Input::TellStick(direction); }

void Finger::Pointer(std::string_view action, const glm::vec2& at) {
    if (action == "down") Input::TellPointerDown(0, at);
    else if (action == "move") Input::TellPointerMove(0, at);
    else if (action == "up") Input::TellPointerUp(0, at);
    else throw std::runtime_error("a pointer goes \"down\", \"move\" or \"up\", not \"" + std::string(action) + "\"");
    World::Frame();
}

void Finger::Key(std::string_view name) {
    const std::string_view key = name == "Back" ? "Escape" : name;
    Input::TellKey(key, true);
    Input::TellKey(key, false);
    World::Frame();
}

}  // namespace engine
