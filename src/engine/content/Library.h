#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/content/Catalogue.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/records/Fields.h"

namespace engine {

// The content on the disk, and what of it is in memory. Used by the content layer alone.
class Library {
public:
    static const Catalogue& List();
    // The whole path of a file; empty while it is remote and not downloaded.
    static std::string PathOf(const ContentFile& file);
    // What a .json file holds, in all or for a key. Throws with file, line and column.
    static std::shared_ptr<const Value> Parsed(const ContentFile& file);
    static const Value& Entry(const ContentFile& file, const std::string& key, std::shared_ptr<const Value>& keeper);

    static const ContentFile* TemplateFile(const std::string& key);  // none when there is no such
    // A template by its key; none when there is no such.
    static Ref<Object> Template(const std::string& key);
    static std::vector<Ref<Object>> SceneRoots(const std::string& name);  // not alive yet, as templates are
    static void BuildScene(const std::string& name, Scene& scene);
    // The one instance of a record; none when there is no such.
    static std::shared_ptr<Asset> Record(const std::string& key, const std::type_info& type);

    // For the check of content: hears of each link that was left out and found no child of its name.
    static inline std::function<void(const std::string& file, const Component& holder, const std::string& field)> onUnbound;

    static void FreeUnused();
    static void FreeParsed();
    static void Clear();
    static void FreeTemplates();
    static void ClearTemplates();
};

}  // namespace engine
