#include "engine/content/Library.h"

#include <algorithm>
#include <filesystem>
#include <optional>

#include "engine/content/Content.h"
#include "engine/content/TableFiles.h"
#include "engine/core/Log.h"
#include "engine/records/Files.h"

namespace engine {

namespace {
std::optional<Catalogue> catalogue;
std::string catalogueFolder;  // that it describes
std::unordered_map<std::string, std::shared_ptr<const Value>> parsed;

namespace fs = std::filesystem;

// Something was edited, added or removed since the build. A folder's time tells of the latter two.
bool IsOutdated(const std::string& catalogueFile, const std::string& folder) {
    const fs::file_time_type built = fs::last_write_time(catalogueFile);
    return std::ranges::any_of(fs::recursive_directory_iterator(folder),
                               [&](const auto& entry) { return entry.last_write_time() > built; });
}

// The build leaves the catalogue beside the program, a release in the content folder.
Catalogue ReadCatalogue(const std::string& folder) {
    std::string file = folder + "/catalogue.json";
    if (folder == Content::BuiltFolder()) {
        const std::string beside = Files::ProgramFolder() + "/catalogue.json";
        if (Files::Exists(beside) && !IsOutdated(beside, folder)) file = beside;
    }
    try {
        if (Files::Exists(file))
            if (Catalogue read = Catalogue::FromJson(Files::Read(file)); !read.Files().empty()) return read;
    } catch (const std::exception& error) {
        Log::Error(file + ": " + error.what());
    }
    return Catalogue::Scan(folder);
}
}  // namespace

const Catalogue& Library::List() {
    if (!catalogue || catalogueFolder != Content::Folder()) {
        Clear();
        catalogueFolder = Content::Folder();
        catalogue = ReadCatalogue(catalogueFolder);
    }
    return *catalogue;
}

std::shared_ptr<const Value> Library::Parsed(const ContentFile& file) {
    std::shared_ptr<const Value>& known = parsed[file.path];
    if (known) return known;
    try {
        const std::string path = PathOf(file);
        if (path.empty()) throw std::runtime_error("it was not downloaded yet");
        known = std::make_shared<const Value>(Value::Parse(Files::Read(path), true));
    } catch (const std::exception& error) {
        throw std::runtime_error("content/" + file.path + ": " + error.what());
    }
    return known;
}

const Value& Library::Entry(const ContentFile& file, const std::string& key, std::shared_ptr<const Value>& keeper) {
    keeper = Parsed(file);
    const Value* entries = keeper->Find("entries");
    return entries ? (*entries)[key] : *keeper;
}

void Library::FreeParsed() {
    parsed.clear();
    TableFiles::Forget();
}

void Library::Clear() {
    FreeParsed();
    ClearTemplates();
    catalogue.reset();
}

}  // namespace engine
