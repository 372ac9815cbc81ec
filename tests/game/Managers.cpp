#include "game/Managers.h"

#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/device/NotificationManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shop/purchases/IAPManager.h"

namespace game {

Managers::Managers() {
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

}  // namespace game
