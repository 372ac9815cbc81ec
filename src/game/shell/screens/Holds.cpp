#include "game/shell/screens/Holds.h"

#include "engine/core/World.h"
#include "game/shell/scenes/SceneController.h"

namespace game {

struct HoldsInForce {
    using Kind = Hold::Kind;
    struct Entry {
        int number;
        Kind kind;
        Ref<Entity> owner;
        float speed;  // of the time
    };
    static inline std::vector<Entry> entries;
    static inline int lastNumber = 0;

    static void Apply(Kind kind) {
        if (kind == Kind::Time) {
            Time::scale = 1;
            for (const Entry& each : entries)
                if (each.kind == kind) Time::scale = std::min(Time::scale, each.speed);
        } else if (SceneController::instance) {  // none while the application ends
            SceneController::instance->backButtonDisable = static_cast<int>(std::ranges::count(entries, kind, &Entry::kind));
        }
    }
    template <class F> static void End(Kind kind, F isOver) {
        const auto goes = [&](const Entry& each) { return each.kind == kind && isOver(each); };
        if (std::erase_if(entries, goes) > 0) Apply(kind);
    }
    static void EndOrphans() {
        for (const Kind kind : {Kind::Time, Kind::BackKey}) End(kind, [](const Entry& each) { return !each.owner; });
    }
};

static const FrameHook endOrphans(Stage::FrameEnd, 0, &HoldsInForce::EndOrphans);
static const FrameHook endHolds(Stage::Shutdown, 0, [] { HoldsInForce::entries.clear(); });

void Hold::Take(const Ref<Entity>& owner, float speed) {
    std::erase_if(HoldsInForce::entries, [this](const HoldsInForce::Entry& each) { return each.number == number; });
    number = ++HoldsInForce::lastNumber;
    HoldsInForce::entries.push_back({number, kind, owner, speed});
    HoldsInForce::Apply(kind);
}

void Hold::Release() {
    HoldsInForce::End(kind, [this](const HoldsInForce::Entry& each) { return each.number == number; });
}

bool Hold::IsHeld() const {
    return std::ranges::any_of(HoldsInForce::entries,
                               [this](const HoldsInForce::Entry& each) { return each.number == number && each.owner; });
}

void Hold::EndAll(Kind kind) {
    HoldsInForce::End(kind, [](const HoldsInForce::Entry&) { return true; });
}

}  // namespace game
