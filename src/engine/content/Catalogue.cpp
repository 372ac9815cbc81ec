#include "engine/content/Catalogue.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "engine/core/Log.h"
#include "engine/records/Fields.h"
#include "engine/records/Files.h"

namespace engine {

namespace {
namespace fs = std::filesystem;

// content/labels.json: a label's name and which files bear it.
struct Label {
    std::vector<std::string> files;  // beginnings of their paths
    bool remote = false;

    void Describe(Fields& f) { FIELDS(files, remote); }
};

std::vector<std::string> KeysIn(const ContentFile& file, const std::string& bytes) {
    if (file.Folder() == "texts" || file.Folder() == "tables") return {};  // their files are joined
    // Most files hold one entry; those are not parsed.
    if (file.IsJson() && bytes.find("\"entries\"") != std::string::npos) {
        const Value value = Value::Parse(bytes, true);
        if (const Value* entries = value.Find("entries"); entries && entries->IsObject()) {
            std::vector<std::string> keys;
            for (const auto& [key, entry] : entries->Fields()) keys.push_back(key);
            return keys;
        }
    }
    return {fs::path(file.path).stem().string()};
}
}  // namespace

std::string HashOf(std::string_view bytes) {
    std::uint64_t hash = 14695981039346656037u;
    for (const char byte : bytes) hash = (hash ^ static_cast<unsigned char>(byte)) * 1099511628211u;
    char text[17];
    std::snprintf(text, sizeof text, "%016llx", static_cast<unsigned long long>(hash));
    return text;
}

void Catalogue::Add(ContentFile file) {
    for (const std::string& key : file.keys) {
        if (const ContentFile* other = Find(file.Folder(), key))
            Log::Fault("content: " + file.path + " and " + other->path + " both hold " + key);
        byKey[key].push_back(files.size());
    }
    files.push_back(std::move(file));
}

Catalogue Catalogue::Scan(const std::string& folder) {
    OrderedMap<std::string, Label> labels;
    if (const std::string path = folder + "/labels.json"; engine::Files::Exists(path)) engine::FromJson(engine::Files::Read(path), labels);

    std::vector<std::string> paths;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) paths.push_back(fs::relative(entry.path(), folder).generic_string());
    std::sort(paths.begin(), paths.end());

    Catalogue catalogue;
    for (const std::string& path : paths) {
        if (path.find('/') == std::string::npos || path.find("/.") != std::string::npos) continue;
        ContentFile file;
        file.path = path;
        const std::string bytes = engine::Files::Read(folder + "/" + path);
        file.size = static_cast<std::int64_t>(bytes.size());
        file.hash = HashOf(bytes);
        for (const auto& [name, label] : labels) {
            const bool bears =
                std::any_of(label.files.begin(), label.files.end(), [&](const std::string& start) { return path.starts_with(start); });
            if (bears) file.labels.push_back(name);
            file.remote = file.remote || (bears && label.remote);
        }
        try {
            file.keys = KeysIn(file, bytes);
        } catch (const std::exception& error) {
            Log::Fault("content/" + path + ": " + error.what());
        }
        catalogue.Add(std::move(file));
    }
    return catalogue;
}

// --- As a file: one array for each content file ---

std::string Catalogue::ToJson() const {
    Value::Array rows;
    for (const ContentFile& file : files)
        rows.push_back(Value::Array{file.path, file.size, file.hash, file.remote, ToValue(file.labels), ToValue(file.keys)});
    return Value(std::move(rows)).ToJson();
}

Catalogue Catalogue::FromJson(std::string_view json) {
    Catalogue catalogue;
    const Value rows = Value::Parse(json);
    for (const Value& row : rows.Items()) {
        ContentFile file;
        file.path = row[0].Text();
        file.size = row[1].Whole();
        file.hash = row[2].Text();
        file.remote = row[3].Bool();
        FromValue(row[4], file.labels);
        FromValue(row[5], file.keys);
        catalogue.Add(std::move(file));
    }
    return catalogue;
}

const ContentFile* Catalogue::Find(std::string_view folder, std::string_view key) const {
    const auto found = byKey.find(std::string(key));
    if (found == byKey.end()) return nullptr;
    for (const std::size_t index : found->second)
        if (files[index].Folder() == folder) return &files[index];
    return nullptr;
}

bool Catalogue::Has(std::string_view key) const { return byKey.contains(std::string(key)); }

std::vector<std::string> Catalogue::Keys(std::string_view folder) const {
    std::vector<std::string> keys;
    for (const ContentFile& file : files)
        if (file.Folder() == folder) keys.insert(keys.end(), file.keys.begin(), file.keys.end());
    return keys;
}

}  // namespace engine
