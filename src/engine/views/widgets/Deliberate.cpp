#include "engine/views/widgets/Deliberate.h"

#include "engine/Engine.h"
#include "engine/views/input/Touches.h"
#include "engine/views/widgets/Button.h"
#include "engine/views/widgets/ScrollView.h"

namespace engine {

namespace {
REGISTER(Deliberate);

// The button that was clicked last, if it takes presses at once; else empty. It may have gone by the time that something is paid.
std::string hasty;
double clickedAt = 0;  // Time::real
[[maybe_unused]] const int noteOfClicks = Button::anyClick.Add([](const Ref<Button>& button) {
    hasty = button->GetComponent<Deliberate>() ? std::string() : button->object->Path();
    clickedAt = Time::real;
});
}  // namespace

bool Deliberate::WasSeen(double when) const { return when - since > MOMENT - 1e-3; }

void Deliberate::BeginIn(double seconds) { since = Time::real + seconds; }

void Deliberate::OnEnable() { since = Time::real; }

void Deliberate::OnUpdate() {
    const Box box = object->GetComponent<Rect>()->ScreenBox();
    const glm::vec2 centre = box.Centre();
    glm::vec2 unscrolled = centre;
    for (Ref<Object> at = object->Parent(); at; at = at->Parent()) {
        const Ref<ScrollView> view = at->GetComponent<ScrollView>();
        if (!view) continue;
        if (!view->rect->Contains(centre)) return;  // the player has scrolled it away
        unscrolled -= view->content->Position();
    }
    const Ref<Object> hit = Touches::Hit(centre);
    const bool hasMoved = glm::any(glm::greaterThan(glm::abs(unscrolled - place), box.Size() / 2.f));
    if (hit && hit->IsUnder(object) && !hasMoved) return;
    since = std::max(since, Time::real);
    place = unscrolled;
}

void Deliberate::Expect(std::string_view price) {
    constexpr double ANSWER = 2;  // seconds; what is paid later has another cause
    if (!hasty.empty() && Time::real < clickedAt + ANSWER)
        Log::Fault(hasty + " takes " + std::string(price) + " at the first tap: it needs a Deliberate");
}

}  // namespace engine
