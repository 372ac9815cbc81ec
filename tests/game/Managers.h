#pragma once

#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game {

// The managers that the first scene makes and the game's code uses unguarded, with a new player's save.
// The first line of a test, or the first member of its fixture: `Managers managers;`.
struct Managers {
    Managers();

    // Also for those that the start-up makes later: Managers::Make<PartyManager>().
    template <class T> static Ref<T> Make() { return T::instance ? T::instance : Object::Create("manager")->AddComponent<T>(); }
};

}  // namespace game
