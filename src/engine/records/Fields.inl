// How each kind of field is read and written; part of Fields.h.
#pragma once

#define ENGINE_FIELD(name) f(#name, name)
#define ENGINE_CALL(name) f.Call(#name, &std::remove_pointer_t<decltype(this)>::name)

// "(M(a), M(b), …)". A macro can't call itself, so each step leaves the next one for the preprocessor's next pass.
#define ENGINE_FOR_EACH(M, ...) (ENGINE_64_PASSES(ENGINE_STEP(M, __VA_ARGS__)))
#define ENGINE_STEP(M, first, ...) M(first) __VA_OPT__(, ENGINE_NEXT_STEP ENGINE_PARENTHESES(M, __VA_ARGS__))
#define ENGINE_NEXT_STEP() ENGINE_STEP
#define ENGINE_PARENTHESES ()
#define ENGINE_64_PASSES(...) ENGINE_16_PASSES(ENGINE_16_PASSES(ENGINE_16_PASSES(ENGINE_16_PASSES(__VA_ARGS__))))
#define ENGINE_16_PASSES(...) ENGINE_4_PASSES(ENGINE_4_PASSES(ENGINE_4_PASSES(__VA_ARGS__)))
#define ENGINE_4_PASSES(...) ENGINE_PASS(ENGINE_PASS(ENGINE_PASS(ENGINE_PASS(__VA_ARGS__))))
#define ENGINE_PASS(...) __VA_ARGS__

namespace engine {

template <class T> void Fields::operator()(const char* name, T& value) {
    switch (mode) {
        case Mode::Read: return ReadMember(name, value);
        case Mode::Write: return WriteMember(name, value);
        case Mode::Store: return StoreMember(name, value);
        case Mode::Restore: return RestoreMember(name, value);
        case Mode::ListNames: return operations->push_back(name);
        default: return;
    }
}

// --- Members ---

// Reads from a value that lies below the present one, until the end of the block, however that ends.
class Fields::Below {
public:
    Below(Fields& fields, const Value& value) : fields(fields), above(std::exchange(fields.from, &value)) {}
    ~Below() { fields.from = above; }

private:
    Fields& fields;
    const Value* above;
};

template <class T> void Fields::ReadMember(const char* name, T& value) {
    const Value* member = Enter(name);
    try {
        if (member) {
            const Below below(*this, *member);
            Read(value);
        } else if (links) {
            Bind(name, value);
        }
    } catch (const std::exception& error) {
        if (!Failed(error)) throw;
    }
    Leave();
}

template <class T> void Fields::Bind(const char* name, Ref<T>& value) {
    if (const Ref<Entity> found = links->Unwritten(name)) value = Narrow<T>(found);
}

template <class T> void Fields::Bind(const char* name, std::vector<Ref<T>>& value) {
    const std::vector<Ref<Entity>> found = links->UnwrittenList(name);
    if (!found.empty()) value.clear();
    for (const Ref<Entity>& entry : found)
        if (Ref<T> narrow = Narrow<T>(entry)) value.push_back(narrow);
}

template <class T> void Fields::WriteMember(const char* name, const T& value) {
    Value member = Written(value);
    if (!to->IsObject()) *to = Value::EmptyObject();
    to->Fields().emplace_back(name, std::move(member));
}

template <class T> Value Fields::Written(const T& value) {
    Value written;
    Value* above = std::exchange(to, &written);
    Write(value);
    to = above;
    return written;
}

template <class T> Ref<T> Fields::Narrow(const Ref<Entity>& found) {
    if (!found) return nullptr;
    if constexpr (std::is_same_v<T, Entity>) return found;
    else if constexpr (std::is_same_v<T, Object>) return AsObject(found);
    else return FindOn(found, [](Component* component) -> Component* { return dynamic_cast<T*>(component); }).template As<T>();
}

template <class K> K Fields::KeyFromText(const std::string& text) {
    if constexpr (std::is_same_v<K, std::string>) return text;
    else if constexpr (NamedEnum<K>) {
        if (const std::optional<K> named = ValueNamed<K>(text)) return *named;
        return static_cast<K>(WholeKey(text));
    } else return static_cast<K>(WholeKey(text));
}

// --- Reading, a kind of value each; those without a template are in Fields.cpp ---

template <std::integral T> void Fields::Read(T& value) {
    constexpr auto HIGH = std::numeric_limits<T>::max();
    value = static_cast<T>(ReadWhole(static_cast<std::int64_t>(std::numeric_limits<T>::min()),
                                     HIGH > static_cast<std::uint64_t>(INT64_MAX) ? INT64_MAX : static_cast<std::int64_t>(HIGH)));
}

template <std::floating_point T> void Fields::Read(T& value) { value = static_cast<T>(from->Fraction()); }

template <class T>
    requires std::is_enum_v<T>
void Fields::Read(T& value) {
    if constexpr (NamedEnum<T>) {
        if (from->IsText()) {
            value = static_cast<T>(ReadNamed(EnumNames::Of<T>()));
            return;
        }
    }
    value = static_cast<T>(ReadWhole(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

template <TextRecord T> void Fields::Read(T& value) {
    const auto read = from->IsNull() ? std::optional<T>(T{}) : T::Parse(from->Text());
    if (!read) Fail("\"" + from->Text() + "\" can't be read here");
    value = *read;
}

template <class T> void Fields::Read(Ref<T>& value) {
    if (from->IsNull()) value = nullptr;
    else if (links) {
        const Ref<Entity> found = links->Resolve(*from);
        value = Narrow<T>(found);
        if (found && !value) Fail("what is named there is of another kind");
    } else if (from->IsEntity()) value = Narrow<T>(from->EntityRef());
    else Fail("a link to an object can't be read here");
}

template <class T> void Fields::Read(std::shared_ptr<T>& value) {
    if (from->IsNull()) {
        value = nullptr;
        return;
    }
    if constexpr (std::is_base_of_v<Asset, T>) {
        if (from->IsShared()) {
            value = std::const_pointer_cast<T>(std::static_pointer_cast<const T>(from->SharedRecord()));
            return;
        }
        if (from->IsText()) {
            if (!links && !commonLinks) Fail("a link to content can't be read here");
            value = std::dynamic_pointer_cast<T>((links ? links : commonLinks)->FindAsset(from->Text(), typeid(T)));
            return;
        }
    }
    if constexpr (Described<T>) {
        std::shared_ptr<T> record = MakeRecord<T>();
        if (!record) Fail("such a record can't be made here");
        Read(*record);
        value = std::move(record);
    } else {
        Fail("the name of a record is expected");
    }
}

template <class T> std::shared_ptr<T> Fields::MakeRecord() {
    if constexpr (requires {
                      { T::MakeFor(*from) } -> std::convertible_to<std::shared_ptr<T>>;
                  })
        return T::MakeFor(*from);
    else if constexpr (std::is_default_constructible_v<T>) return std::make_shared<T>();
    else return nullptr;
}

template <class T> void Fields::Read(std::optional<T>& value) {
    if (from->IsNull()) return value.reset();
    T inner{};
    Read(inner);
    value = std::move(inner);
}

// As an array of two, or as an object with "Item1" and "Item2".
template <class A, class B> void Fields::Read(std::pair<A, B>& value) {
    const Value& whole = *from;
    {
        const Below below(*this, whole.IsArray() ? whole[std::size_t(0)] : whole["Item1"]);
        Read(value.first);
    }
    const Below below(*this, whole.IsArray() ? whole[std::size_t(1)] : whole["Item2"]);
    Read(value.second);
}

template <class T> void Fields::Read(std::vector<T>& value) {
    value.clear();
    ReadEntries(ItemsOf(*from), [this, &value](const std::string&) {
        T entry{};
        Read(entry);
        value.push_back(std::move(entry));
    });
}

template <class T, std::size_t N> void Fields::Read(std::array<T, N>& value) {
    std::size_t index = 0;
    ReadEntries(ItemsOf(*from), [this, &value, &index](const std::string&) {
        if (index < N) Read(value[index++]);
    });
}

template <class K, class V> void Fields::Read(std::map<K, V>& value) { ReadMap(value); }
template <class K, class V> void Fields::Read(OrderedMap<K, V>& value) { ReadMap(value); }

template <class M> void Fields::ReadMap(M& value) {
    ReadEntries(EntriesOf(*from), [this, &value](const std::string& name) {
        const auto key = KeyFromText<typename M::key_type>(name);
        typename M::mapped_type entry{};
        Read(entry);
        value.insert_or_assign(key, std::move(entry));
    });
}

template <Described T>
    requires(!TextRecord<T>)
void Fields::Read(T& value) {
    if constexpr (requires(Value& whole) {
                      { T::Expand(*from, whole) } -> std::same_as<bool>;
                  }) {
        if (Value whole; T::Expand(*from, whole)) {
            const Below below(*this, whole);
            return value.Describe(*this);
        }
    }
    if (from->IsNull()) return;
    if (!from->IsObject()) Fail("an object is expected here");
    value.Describe(*this);
}

// --- Writing ---

template <class T>
    requires std::is_arithmetic_v<T> || std::is_enum_v<T>
void Fields::Write(const T& value) {
    if constexpr (std::is_enum_v<T>) *to = Value(static_cast<std::int64_t>(value));
    else *to = Value(value);
}

template <TextRecord T> void Fields::Write(const T& value) { *to = Value(value.ToText()); }

template <class T> void Fields::Write(const Ref<T>& value) {
    if (!value) *to = Value();
    else if (links) *to = links->Write(Ref<Entity>(value));
    else *to = Value(Ref<Entity>(value));
}

template <class T> void Fields::Write(const std::shared_ptr<T>& value) {
    if (!value) {
        *to = Value();
        return;
    }
    if constexpr (std::is_base_of_v<Asset, T>) {
        if (links) *to = Value(Value::Shared(value));
        else if constexpr (Described<T>) value->key.empty() ? Write(*value) : Write(value->key);
        else Write(value->key);
    } else {
        Write(*value);
    }
}

template <class T> void Fields::Write(const std::optional<T>& value) {
    if (value) Write(*value);
    else *to = Value();
}

template <class A, class B> void Fields::Write(const std::pair<A, B>& value) {
    *to = Value(Value::Members{{"Item1", Written(value.first)}, {"Item2", Written(value.second)}});
}

template <class T> void Fields::Write(const std::vector<T>& value) {
    Value::Array items;
    for (std::size_t i = 0; i < value.size(); ++i) items.push_back(Written<T>(value[i]));
    *to = Value(std::move(items));
}

template <class T, std::size_t N> void Fields::Write(const std::array<T, N>& value) {
    Value::Array items;
    for (const T& entry : value) items.push_back(Written(entry));
    *to = Value(std::move(items));
}

template <class K, class V> void Fields::Write(const std::map<K, V>& value) { WriteMap(value); }
template <class K, class V> void Fields::Write(const OrderedMap<K, V>& value) { WriteMap(value); }

template <class M> void Fields::WriteMap(const M& value) {
    Value::Members members;
    for (const auto& [key, entry] : value) {
        if constexpr (std::is_same_v<typename M::key_type, std::string>) members.emplace_back(key, Written(entry));
        else members.emplace_back(std::to_string(static_cast<std::int64_t>(key)), Written(entry));
    }
    *to = Value(std::move(members));
}

template <Described T>
    requires(!TextRecord<T>)
void Fields::Write(const T& value) {
    *to = Value::EmptyObject();
    const_cast<T&>(value).Describe(*this);
}

// --- Copies of live objects ---

template <class T> constexpr bool Fields::IsPlain() {
    if constexpr (IsRef<T>::value || IsShared<T>::value) return false;
    else if constexpr (IsOptional<T>::value || IsVector<T>::value || IsArray<T>::value) return IsPlain<typename T::value_type>();
    else if constexpr (IsPair<T>::value) return IsPlain<typename T::first_type>() && IsPlain<typename T::second_type>();
    else if constexpr (IsMap<T>::value) return IsPlain<typename T::mapped_type>();
    else return !Described<T>;
}

template <class T> constexpr bool Fields::IsAsset() {
    if constexpr (IsShared<T>::value) return std::is_base_of_v<Asset, typename T::element_type>;
    else return false;
}

template <class T> constexpr bool Fields::IsRecordList() {
    if constexpr (IsVector<T>::value) return Described<typename T::value_type>;
    else return false;
}

// The copy of what lies within the copied tree; all else is shared.
template <class T> Ref<T> Fields::CopyOf(const Ref<T>& original) {
    T* target = original.Get();
    if (!target) return nullptr;
    Entity* copy = target->identity->copy;
    return copy ? Ref<T>(dynamic_cast<T*>(copy)) : original;
}

template <class T> void Fields::StoreMember(const char* name, T& value) {
    if constexpr (IsPlain<T>() || IsRef<T>::value || IsRefList<T>::value) {
        snapshot->Push<T>(name, depth, value);
    } else if constexpr (IsAsset<T>()) {
        snapshot->Push<T>(name, depth, value);
    } else if constexpr (Described<T>) {
        snapshot->Push<std::size_t>(name, depth++, 1);
        value.Describe(*this);
        --depth;
    } else if constexpr (IsRecordList<T>()) {
        snapshot->Push<std::size_t>(name, depth++, value.size());
        for (auto& entry : value) entry.Describe(*this);
        --depth;
    } else {
        Value written;
        Writer(written, links).Write(value);
        snapshot->Push<Value>(name, depth, std::move(written));
    }
}

template <class T> void Fields::RestoreMember(const char* name, T& value) {
    if constexpr (IsPlain<T>()) {
        if (T* stored = snapshot->Take<T>(name, depth)) value = std::move(*stored);
    } else if constexpr (IsRef<T>::value) {
        if (T* stored = snapshot->Take<T>(name, depth)) value = CopyOf(*stored);
    } else if constexpr (IsRefList<T>::value) {
        T* stored = snapshot->Take<T>(name, depth);
        if (!stored) return;
        for (auto& entry : *stored) entry = CopyOf(entry);
        value = std::move(*stored);
    } else if constexpr (IsAsset<T>()) {
        if (T* stored = snapshot->Take<T>(name, depth)) value = std::move(*stored);
    } else if constexpr (Described<T>) {
        if (!snapshot->Take<std::size_t>(name, depth)) return;
        ++depth;
        value.Describe(*this);
        --depth;
    } else if constexpr (IsRecordList<T>()) {
        const std::size_t* count = snapshot->Take<std::size_t>(name, depth);
        if (!count) return;
        value.clear();
        value.resize(*count);
        ++depth;
        for (auto& entry : value) entry.Describe(*this);
        --depth;
    } else if (const Value* written = snapshot->Take<Value>(name, depth)) {
        Reader(*written, {}, links).Read(value);
    }
}

// The common kinds are compiled once, in CommonFields.cpp.
extern template void Fields::operator()(const char*, bool&);
extern template void Fields::operator()(const char*, int&);
extern template void Fields::operator()(const char*, std::int64_t&);
extern template void Fields::operator()(const char*, float&);
extern template void Fields::operator()(const char*, double&);
extern template void Fields::operator()(const char*, std::string&);
extern template void Fields::operator()(const char*, Value&);
extern template void Fields::operator()(const char*, glm::vec2&);
extern template void Fields::operator()(const char*, glm::vec3&);
extern template void Fields::operator()(const char*, glm::vec4&);
extern template void Fields::operator()(const char*, std::vector<bool>&);
extern template void Fields::operator()(const char*, std::vector<int>&);
extern template void Fields::operator()(const char*, std::vector<float>&);
extern template void Fields::operator()(const char*, std::vector<std::string>&);
extern template void Fields::operator()(const char*, std::vector<glm::vec3>&);
extern template void Fields::operator()(const char*, std::vector<glm::vec4>&);
extern template void Fields::operator()(const char*, OrderedMap<int, int>&);
extern template void Fields::operator()(const char*, Ref<Object>&);
extern template void Fields::operator()(const char*, std::vector<Ref<Object>>&);

}  // namespace engine
