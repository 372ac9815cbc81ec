// Promotional videos: which one belongs to an offer, and their files.
#include "engine/records/Files.h"
#include "engine/text/Numbers.h"
#include "game/cloud/database/DBLocal.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

namespace {
constexpr std::int64_t MOST_BYTES = 9900000;
constexpr const char* FOLDER = "vid";
OrderedMap<std::string, std::string> vidRefHolder;  // names by kind

// Of version n of a video, the name of the one before; empty for the first.
std::string VersionBefore(const std::string& name) {
    const std::size_t mark = name.rfind('_');
    if (mark == std::string::npos) return {};
    const int version = ParseInt(name.substr(mark + 1)).value_or(0);
    return version > 1 ? name.substr(0, mark + 1) + std::to_string(version - 1) : std::string();
}

std::string PathOf(const std::string& fileName, const std::string& folder) {
    const bool isPlain = !fileName.empty() && fileName.find_first_of("/\\") == std::string::npos && fileName != "." && fileName != "..";
    if (!isPlain) return {};
    return Files::DataFolder() + "/" + (folder.empty() ? "" : folder + "/") + fileName;
}
}  // namespace

void FirebaseUtility::GetVideoRef(const std::string& kind, std::function<void(const std::string&)> callback) {
    if (vidRefHolder.contains(kind)) return callback(vidRefHolder[kind]);
    services::Get().database->Read("GameSetting", [kind, callback = std::move(callback)](const Answer&, const Snapshot& settings) {
        Log::Info("getvideorefs fetched " + std::to_string(settings.Children().size()));
        for (const char* name : {"equip", "hero", "minion", "minionEquip"})
            if (const Snapshot video = settings.Child(name); video.Exists()) vidRefHolder[name] = video.Text();
        callback(vidRefHolder.Get(kind));
    });
}

void FirebaseUtility::DownloadVideo(const std::string& name, std::function<void(const std::string&)> callback) {
    const std::string file = name + ".m4v";
    const std::string known = DBLocal::Instance()->GetVideo(file, FOLDER);
    if (!known.empty()) {
        Log::Info("video exist in local db!" + known);
        return callback(known);
    }
    const auto downloaded = [name, file, callback = std::move(callback)](const Answer& answer, const std::string& bytes) {
        if (!answer) {
            Log::Info("FAILfailed DownloadVideo for " + name + "::" + answer.message);
            return callback("");
        }
        Log::Info("DownloadVideo task complete:" + name);
        const Ref<DBLocal> store = DBLocal::Instance();
        store->SaveVideoByte(file, bytes, FOLDER);
        if (const std::string before = VersionBefore(name); !before.empty()) {
            Log::Info("delete  prevvid " + before + ".m4v");
            store->DeleteVideo(before + ".m4v", FOLDER);
        }
        callback(store->GetVideo(file, FOLDER));
    };
    services::Get().files->Get("Vid/" + file, MOST_BYTES, downloaded);
}

// --- The local files ---

REGISTER(DBLocal);

Ref<DBLocal> DBLocal::Instance() {
    if (!_instance) Object::Create("DBLocal")->AddComponent<DBLocal>();
    return _instance;
}

void DBLocal::OnCreate() {
    if (_instance) return Destroy(object);
    _instance = this;
    KeepAcrossScenes(object);
}

std::string DBLocal::GetVideo(const std::string& fileName, const std::string& folder) const {
    const std::string path = PathOf(fileName, folder);
    Log::Info("GetVideo check if exist at " + path);
    if (path.empty() || !Files::Exists(path)) return {};
    Log::Info("GetVideo file exists at " + path);
    return path;
}

void DBLocal::SaveVideoByte(const std::string& fileName, std::string_view bytes, const std::string& folder) {
    const std::string path = PathOf(fileName, folder);
    if (path.empty()) return Log::Warning("no video may be named " + fileName);
    Files::Write(path, bytes);
    Log::Info("write to::: " + path + " with size " + std::to_string(bytes.size()));
}

void DBLocal::DeleteVideo(const std::string& fileName, const std::string& folder) {
    Log::Info("DeleteVideo try delete " + fileName);
    const std::string path = PathOf(fileName, folder);
    if (path.empty() || !Files::Exists(path)) return;
    Files::Remove(path);
    Log::Info("DeleteVideo delete " + path);
}

}  // namespace game
