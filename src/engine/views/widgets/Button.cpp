#include "engine/views/widgets/Button.h"

#include "engine/Engine.h"
#include "engine/views/painting/Theme.h"
#include "engine/views/widgets/Deliberate.h"
#include "engine/views/widgets/Group.h"
#include "engine/views/widgets/Text.h"

namespace engine {

namespace {
REGISTER(Button);

// The click that was taken last.
struct {
    std::string name;  // of the button's object
    glm::vec2 place{0};
    double time = -1;  // Time::real
} lastClick;
const FrameHook forget(Stage::Shutdown, 0, [] { lastClick = {}; });

// Buttons of one name do the same, such as the next row's "Take" or the next card's "OK": whoever taps quickly means them all.
bool IsMeantForAnother(const std::string& name, double begun, const glm::vec2& at) {
    constexpr double DOUBLE_CLICK = 0.4;  // seconds between the two
    constexpr float SAME_PLACE = 40;      // units
    return name != lastClick.name && begun < lastClick.time + DOUBLE_CLICK && glm::distance(at, lastClick.place) < SAME_PLACE;
}
}  // namespace

void Button::OnCreate() {
    Image::OnCreate();
    if (!text.empty() || !term.empty()) {
        const Ref<Text> label = MakeLabel();
        if (!term.empty()) label->SetTerm(term);
        else label->text = text;
    }
}

Ref<Text> Button::MakeLabel() {
    if (const Ref<Object> known = object->Child("Text")) return known->GetComponent<Text>();
    const Ref<Text> label = Object::Create("Text", object)->AddComponent<Text>();
    const BoxStyle& box = Theme::BoxOf(style);
    label->style = !textStyle.empty() ? textStyle : box.text;
    label->rect->SetAnchor("fill");
    label->rect->SetMargin(box.padding);
    label->shrinkTo = 16;
    label->solid = false;
    return label;
}

Ref<Text> Button::Label() const {
    const Ref<Object> own = object->Child("Text");
    return own ? own->GetComponent<Text>() : object->GetComponentInChildren<Text>();
}

void Button::SetText(const std::string& next) {
    const Ref<Text> label = Label();
    (label ? label : MakeLabel())->text = next;
}

bool Button::IsInteractable() const {
    if (!interactable || !IsActive()) return false;
    for (Ref<Object> at = object; at; at = at->Parent())
        if (const Ref<Group> group = at->GetComponent<Group>(); group && !(group->interactable && group->input)) return false;
    return true;
}

void Button::SetPressed(bool value) {
    if (std::exchange(pressed, value) != value) pressChanged = Time::real;
}

bool Button::TakesPress(double begun, const std::optional<glm::vec2>& at) const {
    const Ref<Deliberate> deliberate = GetComponent<Deliberate>();
    return IsInteractable() && (!deliberate || deliberate->WasSeen(begun)) && !(at && IsMeantForAnother(object->name, begun, *at));
}

void Button::OnPointerDown(const Pointer& pointer) {
    fingers.insert(pointer.finger);
    SetPressed(TakesPress(pointer.pressedSince, pointer.pressedAt));
}

void Button::OnPointerUp(const Pointer&) { SetPressed(false); }
void Button::OnPointerLeave(const Pointer&) { SetPressed(false); }
void Button::OnDisable() { SetPressed(false); }

// Of two fingers on it the first to let go counts: the other began when it still said something else, such as a lower price.
void Button::OnPointerClick(const Pointer& pointer) {
    if (!fingers.contains(pointer.finger) || !TakesPress(pointer.pressedSince, pointer.pressedAt)) return;
    lastClick = {object->name, pointer.pressedAt, Time::real};
    Press();
}

void Button::Press() {
    if (!TakesPress(Time::real)) return;
    fingers.clear();  // who lets go of one that has repeated presses it no more
    anyClick.Invoke(this);
    Clicked();
}

void Button::Clicked() { click.Invoke(); }

glm::vec2 Button::NaturalSize(float width) {
    const BoxStyle& box = Theme::BoxOf(style);
    glm::vec2 size = Image::NaturalSize(width);
    const glm::vec2 edges{box.padding.x + box.padding.z, box.padding.y + box.padding.w};
    if (const Ref<Text> label = Label()) size = glm::max(size, label->NaturalSize(Rect::AUTO) + edges);
    return size;
}

std::string Button::ReadOut() {
    const Ref<Text> label = Label();
    return label ? label->Plain() : Image::ReadOut();
}

void Button::Describe(Fields& f) {
    FIELDS(text);
    Image::Describe(f);
    FIELDS(term, textStyle, interactable, click);
    CALLS(Press);
}

}  // namespace engine
