#include "engine/records/Fields.h"

#include <charconv>
#include <stdexcept>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Object.h"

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

const Value* Fields::Enter(const char* name) {
    path.emplace_back(name);
    return from->Find(name);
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
    path.clear();       // named once, by the innermost
    throw std::runtime_error(place.empty() ? error.what() : place + ": " + error.what());
}

void Fields::Fail(const std::string& message) { throw std::runtime_error(message); }

std::int64_t Fields::ReadWhole(std::int64_t low, std::int64_t high) {
    const std::int64_t value = from->Whole();
    if (value < low || value > high) Fail("the number " + std::to_string(value) + " is out of range");
    return value;
}

void Fields::ReadFloats(float* to, int count) {
    const auto& items = from->Items();
    if (items.size() != static_cast<std::size_t>(count)) Fail(std::to_string(count) + " numbers are expected");
    for (int i = 0; i < count; ++i) to[i] = static_cast<float>(items[static_cast<std::size_t>(i)].Fraction());
}

Value::Members Fields::EntriesOf(const Value& map) {
    if (map.IsObject()) return map.Fields();
    Value::Members entries;
    std::size_t index = 0;
    for (const Value& item : map.Items()) {
        if (!item.IsNull()) entries.emplace_back(std::to_string(index), item);
        ++index;
    }
    return entries;
}

std::int64_t Fields::WholeKey(const std::string& text) {
    std::int64_t key = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), key);
    if (error != std::errc() || end != text.data() + text.size()) Fail("the key \"" + text + "\" is not a whole number");
    return key;
}

Object* Fields::AsObject(const Ref<Entity>& found) {
    if (auto object = found.As<Object>()) return object.Get();
    if (auto component = found.As<Component>()) return component->object.Get();
    return nullptr;
}

Ref<Component> Fields::FindOn(const Ref<Entity>& found, const std::function<Component*(Component*)>& matches) {
    if (auto component = found.As<Component>(); component && matches(component.Get())) return component;
    if (Object* object = AsObject(found))
        for (Component* component : object->Components())
            if (matches(component)) return component;
    return nullptr;
}

bool CallByName(const Ref<Component>& target, const std::string& name, const Value& argument, Value* answer) {
    if (!target) return false;
    Fields caller = Fields::Caller(*target, name, argument);
    target->Describe(caller);
    if (answer) *answer = caller.answer;
    return caller.called;
}

void BoundCall::Describe(Fields& fields) {
    fields("target", target);
    fields("operation", operation);
    fields("argument", argument);
}

} // namespace engine
