#pragma once

#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/device/NotificationManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shop/purchases/IAPManager.h"

namespace game {

// The managers that the first scene makes and the game's code uses unguarded, with a new player's save.
// The first line of a test, or the first member of its fixture: `Managers managers;`.
struct Managers {
    Managers() {
        PlayerSaveDataManager::data = std::make_shared<PlayerSaveData>();
        Make<FirebaseLoginManager>();
        Make<SceneController>();
        Make<GameManager>();
        Make<NotificationManager>();
        Make<DebugLogDisplayer>();
        Make<PlayerSaveDataManager>();
        Make<MapLevelSetting>();
        Make<IAPManager>();
    }

    // Also for those that the start-up makes later: Managers::Make<PartyManager>().
    template <class T> static Ref<T> Make() { return T::instance ? T::instance : Object::Create("manager")->AddComponent<T>(); }
};

}  // namespace game
