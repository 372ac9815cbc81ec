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

// Several cards ask for the same at once. The first one's answer is everybody's.
using Callback = std::function<void(const std::string&)>;
OrderedMap<std::string, std::vector<Callback>> askers;  // by what they have asked for

bool IsFirst(const std::string& what, Callback callback) {
    askers[what].push_back(std::move(callback));
    return askers[what].size() == 1;
}

void AnswerAll(const std::string& what, const std::string& answer) {
    for (const Callback& callback : std::exchange(askers[what], {})) callback(answer);
}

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
    const std::string node = "GameSetting";
    if (!IsFirst(node, [kind, callback = std::move(callback)](const std::string&) { callback(vidRefHolder.Get(kind)); })) return;
    services::Get().database->Read(node, [node](const Answer&, const Snapshot& settings) {
        Log::Info("getvideorefs fetched " + std::to_string(settings.Children().size()));
        for (const char* name : {"equip", "hero", "minion", "minionEquip"})
            if (const Snapshot video = settings.Child(name); video.Exists()) vidRefHolder[name] = video.Text();
        AnswerAll(node, "");
    });
}

void FirebaseUtility::DownloadVideo(const std::string& name, std::function<void(const std::string&)> callback) {
    const std::string file = name + ".m4v";
    const std::string known = DBLocal::Instance()->GetVideo(file, FOLDER);
    if (!known.empty()) {
        Log::Info("video exist in local db!" + known);
        return callback(known);
    }
    if (!IsFirst(file, std::move(callback))) return;
    const auto downloaded = [name, file](const Answer& answer, const std::string& bytes) {
        if (!answer || bytes.empty()) {  // an empty one would be kept for good
            Log::Info("FAILfailed DownloadVideo for " + name + "::" + answer.message);
            return AnswerAll(file, "");
        }
        Log::Info("DownloadVideo task complete:" + name);
        const Ref<DBLocal> store = DBLocal::Instance();
        store->SaveVideoByte(file, bytes, FOLDER);
        if (const std::string before = VersionBefore(name); !before.empty()) {
            Log::Info("delete  prevvid " + before + ".m4v");
            store->DeleteVideo(before + ".m4v", FOLDER);
        }
        AnswerAll(file, store->GetVideo(file, FOLDER));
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
    try {
        Files::Write(path, bytes);
        Log::Info("write to::: " + path + " with size " + std::to_string(bytes.size()));
    } catch (const std::exception& error) {  // there may be no room
        Log::Error(error.what());
    }
}

void DBLocal::DeleteVideo(const std::string& fileName, const std::string& folder) {
    Log::Info("DeleteVideo try delete " + fileName);
    const std::string path = PathOf(fileName, folder);
    if (path.empty() || !Files::Exists(path)) return;
    Files::Remove(path);
    Log::Info("DeleteVideo delete " + path);
}

}  // namespace game
