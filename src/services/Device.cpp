#include "services/Device.h"

#include "engine/core/Log.h"
#include "engine/records/Files.h"
#include "services/Secrets.h"

namespace services {

namespace {
std::string deviceId;
std::string folderOfId;  // empty: somebody has set the id
bool isUnwritten = false;

bool Keep(const std::string& path) {
    try {
        engine::Files::Write(path, deviceId);
        return true;
    } catch (const std::exception& error) {
        engine::Log::Error(error.what());
        return false;
    }
}
}  // namespace

// On a full disk the game goes on with a new id, which is written as soon as that works.
const std::string& Device::Id() {
    const std::string& folder = engine::Files::DataFolder();
    const bool isKnown = !deviceId.empty() && (folderOfId.empty() || folderOfId == folder);
    if (isKnown && !isUnwritten) return deviceId;
    const std::string path = folder + "/device";
    const bool isStored = engine::Files::Exists(path);
    if (!isKnown) deviceId = isStored ? engine::Files::Read(path) : RandomText(32);
    folderOfId = folder;
    isUnwritten = !isStored && !Keep(path);
    return deviceId;
}

void Device::SetId(std::string id) {
    deviceId = std::move(id);
    folderOfId.clear();
    isUnwritten = false;
}

}  // namespace services
