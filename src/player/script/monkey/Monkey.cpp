// `monkey SECONDS [TROUBLE [home]]`: plays without any sense, and watches for what must never happen.
#include <deque>
#include <map>
#include <stdexcept>

#include "engine/content/Content.h"
#include "engine/drawing/Screen.h"
#include "engine/text/Numbers.h"
#include "engine/views/input/Finger.h"
#include "engine/views/widgets/TextField.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "player/script/Script.h"
#include "player/script/fight/Fight.h"
#include "player/script/monkey/Hands.h"
#include "player/script/monkey/Home.h"
#include "player/script/monkey/Soundness.h"
#include "services/Conditions.h"

namespace script {

using namespace game;

namespace {

class Monkey {
public:
    // Its own chance follows from the game's, so that a seed still decides all.
    explicit Monkey(float trouble) : trouble(trouble), chance(static_cast<std::uint64_t>(Random::Range(0, 1 << 30))) {}

    void Play(double seconds) {
        for (const double end = Time::real + seconds; Time::real < end && GoesOn();) {
            if (Happens(trouble * 0.04f)) MakeTrouble();
            else if (Happens(0.03f)) Calm();
            Step();
            WatchTime();
        }
        Calm();
    }

    // From wherever it has come to, there is a way back to the title's map, where nothing is left blocked or locked.
    void FindHome() {
        constexpr double PATIENCE = 1500;  // seconds; a run may have to be played to its end
        for (const double end = Time::real + PATIENCE; GoesOn() && !(SceneController::instance && IsHome());) {
            if (Time::real > end) throw std::runtime_error("it finds no way back to the title's map");
            if (IsMapInFront() && WouldBackKeyQuit()) Do("run 5");  // all that holds it now lets go by itself, or never
            else if (Finger::CanPress("WorldTab") && WouldBackKeyQuit() && Happens(0.5f)) Do("press WorldTab"), Do("run 1");
            else if (IsInFight() && Happens(0.9f)) Note("fight"), FightFor(60, /*care=*/0.3f);
            else if (TitleViewMenuManager::instance && Happens(0.7f)) PressBack(), Do("run 0.5");
            else Step();
        }
    }

    void Report() const {
        Print("The last that the monkey did:");
        for (const std::string& deed : deeds) Print("    " + deed);
        Print("What can be pressed now:");
        Obey("widgets");
    }

private:
    static bool GoesOn() { return !World::quitting && !HasFaulted(); }
    static bool IsInFight() { return GameManager::instance && GameManager::IsPlaying() && Time::scale > 0; }  // a pause only stops the time
    bool Happens(float share) { return chance.NextReal() < share; }
    template <class T> T OneOf(std::initializer_list<T> choices) { return choices.begin()[chance.NextWhole(0, std::ssize(choices))]; }

    void Note(const std::string& deed) {
        constexpr std::size_t REMEMBERED = 60;
        deeds.push_back(ToText(Time::real, "0.00") + "  " + deed);
        if (deeds.size() > REMEMBERED) deeds.pop_front();
    }
    void Do(const std::string& command) {
        if (World::quitting) return;
        if (!command.starts_with("run ")) Note(command);
        Obey(command);
    }

    // Whatever stops a run, a menu or a choice, random play gets out of it.
    void WatchTime() {
        constexpr double PATIENCE = 300;  // seconds
        const bool stands = GameManager::instance && GameManager::IsPlaying() && Time::scale == 0;
        if (!stands) timeWent = Time::real;
        if (Time::real > timeWent + PATIENCE) throw std::runtime_error("the time of the run stands for good");
    }

    // --- The finger ---

    void Step() {
        if (IsInFight() && Happens(0.8f)) return FightOn();
        if (Finger::CanPress("PlayButton") && Happens(0.1f)) return Do("press PlayButton");
        const std::vector<Ref<Object>> widgets = AwaitWidgets();
        if (widgets.empty()) return;
        if (Happens(0.1f)) PressBack();
        else if (Happens(0.03f)) Tap({chance.NextReal() * Screen::WIDTH, chance.NextReal() * Screen::Height()}, "anywhere");
        else if (Happens(0.03f)) Note("three fingers"), TapWithBothHands(OneOf({0.5, 2.0}), chance);
        else Use(Choose(widgets));
        Do(std::string("run ") + OneOf({"0.02", "0.02", "0.1", "0.3", "0.3", "0.6", "1.5"}));
        if (const std::string flaw = PlayerSaveDataManager::data && Happens(0.3f) ? FlawOf(Save()) : ""; !flaw.empty())
            throw std::runtime_error("the save is unsound: " + flaw);
    }

    void FightOn() {
        if (Happens(0.4f)) {
            Note("both hands");
            return PlayWithBothHands(OneOf({1.0, 4.0}), chance);
        }
        Note("fight");
        FightFor(OneOf({0.5, 3.0, 15.0}), /*care=*/0.3f);
    }

    // A screen may leave the player nothing to do for a while, but not once all is well again.
    std::vector<Ref<Object>> AwaitWidgets() {
        constexpr double CALM_AFTER = 8, PATIENCE = 60;  // seconds
        for (const double start = Time::real; GoesOn(); World::Run(0.1)) {
            if (std::vector<Ref<Object>> widgets = Finger::Pressable(); !widgets.empty()) return widgets;
            if (Time::real > start + CALM_AFTER) Calm();
            if (Time::real > start + PATIENCE) throw std::runtime_error("the screen has no way on");
        }
        return {};
    }

    // The less often a kind of widget was used the likelier it is, which leads into the corners.
    Ref<Object> Choose(const std::vector<Ref<Object>>& widgets) {
        Ref<Object> chosen;
        float total = 0;
        for (const Ref<Object>& widget : widgets) {
            const float weight = 1 / (1.f + static_cast<float>(uses[widget->Path()]));
            total += weight;
            if (chance.NextReal() * total <= weight) chosen = widget;
        }
        ++uses[chosen->Path()];
        return chosen;
    }

    void Use(const Ref<Object>& widget) {
        const std::string path = widget->Path();
        glm::vec2 at{0};
        Finger::Obstacle(widget, &at);
        if (widget->GetComponent<TextField>()) return Type(path);
        if (Happens(0.07f)) return Stroke(at, glm::vec2(0), OneOf({0.4, 1.5}), path);
        if (Happens(0.07f)) return Stroke(at, OneOf<glm::vec2>({{0, 600}, {0, -600}, {500, 0}, {-500, 0}}), 0.2, path);
        Tap(at, path);
        if (Happens(0.2f)) Tap(at, "the same again");
    }

    void Tap(const glm::vec2& at, const std::string& what) {
        Note("tap " + what);
        Finger::Pointer("down", at);
        Finger::Pointer("up", at);
    }

    void Stroke(const glm::vec2& from, const glm::vec2& by, double seconds, const std::string& what) {
        Note((by == glm::vec2(0) ? "hold " : "drag ") + what);
        Finger::Pointer("down", from);
        const int steps = static_cast<int>(seconds / Time::STEP);
        for (int step = 1; step <= steps; ++step)
            Finger::Pointer("move", from + by * (static_cast<float>(step) / static_cast<float>(steps)));
        Finger::Pointer("up", from + by);
    }

    void Type(const std::string& path) {
        const std::string text = OneOf({"", " ", "Pip", "pip@example.org", "-1", "99999999999999999999", "../a.b#$[c]", "<b>{0}",
                                        "灯笼之夜", "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW"});
        Note("type " + path + " " + text);
        Finger::Type(path, text);
    }

    void PressBack() {
        constexpr double SECOND_PRESS = 3;  // seconds within which it would end the game
        if (SceneController::instance->backActions.size() <= 1 || WouldBackKeyQuit()) {
            if (Time::now < lastAskedToQuit + SECOND_PRESS && Time::now >= lastAskedToQuit) return;
            lastAskedToQuit = Time::now;
        }
        Do("key Back");
    }

    // --- The world around it ---

    void MakeTrouble() {
        isCalm = false;
        if (Happens(0.15f)) return StayAway();
        Do(OneOf({"set delay 0.5", "set delay 4", "set delay 12", "set failureShare 0.3", "set fail Read", "set fail Write",
                  "set offline true", "set load-delay 0.3", "set load-delay 2", "set purchase fail", "set advert none", "set advert fail",
                  "set advert late"}));
    }

    void StayAway() {
        Do("app blur");
        Do("app pause");
        Do("set clock " + DateTime::UtcNow().AddSeconds(OneOf({5, 3'600, 30'000, 90'000, 700'000})).Format("yyyy-MM-ddTHH:mm:ss"));
        Do("app resume");
        Do("app focus");
    }

    void Calm() {
        if (std::exchange(isCalm, true)) return;
        Note("all is well again");
        services::Conditions::Reset();
        Content::delay = 0;
    }

    float trouble;  // 0 to 1
    Random chance;
    bool isCalm = true;
    double lastAskedToQuit = -100;
    double timeWent = Time::real;     // real time at which a run last moved
    std::map<std::string, int> uses;  // by path
    std::deque<std::string> deeds;
};

void LetLoose(Words& words) {
    const float seconds = words.Number("the time");
    Monkey monkey(words.Empty() ? 0 : words.Number("the trouble"));
    const bool goesHome = !words.Empty();
    if (goesHome && words.Next("home") != "home") throw std::runtime_error("after the trouble only \"home\" may stand");
    try {
        monkey.Play(seconds);
        if (goesHome) monkey.FindHome();
    } catch (const std::runtime_error&) {
        monkey.Report();
        throw;
    }
    if (HasFaulted()) monkey.Report();
}

const Command monkey("monkey", &LetLoose);
}  // namespace

}  // namespace script
