#pragma once

#include "game/Prelude.h"

namespace game {

// Called by a manager's OnCreate: makes it the one instance, which outlives its scene. False: there is one already,
// and this copy is destroyed.
template <class T> bool BecomeOnlyInstance(T& manager) {
    if (T::instance) {
        Destroy(manager.object);
        return false;
    }
    T::instance = &manager;
    KeepAcrossScenes(manager.object);
    return true;
}

}  // namespace game
