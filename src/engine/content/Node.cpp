#include "engine/content/Node.h"

#include <algorithm>
#include <map>
#include <optional>
#include <stdexcept>

#include "engine/content/Library.h"
#include "engine/core/Component.h"

namespace engine {

namespace {
// Removes what a change writes as null.
constexpr const char* REMOVED = "removed";

Node ParseChild(const std::string& name, const Value& written, const std::string& file) {
    if (!written.IsNull()) return Node::Parse(name, written, file);
    Node gone;
    gone.name = name;
    gone.members.emplace_back(REMOVED, true);
    return gone;
}

std::vector<Node> ParseChildren(const Value& written, const std::string& file) {
    std::vector<Node> children;
    if (written.IsArray()) {
        for (const Value& item : written.Items())
            children.push_back(ParseChild(item["name"].IsText() ? item["name"].Text() : "object", item, file));
    } else {
        for (const auto& [name, item] : written.Fields()) children.push_back(ParseChild(name, item, file));
    }
    return children;
}

std::vector<std::string>& Opening() {
    static std::vector<std::string> keys;  // templates that are being put together
    return keys;
}

std::map<std::string, std::function<Value(const Value&)>>& ShortForms() {
    static std::map<std::string, std::function<Value(const Value&)>> forms;  // filled before main() begins
    return forms;
}

// What an object is made from before its own members change it; none: from nothing.
std::optional<Node> BaseOf(const std::string& name, const Value& written, const std::string& file) {
    if (const Value* use = written.Find("use")) return Node::OfTemplate(use->Text());
    for (const auto& [member, writeOut] : ShortForms()) {
        const Value* form = written.Find(member);
        if (!form) continue;
        try {
            return Node::Parse(name, writeOut(*form), file);
        } catch (const std::exception& error) {
            throw std::runtime_error("content/" + file + ": " + name + ": " + error.what());
        }
    }
    return std::nullopt;
}
}  // namespace

Node::ShortForm::ShortForm(std::string member, std::function<Value(const Value&)> writeOut) {
    ShortForms()[std::move(member)] = std::move(writeOut);
}

Node Node::Parse(const std::string& name, const Value& written, const std::string& file) {
    if (!written.IsObject()) throw std::runtime_error("content/" + file + ": " + name + ": an object is expected");
    Node own;
    own.name = name;
    for (const auto& [member, value] : written.Fields()) {
        if (member == "children") own.children = ParseChildren(value, file);
        else if (member != "name" && member != "use" && !ShortForms().contains(member)) own.members.emplace_back(member, value);
    }
    std::optional<Node> base = BaseOf(name, written, file);
    if (!base) return own;
    base->name = name;
    if (const Value* use = written.Find("use")) base->used = use->Text();
    base->Change(std::move(own));
    return std::move(*base);
}

Node Node::OfTemplate(const std::string& key) {
    const ContentFile* file = Library::TemplateFile(key);
    if (!file) throw std::runtime_error("there is no template " + key);
    if (std::count(Opening().begin(), Opening().end(), key))
        throw std::runtime_error("content/" + file->path + ": " + key + " uses itself");
    Opening().push_back(key);
    struct Closing {
        ~Closing() { Opening().pop_back(); }
    } closing;
    std::shared_ptr<const Value> keeper;
    return Parse(key, Library::Entry(*file, key, keeper), file->path);
}

Value Node::Fields(const std::string& component, const Value& written) {
    if (written.IsObject()) return written;
    const ComponentType* type = ComponentType::Named(component);
    if (!type || !type->make) return Value::EmptyObject();  // reported when it is built
    std::vector<std::string> names;
    engine::Fields lister = engine::Fields::NameLister(names);
    const std::unique_ptr<Component> sample(type->make());
    sample->Describe(lister);
    const auto first = std::find_if(names.begin(), names.end(), [](const std::string& name) { return name != "enabled"; });
    if (written.IsNull() || first == names.end()) return Value::EmptyObject();
    return Value::Members{{*first, written}};
}

// --- Changes to what another template gave ---

void Node::Change(Node change) {
    if (!change.used.empty() && !used.empty()) {  // it begins anew, or it would keep what only the first one has
        *this = std::move(change);
        return;
    }
    for (auto& [member, value] : change.members) ChangeMember(member, std::move(value));
    for (Node& child : change.children) {
        const bool removed = child.members.size() == 1 && child.members[0].first == REMOVED;
        if (removed) {
            Remove(child.name);
        } else if (Node* known = Child(child.name)) {
            known->Change(std::move(child));
        } else if (Node* deeper = FindDeep(child.name)) {
            deeper->Change(std::move(child));
        } else {
            Node* slot = FindDeep("slot");
            (slot ? slot->children : children).push_back(std::move(child));
        }
    }
}

void Node::ChangeMember(const std::string& member, Value value) {
    const auto known = std::find_if(members.begin(), members.end(), [&](const auto& entry) { return entry.first == member; });
    if (known == members.end()) {
        members.emplace_back(member, std::move(value));
    } else if (IsComponent(member) && value.IsNull()) {
        members.erase(known);
    } else if (IsComponent(member) && !value.IsArray() && !known->second.IsArray()) {
        Value merged = Fields(member, known->second);
        const Value changes = Fields(member, value);
        for (const auto& [field, changed] : changes.Fields()) merged.Set(field, changed);
        known->second = std::move(merged);
    } else {
        known->second = std::move(value);
    }
}

Node* Node::Child(std::string_view path) {
    const std::size_t slash = path.find('/');
    for (Node& child : children) {
        if (child.name != path.substr(0, slash)) continue;
        return slash == std::string_view::npos ? &child : child.Child(path.substr(slash + 1));
    }
    return nullptr;
}

// The nearest one, level by level.
Node* Node::FindDeep(std::string_view wanted) {
    std::vector<Node*> level{this};
    while (!level.empty()) {
        std::vector<Node*> next;
        for (Node* at : level) {
            for (Node& child : at->children) {
                if (child.name == wanted) return &child;
                next.push_back(&child);
            }
        }
        level = std::move(next);
    }
    return nullptr;
}

bool Node::Remove(std::string_view path) {
    const std::size_t slash = path.rfind('/');
    if (slash != std::string_view::npos) {
        Node* parent = Child(path.substr(0, slash));
        return parent && parent->Remove(path.substr(slash + 1));
    }
    if (std::erase_if(children, [&](const Node& child) { return child.name == path; }) > 0) return true;
    return std::any_of(children.begin(), children.end(), [&](Node& child) { return child.Remove(path); });
}

}  // namespace engine
