#pragma once

#include "engine/records/Files.h"
#include "engine/text/DateTime.h"
#include "game/Managers.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "services/Ask.h"
#include "services/Conditions.h"
#include "services/Device.h"

namespace game {

// A game that is started as far as the account goes, on a device of its own.
struct StartedGame {
    Managers managers;
    Ref<FirebaseLoginManager> login = FirebaseLoginManager::instance;
    int settled = 0;  // times that the save was final

    // Uses the data folder that is set; the server lives in memory unless it has a folder.
    StartedGame() {
        for (const char* scene : {"LoadingScreen", "StartLoadingScene"}) Scene::Define(scene, [](Scene&) {});  // where a log-out leads
        login->Init([this] { ++settled; });
        World::Run(0.5);
    }
    void StartNewPlayer() {
        login->AnonymousLoginToFirebase();
        World::Run(0.5);
        ASSERT_EQ(settled, 1);
        Continue();
    }
    // What the start screen does with the save.
    void Continue() {
        login->SetUpDeviceSync();
        login->DataStructureUpdate();
        World::Run(1);
    }
};

inline std::string Online(const std::string& field) { return Read("User/" + FirebaseLoginManager::userID + "/" + field).Json(); }

}  // namespace game
