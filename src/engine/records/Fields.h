#pragma once

#include <array>
#include <concepts>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/core/Ref.h"
#include "engine/records/EnumNames.h"
#include "engine/records/FieldStore.h"
#include "engine/records/OrderedMap.h"
#include "engine/records/Value.h"

namespace engine {

class Component;
class Object;
class Fields;

// A record that lives once in content and is named by its key: a field that holds one is written as
// the key and read as the one instance. All other shared records are written and copied whole.
struct Asset {
    std::string key;
    virtual ~Asset() = default;
};

template <class T>
concept Described = requires(T& value, Fields& fields) { value.Describe(fields); };

// Written as a text: a date, a version. `Parse` answers none for a text that is no such thing.
template <class T>
concept TextRecord = requires(const T& value, std::string_view text) {
    { value.ToText() } -> std::convertible_to<std::string>;
    { T::Parse(text) } -> std::same_as<std::optional<T>>;
};

// One function a type, `void Describe(Fields& f)`, reads and writes it, in this order:
//
//     void Bomb::Describe(Fields& f) {
//         Component::Describe(f);
//         FIELDS(radius, damage);
//         CALLS(Explode);
//     }
//
// Reading: unknown members are ignored, missing ones keep their defaults, arrays are replaced, maps merge.
// A record may also have
//     static std::shared_ptr<T> MakeFor(const Value& written);    // the derived kind that a shared record is
//     static bool Expand(const Value& written, Value& whole);     // the full form of what authors wrote shorter; false: it is full
class Fields {
public:
    // What surrounds a component that is read: resolves links to objects, components and content.
    struct Links {
        virtual ~Links() = default;
        // What a written link means; throws when it names nothing.
        virtual Ref<Entity> Resolve(const Value& link) = 0;
        // What a link that was left out binds to: the child that bears the field's name.
        virtual Ref<Entity> Unwritten(const std::string& field) = 0;
        virtual std::vector<Ref<Entity>> UnwrittenList(const std::string& field) = 0;
        virtual Value Write(const Ref<Entity>& target) = 0;
        virtual std::shared_ptr<Asset> FindAsset(const std::string& key, const std::type_info& type) = 0;
    };
    // Told of a member that can't be read, with its path; true skips it, false (and no handler) throws.
    using ErrorHandler = std::function<bool(const std::string& path, const std::string& message)>;

    static Fields Reader(const Value& from, ErrorHandler onError = {}, Links* links = nullptr);
    static Fields Writer(Value& to, Links* links = nullptr);
    // Describes only to run the operation `name` of `target`.
    static Fields Caller(Component& target, std::string name, const Value& argument);
    // Describes only to list the operations, or the names of the fields.
    static Fields Lister(std::vector<std::string>& operations);
    static Fields NameLister(std::vector<std::string>& names);
    // Copies a live object: first its fields go into the snapshot, then from there into the copy.
    static Fields Storer(FieldStore& to, Links* links);
    static Fields Restorer(FieldStore& from, Links* links);

    bool Reading() const { return mode == Mode::Read || mode == Mode::Restore; }
    bool Writing() const { return mode == Mode::Write || mode == Mode::Store; }

    // A field under the name that it is written by; `FIELDS` says it for those that are written by their own.
    template <class T> void operator()(const char* name, T& value);

    // An operation that content may call by name, with no or one argument; `bool` answers are conditions.
    template <class C, class R, class... A> void Call(const char* name, R (C::*method)(A...)) {
        static_assert(sizeof...(A) <= 1);
        if (mode == Mode::List) operations->push_back(name);
        if (mode != Mode::Call || called || callName != name) return;
        called = true;
        C& target = static_cast<C&>(*callTarget);
        if constexpr (sizeof...(A) == 0) {
            if constexpr (std::is_void_v<R>) (target.*method)();
            else answer = Value((target.*method)());
        } else {
            std::tuple<std::decay_t<A>...> arguments;
            Fields reader = Reader(*callArgument, {}, links);
            if (!callArgument->IsNull()) reader.Read(std::get<0>(arguments));
            if constexpr (std::is_void_v<R>) (target.*method)(std::get<0>(arguments));
            else answer = Value((target.*method)(std::get<0>(arguments)));
        }
    }
    // Links of records that are read outside a template; content sets it.
    static inline Links* commonLinks = nullptr;
    // What a colour's text means: "#RRGGBB", "#RRGGBBAA" or a name of the theme; views set it.
    static inline std::function<glm::vec4(const std::string&)> namedColour;

    bool called = false;  // the operation was found
    Value answer;         // what it answered

    // --- One value, without a name: an overload for each kind ---
    void Read(bool& value);
    void Read(std::string& value);
    void Read(Value& value);
    void Read(glm::vec2& value);
    void Read(glm::vec3& value);
    void Read(glm::vec4& value);  // also a colour's text
    template <std::integral T> void Read(T& value);
    template <std::floating_point T> void Read(T& value);
    template <class T>
        requires std::is_enum_v<T>
    void Read(T& value);
    template <TextRecord T> void Read(T& value);
    template <class T> void Read(Ref<T>& value);
    template <class T> void Read(std::shared_ptr<T>& value);
    template <class T> void Read(std::optional<T>& value);
    template <class A, class B> void Read(std::pair<A, B>& value);
    template <class T> void Read(std::vector<T>& value);
    template <class T, std::size_t N> void Read(std::array<T, N>& value);
    template <class K, class V> void Read(std::map<K, V>& value);
    template <class K, class V> void Read(OrderedMap<K, V>& value);
    template <Described T>
        requires(!TextRecord<T>)
    void Read(T& value);

    void Write(const std::string& value);
    void Write(const Value& value);
    void Write(const glm::vec2& value);
    void Write(const glm::vec3& value);
    void Write(const glm::vec4& value);
    template <class T>
        requires std::is_arithmetic_v<T> || std::is_enum_v<T>
    void Write(const T& value);
    template <TextRecord T> void Write(const T& value);
    template <class T> void Write(const Ref<T>& value);
    template <class T> void Write(const std::shared_ptr<T>& value);
    template <class T> void Write(const std::optional<T>& value);
    template <class A, class B> void Write(const std::pair<A, B>& value);
    template <class T> void Write(const std::vector<T>& value);
    template <class T, std::size_t N> void Write(const std::array<T, N>& value);
    template <class K, class V> void Write(const std::map<K, V>& value);
    template <class K, class V> void Write(const OrderedMap<K, V>& value);
    template <Described T>
        requires(!TextRecord<T>)
    void Write(const T& value);

private:
    enum class Mode { Read, Write, Call, List, ListNames, Store, Restore };

    template <class T> struct IsRef : std::false_type {};
    template <class T> struct IsRef<Ref<T>> : std::true_type {};
    template <class T> struct IsRefList : std::false_type {};
    template <class T> struct IsRefList<std::vector<Ref<T>>> : std::true_type {};
    template <class T> struct IsShared : std::false_type {};
    template <class T> struct IsShared<std::shared_ptr<T>> : std::true_type {};
    template <class T> struct IsOptional : std::false_type {};
    template <class T> struct IsOptional<std::optional<T>> : std::true_type {};
    template <class T> struct IsPair : std::false_type {};
    template <class A, class B> struct IsPair<std::pair<A, B>> : std::true_type {};
    template <class T> struct IsVector : std::false_type {};
    template <class T> struct IsVector<std::vector<T>> : std::true_type {};
    template <class T> struct IsArray : std::false_type {};
    template <class T, std::size_t N> struct IsArray<std::array<T, N>> : std::true_type {};
    template <class T> struct IsMap : std::false_type {};
    template <class K, class V> struct IsMap<OrderedMap<K, V>> : std::true_type {};
    template <class K, class V> struct IsMap<std::map<K, V>> : std::true_type {};

    // Copied as it is: holds neither links nor shared records.
    template <class T> static constexpr bool IsPlain();
    template <class T> static constexpr bool IsAsset();
    template <class T> static constexpr bool IsRecordList();

    template <class T> void StoreMember(const char* name, T& value);
    template <class T> void RestoreMember(const char* name, T& value);
    template <class T> static Ref<T> CopyOf(const Ref<T>& original);
    class Below;
    template <class T> void ReadMember(const char* name, T& value);
    template <class T> void WriteMember(const char* name, const T& value);
    template <class T> Value Written(const T& value);
    template <class M> void ReadMap(M& value);
    template <class M> void WriteMap(const M& value);
    template <class T> std::shared_ptr<T> MakeRecord();
    // A link that was left out binds to the child that bears the field's name; all else keeps its default.
    template <class T> void Bind(const char* name, Ref<T>& value);
    template <class T> void Bind(const char* name, std::vector<Ref<T>>& value);
    template <class T> void Bind(const char*, T&) {}
    template <class T> Ref<T> Narrow(const Ref<Entity>& found);
    template <class K> K KeyFromText(const std::string& text);

    // The non-template part, in Fields.cpp.
    const Value* Enter(const char* name);  // none when the member is absent
    void Leave() { path.pop_back(); }
    bool Failed(const std::exception& error);  // true: skipped
    std::string PathText() const;
    std::int64_t ReadWhole(std::int64_t low, std::int64_t high);  // throws when out of range
    int ReadNamed(const EnumNames& names);                        // throws for an unknown name
    void ReadFloats(float* to, int count);
    // A list may be written as an object with whole-number keys, a map as an array with holes.
    using Entries = std::vector<std::pair<std::string, const Value*>>;
    static Entries ItemsOf(const Value& list);  // named by their index, as "[2]"
    static Entries EntriesOf(const Value& map);
    // Calls `read` within each entry, and goes on with the next one when what failed may be skipped.
    void ReadEntries(const Entries& entries, const std::function<void(const std::string& name)>& read);
    static Ref<Component> FindOn(const Ref<Entity>& found, const std::function<Component*(Component*)>& matches);
    static Object* AsObject(const Ref<Entity>& found);
    [[noreturn]] static void Fail(const std::string& message);
    static std::int64_t WholeKey(const std::string& text);

    Mode mode = Mode::Read;
    const Value* from = nullptr;
    Value* to = nullptr;
    Links* links = nullptr;
    std::shared_ptr<ErrorHandler> onError;
    std::vector<std::string> path;
    Component* callTarget = nullptr;
    std::string callName;
    const Value* callArgument = nullptr;
    std::vector<std::string>* operations = nullptr;
    FieldStore* snapshot = nullptr;
    int depth = 0;
};

// A record's compact JSON, and back. Reading starts from what `record` holds.
template <class T> std::string ToJson(const T& record) {
    Value value;
    Fields::Writer(value).Write(record);
    return value.ToJson();
}
template <class T> void FromValue(const Value& value, T& record, Fields::ErrorHandler onError = {}) {
    Fields::Reader(value, std::move(onError)).Read(record);
}
template <class T> void FromJson(std::string_view json, T& record, Fields::ErrorHandler onError = {}) {
    FromValue(Value::Parse(json), record, std::move(onError));
}
template <class T> Value ToValue(const T& record) {
    Value value;
    Fields::Writer(value).Write(record);
    return value;
}

// Runs the operation `name` of a component, as clips, buttons and events do. False: it has none.
bool CallByName(const Ref<Component>& target, const std::string& name, const Value& argument = {}, Value* answer = nullptr);

}  // namespace engine

// Within `Describe(Fields& f)`: the fields, and the operations that content may call, by their own names. Up to 64 each.
#define FIELDS(...) ENGINE_FOR_EACH(ENGINE_FIELD, __VA_ARGS__)
#define CALLS(...) ENGINE_FOR_EACH(ENGINE_CALL, __VA_ARGS__)

#include "engine/records/Fields.inl"
