#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/records/Fields.h"

namespace engine {

struct ContentRequest;

// What was asked of the content. Copies are the same request, and equal.
class ContentHandle {
public:
    bool IsValid() const;  // asked for, and not released
    bool IsDone() const;   // well or badly
    bool Failed() const;
    std::string Key() const;
    std::string Error() const;      // empty unless it failed
    Ref<Object> GetObject() const;  // the template, or the instance that was made; none until done
    template <class T> std::shared_ptr<T> Get() const { return std::dynamic_pointer_cast<T>(Record()); }
    // Gives back what was loaded; an instance is destroyed. A callback still due doesn't come.
    void Release();

    bool operator==(const ContentHandle&) const = default;

private:
    friend class Content;
    std::shared_ptr<Asset> Record() const;
    std::shared_ptr<ContentRequest> request;
};

// All that designers edit: templates, views, tables, pictures, sounds, texts. docs/content.md tells how it is written.
//
// Answers come after the call, exactly once, when it failed too. Without an owner they always come; one that is
// destroyed meanwhile gets none, and nothing is loaded.
class Content {
public:
    using Callback = std::function<void(const ContentHandle&)>;

    static bool Exists(std::string_view key);                       // of any kind
    static std::vector<std::string> Keys(std::string_view folder);  // "templates", "views", "pictures", … in order

    // --- Answered later ---
    // A template or view: an object outside all scenes that never runs, but can be read and copied.
    static ContentHandle Load(const std::string& key, const Ref<Entity>& owner = nullptr, Callback done = {});
    // A record: Load<Picture>("Icon_Alder", this, [this](const ContentHandle& icon) { Show(icon.Get<Picture>()); });
    template <class T> static ContentHandle Load(const std::string& key, const Ref<Entity>& owner = nullptr, Callback done = {}) {
        return LoadRecord(key, typeid(T), owner, std::move(done));
    }
    // A copy of a template under a parent, named key + "(Clone)".
    static ContentHandle Instantiate(const std::string& key, const Ref<Object>& parent = nullptr, const Ref<Entity>& owner = nullptr,
                                     Callback done = {});
    // Destroys an instance; false, and it stays: it was not made by Content::Instantiate.
    static bool ReleaseInstance(const Ref<Object>& instance);

    // --- At once; these throw when the content is broken and answer none when it is missing ---
    static Ref<Object> GetTemplate(const std::string& key);
    template <class T> static std::shared_ptr<T> Get(const std::string& key) {
        return std::dynamic_pointer_cast<T>(GetRecord(key, typeid(T)));
    }
    // What content/tables/NAME.json and the files of content/tables/NAME/ hold.
    static std::shared_ptr<const Value> Table(const std::string& name);
    // Reads it into a record. What can't be read is skipped and logged with file, row and field.
    template <class T> static void ReadTable(const std::string& name, T& record) {
        if (const std::shared_ptr<const Value> table = Table(name)) FromValue(*table, record, TableErrors(name));
    }

    // --- Delivery. Content with a label that is marked remote is there only once it was downloaded. ---
    struct Download : Operation {
        std::int64_t bytes = 0;  // that were missing when it was asked
    };
    static std::shared_ptr<Download> AskMissingBytes(const std::vector<std::string>& labels);
    static std::shared_ptr<Download> FetchLabel(const std::string& label);
    static std::vector<std::string> CachedVersions(const std::string& label);  // their hashes
    static void DeleteCached(const std::string& label, const std::string& version);
    static void DeleteUnlisted();               // cached files that the catalogue no longer holds
    static inline std::string remoteFolder;     // where it comes from; none: from Folder()
    static inline bool allDelivered = false;    // remote content counts as there; tests begin so
    static inline std::string deliveryTrouble;  // while set, downloads fail with it

    // --- For tests and scripts, so that every unhappy path can be played; both end with the world ---
    static void FailNext(std::string words);  // the next load that is answered later and whose key holds these
    static inline double delay = 0;           // real seconds that each such load takes

    // --- For the parts of the engine and game that define kinds of records ---
    // Asked for records by key, from fields and Get; answers none for what it doesn't know. Keeps what it made.
    using RecordSource = std::function<std::shared_ptr<Asset>(const std::string& key, const std::type_info& type)>;
    static void AddRecordSource(RecordSource source);
    // Lets a template's node take over a tree that code makes: {"model": "Goblin"} asks the source named "model".
    using TemplateSource = std::function<Ref<Object>(const std::string& key)>;
    static void AddTemplateSource(std::string member, TemplateSource source);

    // The folder with all of it: beside the program, or where it was built. Set it before anything is loaded.
    static const std::string& Folder();
    static void SetFolder(std::string folder);
    static std::string BuiltFolder();
    // The file that holds a key, for those who read it themselves; empty when it is missing.
    static std::string Path(std::string_view folder, const std::string& key);

    static ContentHandle HandleOf(std::shared_ptr<ContentRequest> request);

private:
    static ContentHandle LoadRecord(const std::string& key, const std::type_info& type, const Ref<Entity>& owner, Callback done);
    static std::shared_ptr<Asset> GetRecord(const std::string& key, const std::type_info& type);
    static Fields::ErrorHandler TableErrors(const std::string& name);
};

// What a record is made from.
struct ContentSource {
    std::string key;
    std::string path;  // of the whole file
    Value value;       // what a .json file holds for this key; null for all other files
};

// Says that the files of a content folder hold records of a type, which are loaded by key when first named:
//     static const ContentType<Landscape> landscapes("landscapes", &LoadLandscape);
// Without a function, the record is read from its JSON by its `Describe`.
template <class T> struct ContentType {
    using Loader = std::function<std::shared_ptr<T>(const ContentSource&)>;
    explicit ContentType(std::string folder, Loader load = &ReadDescribed) {
        RegisterContentType(std::move(folder), typeid(T),
                            [load = std::move(load)](const ContentSource& source) -> std::shared_ptr<Asset> { return load(source); });
    }

private:
    static std::shared_ptr<T> ReadDescribed(const ContentSource& source) {
        auto record = std::make_shared<T>();
        ReadContent(source, [&](Fields& fields) { fields.Read(*record); });
        return record;
    }
};
void RegisterContentType(std::string folder, const std::type_info& type, std::function<std::shared_ptr<Asset>(const ContentSource&)> load);
// Reads with links to other content.
void ReadContent(const ContentSource& source, const std::function<void(Fields&)>& read);

}  // namespace engine
