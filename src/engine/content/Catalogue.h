#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/records/OrderedMap.h"

namespace engine {

// A file of the content folder.
struct ContentFile {
    std::string path;       // below the content folder: "templates/units/Goblin.json"
    std::int64_t size = 0;  // bytes
    std::string hash;
    std::vector<std::string> labels;
    bool remote = false;            // there only once it was downloaded
    std::vector<std::string> keys;  // one, named after the file, unless it has several entries; none for texts and tables

    std::string_view Folder() const { return std::string_view(path).substr(0, path.find('/')); }
    bool IsJson() const { return path.ends_with(".json"); }
};

// What content there is. The build makes it (src/catalogue), so that a start needs to open nothing else.
class Catalogue {
public:
    static Catalogue Scan(const std::string& folder);
    static Catalogue FromJson(std::string_view json);
    std::string ToJson() const;

    const std::vector<ContentFile>& Files() const { return files; }
    // None when the folder ("templates", "pictures", …) has no such key.
    const ContentFile* Find(std::string_view folder, std::string_view key) const;
    bool Has(std::string_view key) const;  // in any folder
    std::vector<std::string> Keys(std::string_view folder) const;

private:
    void Add(ContentFile file);

    std::vector<ContentFile> files;
    std::unordered_map<std::string, std::vector<std::size_t>> byKey;
};

std::string HashOf(std::string_view bytes);

}  // namespace engine
