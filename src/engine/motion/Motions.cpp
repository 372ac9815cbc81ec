#include "engine/motion/Motions.h"

#include <algorithm>

#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"

namespace engine {

namespace {
std::vector<ClipPlayer*> players;
std::vector<Animator*> animators;

template <class T> void Insert(std::vector<T*>& all, T& added) {  // by creation
    const auto after =
        std::upper_bound(all.begin(), all.end(), &added, [](T* a, T* b) { return a->identity->number < b->identity->number; });
    all.insert(after, &added);
}

template <class T, class F> void Each(const std::vector<T*>& all, F advance) {
    static std::vector<T*> now;  // memory goes at the frame's end at the earliest
    now = all;
    for (T* one : now)
        if (one->IsActive()) World::Try(one->object, [&] { advance(*one, one->realTime ? Time::STEP : static_cast<double>(Time::delta)); });
}

const FrameHook clips(Stage::Animation, 10, &Motions::AdvancePlayers);
const FrameHook states(Stage::Animation, 20, &Motions::AdvanceAnimators);
}  // namespace

void Motions::Add(ClipPlayer& player) { Insert(players, player); }
void Motions::Remove(ClipPlayer& player) { std::erase(players, &player); }
void Motions::Add(Animator& animator) { Insert(animators, animator); }
void Motions::Remove(Animator& animator) { std::erase(animators, &animator); }

void Motions::AdvancePlayers() {
    Each(players, [](ClipPlayer& player, double delta) { player.Advance(delta); });
}

void Motions::AdvanceAnimators() {
    Each(animators, [](Animator& animator, double delta) { animator.Advance(delta); });
}

void Motions::Tell(const Ref<Object>& object, const Clip::Event& event) {
    if (!object) return;
    bool heard = false;
    for (Component* component : std::vector<Component*>(object->Components()))
        if (component->IsAlive()) World::Try(object, [&] { heard = CallByName(component, event.call, event.argument) || heard; });
    if (!heard) Log::Fault("nothing on " + object->Path() + " hears the clip's " + event.call);
}

}  // namespace engine
