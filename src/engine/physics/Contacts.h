#pragma once

#include <cstdint>

#include "engine/core/Object.h"
#include "engine/physics/Collider.h"

namespace engine {

// Two colliders that touch.
struct Contact {
    struct Side {
        Ref<Collider> collider;
        Ref<Object> bodyObject;  // that hears of it, too; none when it is the collider's own
        bool told = false;       // of the enter; an exit is owed
    };
    Side sides[2];
    bool trigger = false;
    bool silent = false;  // both are fixed, or belong to one unit: nobody hears of it
    bool over = false;
    bool telling = false;  // of the enter, right now
    std::uint64_t seen = 0;

    Side& Of(const Collider& collider) { return sides[sides[0].collider == &collider ? 0 : 1]; }
    bool Dead() const { return !sides[0].collider || !sides[1].collider; }
};

// Tells components whom they touch. Used by the physics alone.
class Contacts {
public:
    static void Step();
    static void EndAll(Collider& collider);  // it is switched off
};

}  // namespace engine
