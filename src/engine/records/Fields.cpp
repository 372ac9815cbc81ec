#include "engine/records/Fields.h"

#include <cctype>
#include <charconv>
#include <stdexcept>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/records/CommonOperations.h"
#include "engine/records/UnreadFields.h"

namespace engine {

Fields Fields::Reader(const Value& from, ErrorHandler onError, Links* links) {
    Fields fields;
    fields.from = &from;
    fields.links = links;
    if (onError) fields.onError = std::make_shared<ErrorHandler>(std::move(onError));
    return fields;
}

Fields Fields::Writer(Value& to, Links* links) {
    Fields fields;
    fields.mode = Mode::Write;
    fields.to = &to;
    fields.links = links;
    return fields;
}

Fields Fields::Caller(Component& target, std::string name, const Value& argument) {
    Fields fields;
    fields.mode = Mode::Call;
    fields.callTarget = &target;
    fields.callName = std::move(name);
    fields.callArgument = &argument;
    return fields;
}

Fields Fields::Lister(std::vector<std::string>& operations) {
    Fields fields;
    fields.mode = Mode::List;
    fields.operations = &operations;
    return fields;
}

Fields Fields::NameLister(std::vector<std::string>& names) {
    Fields fields = Lister(names);
    fields.mode = Mode::ListNames;
    return fields;
}

Fields Fields::Storer(FieldStore& to, Links* links) {
    Fields fields;
    fields.mode = Mode::Store;
    fields.snapshot = &to;
    fields.links = links;
    return fields;
}

Fields Fields::Restorer(FieldStore& from, Links* links) {
    Fields fields = Storer(from, links);
    fields.mode = Mode::Restore;
    return fields;
}

const Value* Fields::Enter(const char* name) {
    path.emplace_back(name);
    const Value* member = from->Find(name);
    UnreadFields::Notice(*from, member);
    return member;
}

std::string Fields::PathText() const {
    std::string text;
    for (const std::string& step : path) text += (text.empty() || step.front() == '[' ? "" : ".") + step;
    return text;
}

bool Fields::Failed(const std::exception& error) {
    if (onError && (*onError)(PathText(), error.what())) return true;
    if (onError) return false;
    const std::string place = PathText();
    path.clear();  // named once, by the innermost
    throw std::runtime_error(place.empty() ? error.what() : place + ": " + error.what());
}

void Fields::Fail(const std::string& message) { throw std::runtime_error(message); }

std::int64_t Fields::ReadWhole(std::int64_t low, std::int64_t high) {
    const std::int64_t value = from->Whole();
    if (value < low || value > high) Fail("the number " + std::to_string(value) + " is out of range");
    return value;
}

int Fields::ReadNamed(const EnumNames& names) {
    const std::optional<int> value = names.Find(from->Text());
    if (!value) Fail("the name \"" + from->Text() + "\" is unknown here");
    return *value;
}

void Fields::ReadFloats(float* to, int count) {
    const auto& items = from->Items();
    if (items.size() != static_cast<std::size_t>(count)) Fail(std::to_string(count) + " numbers are expected");
    for (int i = 0; i < count; ++i) to[i] = static_cast<float>(items[static_cast<std::size_t>(i)].Fraction());
}

void Fields::Read(bool& value) { value = from->Bool(); }

void Fields::Read(std::string& value) {
    if (from->IsNull()) value.clear();
    else value = from->Text();
}

void Fields::Read(Value& value) { value = *from; }
void Fields::Read(glm::vec2& value) { ReadFloats(&value.x, 2); }
void Fields::Read(glm::vec3& value) { ReadFloats(&value.x, 3); }

void Fields::Read(glm::vec4& value) {
    if (from->IsText()) value = namedColour(from->Text());
    else ReadFloats(&value.x, 4);
}

void Fields::Write(const std::string& value) { *to = Value(value); }
void Fields::Write(const Value& value) { *to = value; }
void Fields::Write(const glm::vec2& value) { *to = Value(Value::Array{value.x, value.y}); }
void Fields::Write(const glm::vec3& value) { *to = Value(Value::Array{value.x, value.y, value.z}); }
void Fields::Write(const glm::vec4& value) { *to = Value(Value::Array{value.x, value.y, value.z, value.w}); }

Fields::Entries Fields::ItemsOf(const Value& list) {
    Entries items;
    if (list.IsNull()) return items;
    if (list.IsObject()) {
        std::map<std::int64_t, const Value*> byKey;
        for (const auto& [key, item] : list.Fields()) byKey.emplace(WholeKey(key), &item);
        for (const auto& [key, item] : byKey) items.emplace_back("[" + std::to_string(key) + "]", item);
        return items;
    }
    for (const Value& item : list.Items()) items.emplace_back("[" + std::to_string(items.size()) + "]", &item);
    return items;
}

Fields::Entries Fields::EntriesOf(const Value& map) {
    Entries entries;
    if (map.IsNull()) return entries;
    if (map.IsObject()) {
        for (const auto& [key, item] : map.Fields()) entries.emplace_back(key, &item);
        return entries;
    }
    std::size_t index = 0;
    for (const Value& item : map.Items()) {
        if (!item.IsNull()) entries.emplace_back(std::to_string(index), &item);
        ++index;
    }
    return entries;
}

void Fields::ReadEntries(const Entries& entries, const std::function<void(const std::string& name)>& read) {
    for (const auto& [name, entry] : entries) {
        path.push_back(name);
        try {
            const Below below(*this, *entry);
            read(name);
        } catch (const std::exception& error) {
            if (!Failed(error)) throw;
        }
        path.pop_back();
    }
}

std::int64_t Fields::WholeKey(const std::string& text) {
    std::int64_t key = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), key);
    if (error != std::errc() || end != text.data() + text.size()) Fail("the key \"" + text + "\" is not a whole number");
    return key;
}

Ref<Object> ObjectOf(const Ref<Entity>& entity) {
    if (const auto component = entity.As<Component>()) return component->object;
    return entity.As<Object>();
}

Object* Fields::AsObject(const Ref<Entity>& found) { return found ? ObjectOf(found).Get() : nullptr; }

Ref<Component> Fields::FindOn(const Ref<Entity>& found, const std::function<Component*(Component*)>& matches) {
    if (auto component = found.As<Component>(); component && matches(component.Get())) return component;
    if (Object* object = AsObject(found))
        for (Component* component : object->Components())
            if (matches(component)) return component;
    return nullptr;
}

std::map<std::string, CommonOperation>& CommonOperations() {
    static std::map<std::string, CommonOperation> operations;
    return operations;
}

bool CallByName(const Ref<Component>& target, const std::string& name, const Value& argument, Value* answer) {
    if (!target) return false;
    Fields caller = Fields::Caller(*target, name, argument);
    target->Describe(caller);
    if (answer) *answer = caller.answer;
    if (caller.called) return true;
    const auto common = CommonOperations().find(name);
    if (common == CommonOperations().end()) return false;
    common->second(target, argument);
    return true;
}

namespace {
// "shop.Close", which is no argument. A stop within words has no capital behind it.
bool IsCall(const Value& written) {
    if (!written.IsText()) return false;
    const std::string& text = written.Text();
    const std::size_t dot = text.rfind('.');
    return dot != std::string::npos && std::isupper(static_cast<unsigned char>(text[dot + 1]));
}
}  // namespace

bool BoundCall::Expand(const Value& written, Value& whole) {
    const Value& operation = written.IsArray() ? written[0] : written.IsObject() ? written["operation"] : written;
    const Value& target = written["target"];
    if (written.IsObject() && !target.IsNull() && !target.IsText()) return false;  // of a live object
    if (written.IsArray() && (written.Size() > 2 || IsCall(written[1])))
        throw std::runtime_error("each of several calls needs brackets of its own");
    std::string name = operation.Text(), on = target.IsText() ? target.Text() : std::string();
    if (const std::size_t dot = name.rfind('.'); dot != std::string::npos) {
        on = name.substr(0, dot);
        name = name.substr(dot + 1);
    }
    whole = Value::Members{
        {"target", on + "^" + name}, {"operation", name}, {"argument", written.IsArray() ? written[1] : written["argument"]}};
    return true;
}

bool BoundCall::ExpandList(const Value& written, Value& whole) {
    if (written.IsObject() && written.Find("bound")) return false;
    if (written.IsNull()) whole = Value::Members{{"bound", Value::EmptyArray()}};
    else if (written.IsArray() && !written[0].IsText()) whole = Value::Members{{"bound", written}};
    else whole = Value::Members{{"bound", Value::Array{written}}};
    return true;
}

void BoundCall::Describe(Fields& fields) {
    fields("target", target);
    fields("operation", operation);
    fields("argument", argument);
}

}  // namespace engine
