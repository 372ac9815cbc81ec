#include "engine/records/Value.h"

#include <cmath>
#include <stdexcept>

#include <nlohmann/json.hpp>

#include "engine/text/Numbers.h"

namespace engine {

namespace {
const Value NOTHING;

std::string KindOf(const Value& value) {
    if (value.IsNull()) return "nothing";
    if (value.IsBool()) return "a truth value";
    if (value.IsNumber()) return "the number " + value.ToText();
    if (value.IsText()) return "the text \"" + value.Text().substr(0, 40) + "\"";
    if (value.IsArray()) return "a list";
    if (value.IsObject()) return "an object";
    return "a live object";
}

[[noreturn]] void Expected(const char* what, const Value& found) {
    throw std::runtime_error(std::string(what) + " is expected, found " + KindOf(found));
}
}  // namespace

bool Value::Bool() const {
    if (const bool* value = std::get_if<bool>(&data)) return *value;
    Expected("true or false", *this);
}

std::int64_t Value::Whole() const {
    if (const auto* value = std::get_if<std::int64_t>(&data)) return *value;
    if (IsFraction()) {
        const double value = Fraction();
        if (value == std::floor(value) && std::abs(value) < 9.2e18) return static_cast<std::int64_t>(value);
    }
    Expected("a whole number", *this);
}

double Value::Fraction() const {
    if (const double* value = std::get_if<double>(&data)) return *value;
    if (const float* value = std::get_if<float>(&data)) return *value;
    if (const auto* value = std::get_if<std::int64_t>(&data)) return static_cast<double>(*value);
    if (IsText()) {
        if (Text() == "Infinity") return HUGE_VAL;
        if (Text() == "-Infinity") return -HUGE_VAL;
    }
    Expected("a number", *this);
}

const std::string& Value::Text() const {
    if (const auto* value = std::get_if<std::string>(&data)) return *value;
    Expected("a text", *this);
}

const Value::Array& Value::Items() const {
    if (const auto* value = std::get_if<Array>(&data)) return *value;
    Expected("a list", *this);
}
Value::Array& Value::Items() { return const_cast<Array&>(std::as_const(*this).Items()); }

const Value::Members& Value::Fields() const {
    if (const auto* value = std::get_if<Members>(&data)) return *value;
    Expected("an object", *this);
}
Value::Members& Value::Fields() { return const_cast<Members&>(std::as_const(*this).Fields()); }

const Value* Value::Find(std::string_view name) const {
    if (!IsObject()) return nullptr;
    for (const auto& [key, value] : Fields())
        if (key == name) return &value;
    return nullptr;
}

const Value& Value::operator[](std::string_view name) const {
    const Value* found = Find(name);
    return found ? *found : NOTHING;
}

const Value& Value::operator[](std::size_t index) const { return IsArray() && index < Items().size() ? Items()[index] : NOTHING; }

Value& Value::Set(std::string_view name, Value value) {
    if (IsNull()) data = Members{};
    for (auto& [key, existing] : Fields())
        if (key == name) return existing = std::move(value);
    return Fields().emplace_back(std::string(name), std::move(value)).second;
}

bool Value::Remove(std::string_view name) {
    return IsObject() && std::erase_if(Fields(), [&](const auto& member) { return member.first == name; }) > 0;
}

std::size_t Value::Size() const { return IsArray() ? Items().size() : IsObject() ? Fields().size() : 0; }

Value::Value() = default;
Value::Value(std::nullptr_t) {}
Value::Value(bool value) : data(value) {}
Value::Value(std::int64_t value) : data(value) {}
Value::Value(float value) : data(value) {}
Value::Value(double value) : data(value) {}
Value::Value(std::string value) : data(std::move(value)) {}
Value::Value(std::string_view value) : data(std::string(value)) {}
Value::Value(const char* value) : data(std::string(value)) {}
Value::Value(Array value) : data(std::move(value)) {}
Value::Value(Members value) : data(std::move(value)) {}
Value::Value(Ref<Entity> value) : data(std::move(value)) {}
Value::Value(Shared value) : data(std::move(value)) {}
Value::Value(const Value& other) = default;
Value::Value(Value&& other) noexcept = default;
Value& Value::operator=(const Value& other) = default;
Value& Value::operator=(Value&& other) noexcept = default;
Value::~Value() = default;

bool Value::operator==(const Value& other) const { return data == other.data; }

namespace {
void WriteText(std::string& out, const std::string& text) {
    out += nlohmann::json(text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

void WriteNumber(std::string& out, const Value& number) {
    const std::string text = number.IsWhole()    ? ToText(number.Whole())
                             : number.IsSingle() ? ToText(static_cast<float>(number.Fraction()))
                                                 : ToText(number.Fraction());
    const bool isWord = text.find_first_of("aI") != std::string::npos;  // "NaN", "-Infinity"
    if (isWord) out += '"' + text + '"';
    else out += text;
    if (number.IsFraction() && text.find_first_of(".eaI") == std::string::npos) out += ".0";
}

void WriteValue(std::string& out, const Value& value, int indent, int depth) {
    auto newLine = [&](int at) {
        if (indent > 0) out += '\n' + std::string(static_cast<std::size_t>(at * indent), ' ');
    };
    if (value.IsBool()) out += value.Bool() ? "true" : "false";
    else if (value.IsNumber()) WriteNumber(out, value);
    else if (value.IsText()) WriteText(out, value.Text());
    else if (value.IsArray() || value.IsObject()) {
        const bool list = value.IsArray();
        out += list ? '[' : '{';
        bool first = true;
        auto begin = [&] {
            if (!std::exchange(first, false)) out += ',';
            newLine(depth + 1);
        };
        if (list) {
            for (const Value& item : value.Items()) {
                begin();
                WriteValue(out, item, indent, depth + 1);
            }
        } else {
            for (const auto& [key, item] : value.Fields()) {
                begin();
                WriteText(out, key);
                out += indent > 0 ? ": " : ":";
                WriteValue(out, item, indent, depth + 1);
            }
        }
        if (!first) newLine(depth);
        out += list ? ']' : '}';
    } else out += "null";
}

// Takes values as they are read. The library's own objects that keep their order compare each name with all before it.
class Reader : public nlohmann::json::json_sax_t {
public:
    Value whole;

    bool null() override { return Add({}); }
    bool boolean(bool value) override { return Add(value); }
    bool number_integer(std::int64_t value) override { return Add(value); }
    bool number_unsigned(std::uint64_t value) override {
        return Add(value > static_cast<std::uint64_t>(INT64_MAX) ? Value(static_cast<double>(value)) : Value(value));
    }
    bool number_float(double value, const std::string&) override { return Add(value); }
    bool string(std::string& value) override { return Add(std::move(value)); }
    bool binary(nlohmann::json::binary_t&) override { return false; }
    bool start_object(std::size_t) override { return Add(Value::EmptyObject(), /*opens=*/true); }
    bool start_array(std::size_t) override { return Add(Value::EmptyArray(), /*opens=*/true); }
    bool end_object() override { return End(); }
    bool end_array() override { return End(); }
    bool key(std::string& name) override {
        open.back()->Fields().emplace_back(std::move(name), Value());
        return true;
    }
    bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception& error) override {
        throw std::runtime_error(error.what());
    }

private:
    bool Add(Value value, bool opens = false) {
        constexpr std::size_t DEEPEST = 200;  // what comes from elsewhere must not exhaust the stack
        if (open.size() > DEEPEST) throw std::runtime_error("lists and objects lie too deep within each other");
        Value& place = open.empty()             ? whole
                       : open.back()->IsArray() ? open.back()->Items().emplace_back()
                                                : open.back()->Fields().back().second;
        place = std::move(value);
        if (opens) open.push_back(&place);
        return true;
    }
    bool End() {
        open.pop_back();
        return true;
    }

    std::vector<Value*> open;  // lists and objects, each within the one before
};
}  // namespace

std::string Value::ToJson(int indent) const {
    std::string out;
    WriteValue(out, *this, indent, 0);
    return out;
}

std::string Value::ToText() const { return IsText() ? Text() : IsNull() ? std::string() : ToJson(); }

Value Value::Parse(std::string_view json, bool authored) {
    Reader reader;
    nlohmann::json::sax_parse(json, &reader, nlohmann::json::input_format_t::json, true, authored);
    return std::move(reader.whole);
}

}  // namespace engine
