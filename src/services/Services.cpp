#include "services/Services.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/records/Files.h"
#include "services/Device.h"
#include "services/embedded/DeviceServices.h"
#include "services/embedded/desktop/EmbeddedNotifications.h"
#include "services/embedded/store/EmbeddedAdverts.h"
#include "services/embedded/store/EmbeddedStore.h"
#include "services/online/Line.h"
#include "services/online/OnlineAccounts.h"
#include "services/online/OnlineDatabase.h"
#include "services/online/OnlineFunctions.h"
#include "services/online/Way.h"
#include "services/server/Server.h"

namespace services {

namespace {
std::unique_ptr<Services> inUse;
OnlineDatabase* onlineDatabase = nullptr;  // of `inUse`, unless another took its place

std::unique_ptr<Services> MakeEmbedded() {
    auto made = std::make_unique<Services>();
    auto database = std::make_unique<OnlineDatabase>();
    onlineDatabase = database.get();
    made->database = std::move(database);
    made->accounts = std::make_unique<OnlineAccounts>();
    made->functions = std::make_unique<OnlineFunctions>();
    made->files = std::make_unique<OnlineFileStore>();
    made->analytics = std::make_unique<EmbeddedAnalytics>();
    made->social = std::make_unique<EmbeddedSocialNetwork>();
    made->notifications = std::make_unique<EmbeddedNotifications>();
    made->web = std::make_unique<SystemBrowser>();
    made->sharing = std::make_unique<PicturesFolder>();
    made->store = std::make_unique<EmbeddedStore>();
    made->adverts = std::make_unique<EmbeddedAdverts>();
    return made;
}

const engine::FrameHook listeners(engine::Stage::Answers, 5, [] {
    if (inUse && inUse->database.get() == onlineDatabase) onlineDatabase->TellListeners();
});
// After the line has finished, before the server closes.
const engine::FrameHook close(engine::Stage::Shutdown, 5, [] { inUse = nullptr; });
}  // namespace

Services& Get() {
    if (!inUse) inUse = MakeEmbedded();
    return *inUse;
}

void SetServerAddress(std::string address) { Way::address = std::move(address); }

bool IsServerAnother() { return Way::isAnother; }

void SetServerFolder(std::string folder) {
    const bool isOwn = folder == engine::Files::DataFolder() + "/server";
    Server::SetFolder(std::move(folder), isOwn, /*isInGame=*/true);
}

std::string FileProblem() {
    try {
        Device::Id();
        if (Way::address.empty()) Server::Get();
        else Way::Get();
    } catch (const Busy&) {  // it is there
    } catch (const std::exception& problem) {
        engine::Log::Error(problem.what());
        return problem.what();
    }
    return {};
}

}  // namespace services
