#include "services/Device.h"

#include <algorithm>
#include <cctype>

#include "engine/core/Log.h"
#include "engine/records/Files.h"
#include "services/Secrets.h"

namespace services {

namespace {
std::string deviceId;
std::string folderOfId;  // empty: somebody has set the id
bool isUnwritten = false;

// A damaged file's text would name no node of the server.
bool IsId(const std::string& text) {
    const auto isLetter = [](unsigned char letter) { return std::isalnum(letter) || letter == '-' || letter == '_'; };
    return !text.empty() && std::all_of(text.begin(), text.end(), isLetter);
}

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
    const std::string stored = engine::Files::Exists(path) ? engine::Files::Read(path) : "";
    const bool isStored = IsId(stored);
    if (!isKnown) deviceId = isStored ? stored : RandomText(32);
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
