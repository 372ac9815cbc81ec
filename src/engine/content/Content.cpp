#include "engine/content/Content.h"

#include <map>
#include <set>
#include <typeindex>
#include <unordered_set>

#include "engine/content/Library.h"
#include "engine/content/TableFiles.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Trouble.h"
#include "engine/core/World.h"
#include "engine/text/Translations.h"

namespace engine {

struct ContentRequest {
    enum class Kind { Template, Record, Instance } kind;
    std::string key;
    const std::type_info* type = nullptr;
    Ref<Object> parent;
    Ref<Entity> owner;
    Content::Callback callback;
    double due = Time::real + Content::delay;
    bool done = false;
    bool released = false;
    std::string error;
    Ref<Object> object;
    std::shared_ptr<Asset> record;
};

namespace {
struct RecordType {
    std::string folder;
    std::function<std::shared_ptr<Asset>(const ContentSource&)> load;
};
// These are filled before main() begins.
std::map<std::type_index, RecordType>& RecordTypes() {
    static std::map<std::type_index, RecordType> types;
    return types;
}
std::vector<Content::RecordSource>& RecordSources() {
    static std::vector<Content::RecordSource> sources;
    return sources;
}

std::map<std::pair<std::type_index, std::string>, std::shared_ptr<Asset>> records;
std::vector<std::shared_ptr<ContentRequest>> waiting;
std::unordered_set<Ref<Object>> instances;
std::vector<std::string> failing;  // see FailNext
constexpr double LATE = 5;         // seconds that a load takes longer in trouble

// Links of records that stand outside a template: only content can be named.
struct ContentLinks : Fields::Links {
    Ref<Entity> Resolve(const Value& link) override {
        if (!link.IsText()) return nullptr;
        const Ref<Object> found = Content::GetTemplate(link.Text());
        if (!found) throw std::runtime_error("there is no template " + link.Text());
        return found;
    }
    Ref<Entity> Unwritten(const std::string&) override { return nullptr; }
    std::vector<Ref<Entity>> UnwrittenList(const std::string&) override { return {}; }
    Value Write(const Ref<Entity>& target) override { return Value(target); }
    std::shared_ptr<Asset> FindAsset(const std::string& key, const std::type_info& type) override { return Library::Record(key, type); }
} links;

void Fulfil(ContentRequest& request) {
    if (request.kind == ContentRequest::Kind::Record) {
        request.record = Library::Record(request.key, *request.type);
        if (!request.record) throw std::runtime_error("there is no content " + request.key);
        return;
    }
    const Ref<Object> original = Content::GetTemplate(request.key);
    if (!original) throw std::runtime_error("there is no content " + request.key);
    if (request.kind == ContentRequest::Kind::Template) {
        request.object = original;
        return;
    }
    request.object = Instantiate(original, request.parent);
    instances.insert(request.object);
}

// What keeps a request from being met although content and code are sound; empty: nothing does.
std::string Mishap(const ContentRequest& request) {
    if (request.parent.IsSet() && !request.parent) return "the parent of " + request.key + " is gone";
    const ContentFile* file = Library::TemplateFile(request.key);
    if (file && Library::PathOf(*file).empty()) return request.key + " was not downloaded yet";
    const auto fails =
        std::ranges::find_if(failing, [&](const std::string& words) { return request.key.find(words) != std::string::npos; });
    if (fails == failing.end()) return {};
    failing.erase(fails);
    return request.key + " can't be read";
}

void Attempt(ContentRequest& request) {
    request.error = Mishap(request);
    if (!request.error.empty()) return Log::Info("content: " + request.error);
    try {
        Fulfil(request);
    } catch (const std::exception& error) {
        request.error = error.what();
        Log::Fault("content: " + request.error);
    }
}

void Answer() {
    for (const std::shared_ptr<ContentRequest>& request : std::exchange(waiting, {})) {
        if (request->released || (request->owner.IsSet() && !request->owner)) {
            request->callback = {};  // with all that it holds, although a handle may keep the request
            continue;
        }
        if (Time::real < request->due) {
            waiting.push_back(request);
            continue;
        }
        const Trouble::Kind trouble = Trouble::At(Trouble::Place::Load, request->key);
        if (trouble == Trouble::Kind::Killed) Trouble::kill();
        if (trouble == Trouble::Kind::Late) {
            request->due = Time::real + LATE;
            waiting.push_back(request);
            continue;
        }
        if (trouble == Trouble::Kind::Failed) Content::FailNext(request->key);
        Attempt(*request);
        request->done = true;
        if (!request->callback) continue;
        ContentHandle handle = Content::HandleOf(request);
        const Content::Callback callback = std::exchange(request->callback, {});
        World::Try("the answer to " + request->key, [&] { callback(handle); });
    }
}

void Forget() {
    waiting.clear();
    failing.clear();
    Content::delay = 0;
    instances.clear();
    records.clear();
    Library::Clear();
}

const FrameHook answers(Stage::Answers, 0, &Answer);
const FrameHook forget(Stage::Shutdown, 10, &Forget);
const bool joined = [] {
    Fields::commonLinks = &links;
    Scene::freeUnusedContent = &Library::FreeUnused;
    Scene::findBuilder = [](const std::string& name) -> Scene::Builder {
        if (!Library::List().Find("scenes", name)) return {};
        return [name](Scene& scene) { Library::BuildScene(name, scene); };
    };
    return true;
}();
}  // namespace

// --- Handles ---

bool ContentHandle::IsValid() const { return request && !request->released; }
bool ContentHandle::IsDone() const { return request && request->done; }
bool ContentHandle::Failed() const { return request && !request->error.empty(); }
std::string ContentHandle::Key() const { return request ? request->key : std::string(); }
std::string ContentHandle::Error() const { return request ? request->error : std::string(); }
Ref<Object> ContentHandle::GetObject() const { return request ? request->object : nullptr; }
std::shared_ptr<Asset> ContentHandle::Record() const { return request ? request->record : nullptr; }

void ContentHandle::Release() {
    if (!IsValid()) return;
    request->released = true;
    if (request->kind == ContentRequest::Kind::Instance) Content::ReleaseInstance(request->object);
    request->object = nullptr;
    request->record.reset();
    request->callback = {};
}

// --- Requests ---

ContentHandle Content::HandleOf(std::shared_ptr<ContentRequest> request) {
    ContentHandle handle;
    handle.request = std::move(request);
    return handle;
}

namespace {
std::shared_ptr<ContentRequest> Ask(ContentRequest request) {
    return waiting.emplace_back(std::make_shared<ContentRequest>(std::move(request)));
}
}  // namespace

ContentHandle Content::Load(const std::string& key, const Ref<Entity>& owner, Callback done) {
    return HandleOf(Ask({ContentRequest::Kind::Template, key, nullptr, nullptr, owner, std::move(done)}));
}

ContentHandle Content::LoadRecord(const std::string& key, const std::type_info& type, const Ref<Entity>& owner, Callback done) {
    return HandleOf(Ask({ContentRequest::Kind::Record, key, &type, nullptr, owner, std::move(done)}));
}

ContentHandle Content::Instantiate(const std::string& key, const Ref<Object>& parent, const Ref<Entity>& owner, Callback done) {
    return HandleOf(Ask({ContentRequest::Kind::Instance, key, nullptr, parent, owner, std::move(done)}));
}

bool Content::ReleaseInstance(const Ref<Object>& instance) {
    if (!instance || instances.erase(instance) == 0) return false;
    Destroy(instance);
    return true;
}

void Content::FailNext(std::string words) { failing.push_back(std::move(words)); }

// --- At once ---

bool Content::Exists(std::string_view key) { return Library::List().Has(key); }
std::vector<std::string> Content::Keys(std::string_view folder) { return Library::List().Keys(folder); }
Ref<Object> Content::GetTemplate(const std::string& key) { return Library::Template(key); }
std::shared_ptr<Asset> Content::GetRecord(const std::string& key, const std::type_info& type) { return Library::Record(key, type); }

std::string Content::Path(std::string_view folder, const std::string& key) {
    const ContentFile* file = Library::List().Find(folder, key);
    return file ? Library::PathOf(*file) : std::string();
}

std::shared_ptr<const Value> Content::Table(const std::string& name) { return TableFiles::Joined(name); }

Fields::ErrorHandler Content::TableErrors(const std::string& name) {
    return [name](const std::string& path, const std::string& message) {
        Log::Fault("content/" + TableFiles::PathOf(name, path.substr(0, path.find_first_of(".["))) + ": " + path + ": " + message);
        return true;
    };
}

// --- Records ---

void Content::AddRecordSource(RecordSource source) { RecordSources().push_back(std::move(source)); }

void RegisterContentType(std::string folder, const std::type_info& type, std::function<std::shared_ptr<Asset>(const ContentSource&)> load) {
    RecordTypes()[type] = {std::move(folder), std::move(load)};
}

void ReadContent(const ContentSource& source, const std::function<void(Fields&)>& read) {
    Fields fields = Fields::Reader(source.value, {}, &links);
    try {
        read(fields);
    } catch (const std::exception& error) {
        throw std::runtime_error(source.path + ": " + source.key + ": " + error.what());
    }
}

std::shared_ptr<Asset> Library::Record(const std::string& key, const std::type_info& type) {
    for (const Content::RecordSource& source : RecordSources())
        if (std::shared_ptr<Asset> found = source(key, type)) return found;
    const auto kind = RecordTypes().find(type);
    if (kind == RecordTypes().end()) return nullptr;
    const std::pair<std::type_index, std::string> name{type, key};
    if (const auto known = records.find(name); known != records.end()) return known->second;
    const ContentFile* file = List().Find(kind->second.folder, key);
    if (!file) return nullptr;
    static std::set<std::pair<std::type_index, std::string>> opening;
    if (!opening.insert(name).second) throw std::runtime_error("content/" + file->path + ": " + key + " uses itself");
    const std::shared_ptr<void> opened(nullptr, [&](void*) { opening.erase(name); });
    std::shared_ptr<const Value> keeper;
    ContentSource source{key, PathOf(*file), {}};
    if (file->IsJson()) source.value = Entry(*file, key, keeper);
    std::shared_ptr<Asset> record = kind->second.load(source);
    if (!record) return nullptr;
    record->key = key;
    return records[name] = record;
}

void Library::FreeUnused() {
    FreeTemplates();
    std::erase_if(records, [](const auto& entry) { return entry.second.use_count() == 1; });
    std::erase_if(instances, [](const Ref<Object>& instance) { return !instance; });
    FreeParsed();
}

// --- Texts: every file of content/texts/LANGUAGE adds its terms ---

namespace {
const bool textsJoined = [] {
    Content::AddRecordSource([](const std::string& key, const std::type_info& type) -> std::shared_ptr<Asset> {
        if (type != typeid(TranslationSource) || key != "Texts") return nullptr;
        auto source = std::make_shared<TranslationSource>();
        source->key = key;
        source->languages["English"];  // the one in which terms are written first
        for (const ContentFile& file : Library::List().Files()) {
            const std::size_t start = file.path.find('/') + 1, end = file.path.find('/', start);
            if (file.Folder() != "texts" || end == std::string::npos) continue;
            auto& terms = source->languages[file.path.substr(start, end - start)];
            World::Try("content/" + file.path, [&] {
                const std::shared_ptr<const Value> texts = Library::Parsed(file);
                for (const auto& [term, text] : texts->Fields()) terms[term] = text.Text();
            });
        }
        return source;
    });
    return true;
}();
}  // namespace

}  // namespace engine
