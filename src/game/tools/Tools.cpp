// The developers' tools that others ask for, until they are built.
#include "game/NotBuilt.h"
#include "game/tools/RedeemCodeUploadManager.h"
#include "game/tools/TestSceneMain.h"

namespace game {

static const ComponentType& testScene = ComponentType::Register<TestSceneMain>("TestSceneMain");

void TestSceneMain::OnCreate() { instance = this; }
void TestSceneMain::Describe(Fields& f) {
    Component::Describe(f);
    f("enemyStartingLevel", enemyStartingLevel);
    f("heroStartingLevel", heroStartingLevel);
    f("minionStartingLevel", minionStartingLevel);
}

void RedeemCodeUploadManager::UploadCode(const std::string&, const RedeemCodeData&) { NotBuilt("RedeemCodeUploadManager.UploadCode"); }

} // namespace game
