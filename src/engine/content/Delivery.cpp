#include <algorithm>
#include <filesystem>
#include <set>

#include "engine/content/Content.h"
#include "engine/content/Library.h"
#include "engine/core/World.h"
#include "engine/records/Files.h"

namespace engine {

namespace {
namespace fs = std::filesystem;

constexpr std::int64_t BYTES_A_FRAME = 1 << 20;
constexpr int FILES_A_FRAME = 8;

struct Job {
    std::shared_ptr<Content::Download> download;
    std::vector<ContentFile> files;  // that are missing
    bool fetch = false;              // false: only their size was asked
    std::size_t next = 0;
    std::int64_t arrived = 0;  // bytes
};
std::vector<Job> jobs;

std::string CacheFolder() { return Files::DataFolder() + "/downloads"; }
std::string CachedPath(const ContentFile& file) { return CacheFolder() + "/" + file.labels.front() + "/" + file.hash; }

std::shared_ptr<Content::Download> Ask(const std::vector<std::string>& labels, bool fetch) {
    Job job{std::make_shared<Content::Download>(), {}, fetch};
    for (const ContentFile& file : Library::List().Files()) {
        const bool bears = std::any_of(labels.begin(), labels.end(), [&](const std::string& label) {
            return std::count(file.labels.begin(), file.labels.end(), label) > 0;
        });
        if (!bears || !Library::PathOf(file).empty()) continue;
        job.download->bytes += file.size;
        job.files.push_back(file);
    }
    jobs.push_back(job);
    return job.download;
}

// A server of another version has other files. Then the game's own do, if it has them.
void Fetch(const ContentFile& file) {
    if (!Content::deliveryTrouble.empty()) throw std::runtime_error(Content::deliveryTrouble);
    const char* trouble = " isn't on the server";
    for (const std::string& folder : {Content::remoteFolder, Content::Folder()}) {
        const std::string path = folder + "/" + file.path;
        if (folder.empty() || !Files::Exists(path)) continue;
        if (const std::string bytes = Files::Read(path); HashOf(bytes) == file.hash) return Files::Write(CachedPath(file), bytes);
        trouble = " arrived damaged";
    }
    throw std::runtime_error(file.path + trouble);
}

void Advance(Job& job) {
    std::int64_t bytes = 0;
    for (int count = 0; job.fetch && job.next < job.files.size() && count < FILES_A_FRAME && bytes < BYTES_A_FRAME; ++count) {
        const ContentFile& file = job.files[job.next++];
        Fetch(file);
        bytes += file.size;
    }
    job.arrived += bytes;
    job.download->progress =
        job.download->bytes > 0 ? static_cast<float>(static_cast<double>(job.arrived) / static_cast<double>(job.download->bytes)) : 1;
    job.download->done = !job.fetch || job.next == job.files.size();
}

void AdvanceAll() {
    for (Job& job : jobs) {
        try {
            Advance(job);
        } catch (const std::exception& error) {
            job.download->error = error.what();
            job.download->done = true;
        }
    }
    std::erase_if(jobs, [](const Job& job) { return job.download->done; });
}

const FrameHook advancing(Stage::Answers, -10, &AdvanceAll);
const FrameHook ending(Stage::Shutdown, 0, [] { jobs.clear(); });
}  // namespace

std::string Library::PathOf(const ContentFile& file) {
    if (!file.remote || Content::allDelivered) return Content::Folder() + "/" + file.path;
    const std::string cached = CachedPath(file);
    std::error_code missing;
    const bool isWhole = fs::file_size(cached, missing) == static_cast<std::uintmax_t>(file.size);
    return isWhole ? cached : std::string();  // what was cut off is downloaded again
}

std::shared_ptr<Content::Download> Content::AskMissingBytes(const std::vector<std::string>& labels) { return Ask(labels, false); }
std::shared_ptr<Content::Download> Content::FetchLabel(const std::string& label) { return Ask({label}, true); }

std::vector<std::string> Content::CachedVersions(const std::string& label) {
    std::vector<std::string> versions;
    std::error_code missing;
    for (const auto& entry : fs::directory_iterator(fs::path(CacheFolder()) / fs::path(label).filename(), missing))
        versions.push_back(entry.path().filename().string());
    std::sort(versions.begin(), versions.end());
    return versions;
}

void Content::DeleteCached(const std::string& label, const std::string& version) {
    const std::vector<std::string> known = CachedVersions(label);
    if (std::count(known.begin(), known.end(), version)) Files::Remove(CacheFolder() + "/" + label + "/" + version);
}

void Content::DeleteUnlisted() {
    std::set<fs::path> listed;
    for (const ContentFile& file : Library::List().Files())
        if (file.remote) listed.insert(fs::path(CachedPath(file)));
    std::error_code missing;
    std::vector<fs::path> old;
    for (const auto& entry : fs::recursive_directory_iterator(CacheFolder(), missing))
        if (entry.is_regular_file() && !listed.contains(entry.path())) old.push_back(entry.path());
    for (const fs::path& path : old) Files::Remove(path.string());
}

}  // namespace engine
