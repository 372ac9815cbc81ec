#include <map>

#include "engine/content/Content.h"
#include "engine/content/Library.h"
#include "engine/content/Node.h"
#include "engine/core/Copies.h"
#include "engine/core/Log.h"
#include "engine/records/CommonOperations.h"
#include "engine/records/UnreadFields.h"

namespace engine {

namespace {
std::map<std::string, Content::TemplateSource>& Sources() {
    static std::map<std::string, Content::TemplateSource> sources;  // filled before main() begins
    return sources;
}

struct LoadedTemplate {
    Ref<Object> root;
    std::int64_t ownLinks = 0;  // references to anything in it that were there when it was made
};
std::map<std::string, LoadedTemplate, std::less<>> templates;

std::int64_t CountLinks(const Object& tree) {
    std::int64_t links = tree.identity->refs;
    for (const Component* component : tree.Components()) links += component->identity->refs;
    for (int i = 0; i < tree.ChildCount(); ++i) {
        const Ref<Object> child = tree.Child(i);
        links += CountLinks(*child) - 1;
    }
    return links;
}

// Makes a tree of objects from its nodes, then reads the components' fields, when all that links can name is there.
class Builder : Fields::Links {
public:
    explicit Builder(std::string file) : file(std::move(file)) {}
    ~Builder() override {
        for (const Ref<Object>& root : roots) Copies::Discard(root);  // it failed
    }

    Ref<Object> Add(const Node& node) {
        const Ref<Object> root = Make(node, nullptr);
        roots.push_back(root);
        Apply(node, *root);
        return root;
    }
    // Answers the finished trees. Throws when a value was wrong, and tells of all that were.
    std::vector<Ref<Object>> ReadFields();

private:
    struct Reading {
        Ref<Component> component;
        Value fields;
    };

    static Ref<Object> Make(const Node& node, const Ref<Object>& parent);
    void Apply(const Node& node, Object& object);
    bool ApplyOwn(const std::string& member, const Value& value, Object& object);
    void AddComponents(const std::string& name, const Value& written, Object& object);
    void AddComponent(const std::string& name, Value fields, Object& object, bool another);
    void Report(const Object& object, const std::string& message) { Log::Fault("content/" + file + ": " + object.Path() + ": " + message); }

    // --- What links mean, seen from the component that is being read ---
    Ref<Entity> Resolve(const Value& link) override;
    Ref<Entity> Unwritten(const std::string& field) override {
        const Ref<Object> found = at->FindDeep(field);
        if (!found) LeftUnbound(field);
        return found;
    }
    std::vector<Ref<Entity>> UnwrittenList(const std::string& field) override;
    void LeftUnbound(const std::string& field) const {
        if (Library::onUnbound) Library::onUnbound(file, *reading, field);
    }
    Value Write(const Ref<Entity>& target) override { return Value(target); }
    std::shared_ptr<Asset> FindAsset(const std::string& key, const std::type_info& type) override;
    Ref<Object> FindObject(const std::string& path) const;
    Ref<Component> FindComponent(const Ref<Object>& from, const std::function<bool(Component&)>& matches) const;

    std::string file;
    std::vector<Ref<Object>> roots;
    std::vector<Reading> readings;
    Ref<Component> reading;
    Ref<Object> at;           // its object
    bool linkFailed = false;  // what is being read names nothing
};

Ref<Object> Builder::Make(const Node& node, const Ref<Object>& parent) {
    for (const auto& [member, key] : node.members) {
        const auto source = Sources().find(member);
        if (source == Sources().end()) continue;
        const Ref<Object> made = source->second(key.Text());
        if (!made) throw std::runtime_error(node.name + ": there is no " + member + " " + key.Text());
        return Copies::Make(made, node.name, parent);
    }
    return Object::CreateTemplate(node.name, parent);
}

void Builder::Apply(const Node& node, Object& object) {
    Value place = Value::EmptyObject();  // fields of its Rect
    for (const auto& [member, value] : node.members)
        if (!Node::IsComponent(member) && !Sources().contains(member) && !ApplyOwn(member, value, object)) place.Set(member, value);
    if (place.Size() > 0) AddComponent("Rect", std::move(place), object, false);
    for (const auto& [member, value] : node.members)
        if (Node::IsComponent(member)) AddComponents(member, value, object);
    const bool isTaken =
        std::any_of(node.members.begin(), node.members.end(), [](const auto& member) { return Sources().contains(member.first); });
    for (const Node& child : node.children) {
        Ref<Object> made = isTaken ? object.FindDeep(child.name) : object.Child(child.name);  // a part of a model
        if (!made) {
            made = Make(child, &object);
            made->layer = object.layer;
        }
        Apply(child, *made);
    }
}

bool Builder::ApplyOwn(const std::string& member, const Value& value, Object& object) {
    auto vector = [&] {
        glm::vec3 read(0);
        FromValue(value, read);
        return read;
    };
    try {
        if (member == "active") object.SetActive(value.Bool());
        else if (member == "position") object.SetLocalPosition(vector());
        else if (member == "rotation") object.SetLocalEulerAngles(vector());
        else if (member == "scale") object.SetLocalScale(value.IsNumber() ? glm::vec3(static_cast<float>(value.Fraction())) : vector());
        else if (member == "layer") {
            object.layer = value.IsText() ? Layers::Named(value.Text()) : static_cast<int>(value.Whole());
            if (object.layer < 0 || object.layer > 31) throw std::runtime_error("there is no layer " + value.ToText());
        } else return false;
    } catch (const std::exception& error) {
        throw std::runtime_error("content/" + file + ": " + object.Path() + ": " + member + ": " + error.what());
    }
    return true;
}

void Builder::AddComponents(const std::string& name, const Value& written, Object& object) {
    const auto isObject = [](const Value& item) { return item.IsObject(); };
    if (written.IsArray() && written.Size() > 0 && std::all_of(written.Items().begin(), written.Items().end(), isObject)) {
        for (const Value& item : written.Items()) AddComponent(name, item, object, true);
    } else {
        AddComponent(name, Node::Fields(name, written), object, false);
    }
}

void Builder::AddComponent(const std::string& name, Value fields, Object& object, bool another) {
    const ComponentType* type = ComponentType::Named(name);
    if (!type) return Report(object, name == "Rect" ? "has no " + fields.Fields()[0].first : "there is no component " + name);
    Ref<Component> component;
    for (Component* known : object.Components())
        if (!another && &known->Type() == type) component = known;
    if (!component) component = object.AddComponent(*type);
    readings.push_back({component, std::move(fields)});
}

std::vector<Ref<Object>> Builder::ReadFields() {
    std::string wrong;
    for (const Reading& next : readings) {
        reading = next.component;
        at = reading->object;
        const UnreadFields unread;
        const std::string where = at->Path() + ": " + reading->Type().name + ".";
        Fields reader = Fields::Reader(
            next.fields,
            [&](const std::string& path, const std::string& message) {
                const std::string mistake = "content/" + file + ": " + where + path + ": " + message;
                if (std::exchange(linkFailed, false)) Log::Fault(mistake);  // stays empty, the rest serves
                else wrong += (wrong.empty() ? "" : "\n") + mistake;
                return true;
            },
            this);
        reading->Describe(reader);
        for (const std::string& field : unread.In(next.fields)) Report(*at, reading->Type().name + " has no " + field);
    }
    if (!wrong.empty()) throw std::runtime_error(wrong);
    return std::exchange(roots, {});
}

// --- Links ---

// The nearest one of that name or path: the object itself, below it, then its parent and below that, and so on.
Ref<Object> Builder::FindObject(const std::string& path) const {
    if (path == "." || path.empty()) return at;
    const std::size_t slash = path.find('/');
    const std::string first = path.substr(0, slash);
    auto below = [&](const Ref<Object>& from) -> Ref<Object> {
        const Ref<Object> start = from->name == first ? from : from->FindDeep(first);
        return !start || slash == std::string::npos ? start : start->Child(path.substr(slash + 1));
    };
    for (Ref<Object> from = at; from; from = from->Parent())
        if (Ref<Object> found = below(from)) return found;
    for (const Ref<Object>& root : roots)
        if (Ref<Object> found = below(root)) return found;
    return nullptr;
}

// The nearest one from an object upwards, then anywhere.
Ref<Component> Builder::FindComponent(const Ref<Object>& start, const std::function<bool(Component&)>& matches) const {
    for (Ref<Object> from = start; from; from = from->Parent())
        for (Component* component : from->Components())
            if (matches(*component)) return component;
    for (const Ref<Object>& root : roots)
        for (const Ref<Component>& component : root->GetComponentsInChildren<Component>())
            if (matches(*component)) return component;
    return nullptr;
}

Ref<Entity> Builder::Resolve(const Value& link) {
    std::string name = link.Text(), operation;
    if (const std::size_t mark = name.find('^'); mark != std::string::npos) {  // see BoundCall::Expand
        operation = name.substr(mark + 1);
        name.resize(mark);
    }
    const auto isNamed = [&](Component& component) { return component.Type().name == name; };
    const auto canDo = [&](Component& component) {
        if (CommonOperations().contains(operation)) return true;
        std::vector<std::string> operations;
        Fields lister = Fields::Lister(operations);
        component.Describe(lister);
        return std::find(operations.begin(), operations.end(), operation) != operations.end();
    };
    const Ref<Object> object = FindObject(name);
    if (operation.empty()) {
        if (object) return object;
        if (Ref<Component> component = FindComponent(at, isNamed)) return component;
        if (Ref<Object> other = Library::Template(name)) return other;
        linkFailed = true;
        throw std::runtime_error("nothing is named " + name);
    }
    Ref<Component> target = object ? FindComponent(object, canDo) : FindComponent(at, [&](Component& c) { return isNamed(c) && canDo(c); });
    if (target) return target;
    linkFailed = true;
    throw std::runtime_error("nothing has the operation " + (name.empty() ? operation : name + "." + operation));
}

std::vector<Ref<Entity>> Builder::UnwrittenList(const std::string& field) {
    std::vector<Ref<Entity>> found;
    if (const Ref<Object> list = at->FindDeep(field))
        for (const Ref<Object>& child : list->Children()) found.push_back(child);
    else LeftUnbound(field);
    return found;
}

std::shared_ptr<Asset> Builder::FindAsset(const std::string& key, const std::type_info& type) {
    std::shared_ptr<Asset> found = key.empty() ? nullptr : Library::Record(key, type);
    if (!found && !key.empty()) Report(*at, "there is no content " + key);
    return found;
}
}  // namespace

void Content::AddTemplateSource(std::string member, TemplateSource source) { Sources()[std::move(member)] = std::move(source); }

const ContentFile* Library::TemplateFile(const std::string& key) {
    const ContentFile* file = List().Find("templates", key);
    return file ? file : List().Find("views", key);
}

Ref<Object> Library::Template(const std::string& key) {
    if (const auto known = templates.find(key); known != templates.end()) return known->second.root;
    const ContentFile* file = TemplateFile(key);
    if (!file) return nullptr;
    LoadedTemplate& made = templates[key];
    try {
        Builder builder(file->path);
        made.root = builder.Add(Node::OfTemplate(key));  // before its fields are read: templates may name each other
        builder.ReadFields();
    } catch (...) {
        templates.erase(key);
        throw;
    }
    made.ownLinks = CountLinks(*made.root);
    return made.root;
}

std::vector<Ref<Object>> Library::SceneRoots(const std::string& name) {
    const ContentFile* file = List().Find("scenes", name);
    std::shared_ptr<const Value> keeper;
    const Node node = Node::Parse(name, Entry(*file, name, keeper), file->path);
    Builder builder(file->path);
    for (const Node& child : node.children) builder.Add(child);
    return builder.ReadFields();
}

void Library::BuildScene(const std::string& name, Scene& scene) { Copies::BringToLife(SceneRoots(name), scene); }

void Library::FreeTemplates() {
    // One that is gone may have been the last to refer to another.
    for (bool any = true; any;) {
        any = false;
        for (auto at = templates.begin(); at != templates.end();) {
            if (CountLinks(*at->second.root) > at->second.ownLinks) {
                ++at;
                continue;
            }
            Copies::Discard(at->second.root);
            at = templates.erase(at);
            any = true;
        }
    }
}

void Library::ClearTemplates() {
    for (const auto& [key, made] : std::exchange(templates, {})) Copies::Discard(made.root);
}

}  // namespace engine
