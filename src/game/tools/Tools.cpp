// The developers' tools that others ask for, until they are built.
#include "game/progression/RedeemCodeData.h"
#include "game/tools/RedeemCodeUploadManager.h"
#include "game/tools/TestSceneMain.h"
#include "services/Services.h"

namespace game {

static const ComponentType& testScene = ComponentType::Register<TestSceneMain>("TestSceneMain");

void TestSceneMain::OnCreate() { instance = this; }
void TestSceneMain::Describe(Fields& f) {
    Component::Describe(f);
    f("enemyStartingLevel", enemyStartingLevel);
    f("heroStartingLevel", heroStartingLevel);
    f("minionStartingLevel", minionStartingLevel);
}

void RedeemCodeUploadManager::UploadCode(const std::string& path, const RedeemCodeData& data) {
    Value record;
    Fields::Writer(record).Write(data);
    services::Get().database->Write(path, std::move(record));
}

} // namespace game
