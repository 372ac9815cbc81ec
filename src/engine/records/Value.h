#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/Ref.h"

namespace engine {

// Any JSON value, with members in their written order. Whole numbers and fractions stay distinct,
// and so do single and double precision, so that numbers are written as short as they can be read back.
// Within the process a value may also hold a live object or a shared record; neither is ever written out.
class Value {
public:
    using Array = std::vector<Value>;
    using Members = std::vector<std::pair<std::string, Value>>;
    using Shared = std::shared_ptr<const void>;

    // All out of line: inline, every source would compile the whole variant.
    Value();
    Value(std::nullptr_t);
    Value(bool value);
    Value(std::int64_t value);
    template <class T>
        requires(std::is_integral_v<T> && !std::is_same_v<T, bool>)
    Value(T value) : Value(static_cast<std::int64_t>(value)) {}
    Value(float value);
    Value(double value);
    Value(std::string value);
    Value(std::string_view value);
    Value(const char* value);
    Value(Array value);
    Value(Members value);
    Value(Ref<Entity> value);
    Value(Shared value);
    Value(const Value& other);
    Value(Value&& other) noexcept;
    Value& operator=(const Value& other);
    Value& operator=(Value&& other) noexcept;
    ~Value();
    static Value EmptyArray() { return Value(Array{}); }
    static Value EmptyObject() { return Value(Members{}); }

    bool IsNull() const { return std::holds_alternative<std::monostate>(data); }
    bool IsBool() const { return std::holds_alternative<bool>(data); }
    bool IsWhole() const { return std::holds_alternative<std::int64_t>(data); }
    bool IsFraction() const { return std::holds_alternative<double>(data) || std::holds_alternative<float>(data); }
    bool IsSingle() const { return std::holds_alternative<float>(data); }
    bool IsNumber() const { return IsWhole() || IsFraction(); }
    bool IsText() const { return std::holds_alternative<std::string>(data); }
    bool IsArray() const { return std::holds_alternative<Array>(data); }
    bool IsObject() const { return std::holds_alternative<Members>(data); }
    bool IsEntity() const { return std::holds_alternative<Ref<Entity>>(data); }
    bool IsShared() const { return std::holds_alternative<Shared>(data); }

    // These throw a std::runtime_error that tells what was found instead. A fraction without
    // a fractional part reads as a whole number; any number reads as a fraction.
    bool Bool() const;
    std::int64_t Whole() const;
    double Fraction() const;
    const std::string& Text() const;
    const Array& Items() const;
    Array& Items();
    const Members& Fields() const;
    Members& Fields();
    const Ref<Entity>& EntityRef() const { return std::get<Ref<Entity>>(data); }
    const Shared& SharedRecord() const { return std::get<Shared>(data); }

    // Member or item; none (a null value) when absent.
    const Value* Find(std::string_view name) const;
    const Value& operator[](std::string_view name) const;
    const Value& operator[](std::size_t index) const;
    Value& Set(std::string_view name, Value value);  // replaces or appends; a null value becomes an object
    bool Remove(std::string_view name);
    std::size_t Size() const;  // items or members; 0 for all else

    // Compact JSON; `indent` > 0 spreads it over lines. Broken UTF-8 is repaired.
    std::string ToJson(int indent = 0) const;
    // The value as a person would write it: text bare, everything else as JSON.
    std::string ToText() const;
    // Throws a std::runtime_error with line and column. Comments are allowed in authored files.
    static Value Parse(std::string_view json, bool authored = false);

    bool operator==(const Value& other) const;

private:
    std::variant<std::monostate, bool, std::int64_t, double, float, std::string, Array, Members, Ref<Entity>, Shared> data;
};

}  // namespace engine
