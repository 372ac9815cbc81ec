// `home`: closes whatever greets the player on the title.
#include "player/script/monkey/Home.h"

#include <algorithm>
#include <stdexcept>

#include "engine/views/input/Finger.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "player/script/Script.h"

namespace script {

using namespace game;

// Without stamina "Play" takes no tap.
bool IsMapInFront() { return Finger::CanPress("PlayButton") || Finger::CanPress("MapButton"); }

bool IsHome() {
    const SceneController& scenes = *SceneController::instance;
    return TitleViewMenuManager::instance && !scenes.IsChangingScene() && ReferenceAssets::instance->UIBlockCount() == 0 &&
           scenes.backButtonDisable == 0 && WouldBackKeyQuit() && IsMapInFront();
}

bool WouldBackKeyQuit() {
    const auto isLive = [](const SceneController::BackAction& entry) { return !entry.hasOwner || entry.owner; };
    return TitleViewMenuManager::instance && !RaidBossViewController::instance &&
           std::ranges::count_if(SceneController::instance->backActions, isLive) <= 1;
}

namespace {
void GoHome(Words&) {
    constexpr double LOOK = 0.25, QUIET = 1, PATIENCE = 40;  // seconds
    double disturbed = Time::real;
    for (const double end = Time::real + PATIENCE; Time::real < end; World::Run(LOOK)) {
        if (IsHome()) {
            if (Time::real >= disturbed + QUIET) return;  // or the next pop-up may be on its way
            continue;
        }
        disturbed = Time::real;
        if (!TitleViewMenuManager::instance) continue;
        if (!WouldBackKeyQuit()) Finger::Key("Back");
        else if (Finger::CanPress("GiveUpButton")) Finger::Press("GiveUpButton");  // of a run that waits
        else if (Finger::CanPress("WorldTab")) Finger::Press("WorldTab");
    }
    std::string open;
    for (const Ref<Object>& widget : Finger::Pressable()) open += "\n    " + widget->Path();
    throw std::runtime_error("the back key doesn't lead there. What can be pressed:" + open);
}

const Command home("home", &GoHome);
}  // namespace

}  // namespace script
