// The developers' tools that others ask for, until they are built.
#include "game/progression/gifts/RedeemCodeData.h"
#include "game/tools/RedeemCodeUploadManager.h"
#include "game/tools/TestSceneMain.h"
#include "services/Services.h"

namespace game {

REGISTER(TestSceneMain);

void TestSceneMain::OnCreate() { instance = this; }
void TestSceneMain::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(enemyStartingLevel, heroStartingLevel, minionStartingLevel);
}

void RedeemCodeUploadManager::UploadCode(const std::string& path, const RedeemCodeData& data) {
    Value record;
    Fields::Writer(record).Write(data);
    services::Get().database->Write(path, std::move(record));
}

}  // namespace game
