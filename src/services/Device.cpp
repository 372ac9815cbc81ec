#include "services/Device.h"

#include "engine/records/Files.h"
#include "services/Secrets.h"

namespace services {

namespace {
std::string deviceId;
std::string folderOfId;
}  // namespace

const std::string& Device::Id() {
    const std::string& folder = engine::Files::DataFolder();
    if (!deviceId.empty() && (folderOfId.empty() || folderOfId == folder)) return deviceId;
    const std::string path = folder + "/device";
    if (!engine::Files::Exists(path)) engine::Files::Write(path, RandomText(32));
    deviceId = engine::Files::Read(path);
    folderOfId = folder;
    return deviceId;
}

void Device::SetId(std::string id) {
    deviceId = std::move(id);
    folderOfId.clear();
}

}  // namespace services
