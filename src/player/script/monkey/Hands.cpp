#include "player/script/monkey/Hands.h"

#include <stdexcept>

#include "engine/Engine.h"
#include "engine/drawing/Screen.h"
#include "engine/views/Views.h"
#include "engine/views/input/Finger.h"
#include "engine/views/input/Input.h"
#include "game/combat/units/Character.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "player/script/Script.h"

namespace script {

using namespace game;

namespace {

class Hands {
public:
    Hands(Random& chance, bool hasKeys) : chance(chance) {
        if (!hasKeys) keys.clear();
    }

    void Play(double seconds) {
        for (const double end = Time::real + seconds; Time::real < end && !World::quitting && !HasFaulted();) {
            for (std::size_t finger = 0; finger < places.size(); ++finger) MoveFinger(static_cast<int>(finger), places[finger]);
            for (auto& [key, isDown] : keys)
                if (Happens(isDown ? 0.1f : 0.01f)) Input::TellKey(key, isDown = !isDown);
            World::Frame();
            WatchSkill();
        }
        Lift();
    }

private:
    bool Happens(float share) { return chance.NextReal() < share; }

    // As often on the field as on something to press.
    glm::vec2 Somewhere() {
        const std::vector<Ref<Object>> widgets = Happens(0.5f) ? Finger::Pressable() : std::vector<Ref<Object>>();
        if (widgets.empty()) return {chance.NextReal() * Screen::WIDTH, chance.NextReal() * Screen::Height()};
        return widgets[static_cast<std::size_t>(chance.NextWhole(0, static_cast<int>(widgets.size())))]
            ->GetComponent<Rect>()
            ->ScreenBox()
            .Centre();
    }

    void MoveFinger(int finger, std::optional<glm::vec2>& place) {
        constexpr float STEP = 60;  // units in a frame, at most
        if (!place) {
            if (!Happens(0.04f)) return;
            place = Somewhere();
            Input::TellPointerDown(finger, *place);
        } else if (Happens(0.06f)) {
            Input::TellPointerUp(finger, *place);
            place.reset();
        } else if (Happens(0.3f)) {
            *place += STEP * (glm::vec2(chance.NextReal(), chance.NextReal()) * 2.f - 1.f);
            Input::TellPointerMove(finger, *place);
        }
    }

    void Lift() {
        for (std::size_t finger = 0; finger < places.size(); ++finger)
            if (places[finger]) Input::TellPointerUp(static_cast<int>(finger), *places[finger]);
        for (const auto& [key, isDown] : keys)
            if (isDown) Input::TellKey(key, false);
        World::Frame();
    }

    void WatchSkill() {
        constexpr double ANSWER = 0.5;  // seconds from the wish to the skill
        const Ref<Character> leader = InputController::Leader();
        if (!leader || !leader->skillSystem) return;
        const Joystick& stick = *InputController::instance->joyStick;
        if (stick.IsDown() || stick.WentUp() || Input::KeyHeld("Space") || Input::KeyDown("Space")) asked = Time::now;
        const bool isCasting = leader->skillSystem->isUsingSkill;
        if (isCasting && !wasCasting && Time::now > asked + ANSWER) throw std::runtime_error("a skill has begun that nobody asked for");
        wasCasting = isCasting;
    }

    Random& chance;
    std::array<std::optional<glm::vec2>, 3> places;  // of the fingers that are down
    std::map<std::string, bool> keys{{"A", false}, {"D", false}, {"Escape", false}, {"S", false}, {"Space", false}, {"W", false}};
    double asked = Time::now;  // game time of the last wish for a skill
    bool wasCasting = true;
};

}  // namespace

void PlayWithBothHands(double seconds, Random& chance) { Hands(chance, /*hasKeys=*/true).Play(seconds); }
void TapWithBothHands(double seconds, Random& chance) { Hands(chance, /*hasKeys=*/false).Play(seconds); }

}  // namespace script
