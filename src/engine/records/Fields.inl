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

template <class T> void Fields::ReadMember(const char* name, T& value) {
    const Value* member = Enter(name);
    try {
        if (member) {
            const Value* outer = std::exchange(from, member);
            try {
                Read(value);
            } catch (...) {
                from = outer;
                throw;
            }
            from = outer;
        } else if (links) {
            if constexpr (IsRef<T>::value) {
                if (Ref<Entity> found = links->Unwritten(name)) value = Narrow<std::remove_reference_t<decltype(*value)>>(found);
            } else if constexpr (IsRefList<T>::value) {
                std::vector<Ref<Entity>> found = links->UnwrittenList(name);
                if (!found.empty()) value.clear();
                for (const Ref<Entity>& entry : found)
                    if (auto narrow = Narrow<std::remove_reference_t<decltype(*value[0])>>(entry)) value.push_back(narrow);
            }
        }
    } catch (const std::exception& error) {
        if (!Failed(error)) throw;
    }
    Leave();
}

template <class T> void Fields::WriteMember(const char* name, const T& value) {
    Value member;
    Value* outer = std::exchange(to, &member);
    Write(value);
    to = outer;
    if (!to->IsObject()) *to = Value::EmptyObject();
    to->Fields().emplace_back(name, std::move(member));
}

template <class T> Ref<T> Fields::Narrow(const Ref<Entity>& found) {
    if (!found) return nullptr;
    if constexpr (std::is_same_v<T, Object> || std::is_same_v<T, Entity>) {
        if constexpr (std::is_same_v<T, Object>) return AsObject(found);
        else return found;
    } else {
        return FindOn(found, [](Component* component) -> Component* { return dynamic_cast<T*>(component); }).template As<T>();
    }
}

template <class K> K Fields::KeyFromText(const std::string& text) {
    if constexpr (std::is_same_v<K, std::string>) return text;
    else if constexpr (NamedEnum<K>) {
        if (const std::optional<K> named = ValueNamed<K>(text)) return *named;
        return static_cast<K>(WholeKey(text));
    } else return static_cast<K>(WholeKey(text));
}

template <class T> void Fields::Read(T& value) {
    if constexpr (std::is_same_v<T, bool>) {
        value = from->Bool();
    } else if constexpr (std::is_enum_v<T>) {
        if constexpr (NamedEnum<T>) {
            if (from->IsText()) {
                value = static_cast<T>(ReadNamed(EnumNames::Of<T>()));
                return;
            }
        }
        value = static_cast<T>(ReadWhole(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
    } else if constexpr (std::is_integral_v<T>) {
        constexpr auto HIGH = std::numeric_limits<T>::max();
        value = static_cast<T>(ReadWhole(static_cast<std::int64_t>(std::numeric_limits<T>::min()),
                                         HIGH > static_cast<std::uint64_t>(INT64_MAX) ? INT64_MAX : static_cast<std::int64_t>(HIGH)));
    } else if constexpr (std::is_floating_point_v<T>) {
        value = static_cast<T>(from->Fraction());
    } else if constexpr (std::is_same_v<T, std::string>) {
        if (from->IsNull()) value.clear();
        else value = from->Text();
    } else if constexpr (std::is_same_v<T, Value>) {
        value = *from;
    } else if constexpr (std::is_same_v<T, glm::vec2>) {
        ReadFloats(&value.x, 2);
    } else if constexpr (std::is_same_v<T, glm::vec3>) {
        ReadFloats(&value.x, 3);
    } else if constexpr (std::is_same_v<T, glm::vec4>) {
        if (from->IsText()) value = ColourFromText(from->Text());
        else ReadFloats(&value.x, 4);
    } else if constexpr (TextRecord<T>) {
        const auto read = from->IsNull() ? std::optional<T>(T{}) : T::Parse(from->Text());
        if (!read) Fail("\"" + from->Text() + "\" can't be read here");
        value = *read;
    } else if constexpr (IsRef<T>::value) {
        using Target = std::remove_reference_t<decltype(*value)>;
        if (from->IsNull()) value = nullptr;
        else if (links) {
            const Ref<Entity> found = links->Resolve(*from);
            value = Narrow<Target>(found);
            if (found && !value) Fail("what is named there is of another kind");
        } else if (from->IsEntity()) value = Narrow<Target>(from->EntityRef());
        else Fail("a link to an object can't be read here");
    } else if constexpr (IsShared<T>::value) {
        using Record = typename T::element_type;
        if (from->IsNull()) {
            value = nullptr;
            return;
        }
        if constexpr (std::is_base_of_v<Asset, Record>) {
            if (from->IsShared()) {
                value = std::const_pointer_cast<Record>(std::static_pointer_cast<const Record>(from->SharedRecord()));
                return;
            }
            if (from->IsText()) {
                if (!links && !commonLinks) Fail("a link to content can't be read here");
                value = std::dynamic_pointer_cast<Record>((links ? links : commonLinks)->FindAsset(from->Text(), typeid(Record)));
                return;
            }
        }
        if constexpr (Described<Record>) {
            std::shared_ptr<Record> record;
            if constexpr (requires {
                              { Record::MakeFor(*from) } -> std::convertible_to<std::shared_ptr<Record>>;
                          })
                record = Record::MakeFor(*from);
            else if constexpr (std::is_default_constructible_v<Record>) record = std::make_shared<Record>();
            if (!record) Fail("such a record can't be made here");
            Read(*record);
            value = std::move(record);
        } else {
            Fail("the name of a record is expected");
        }
    } else if constexpr (IsOptional<T>::value) {
        if (from->IsNull()) {
            value.reset();
        } else {
            typename T::value_type inner{};
            Read(inner);
            value = std::move(inner);
        }
    } else if constexpr (IsPair<T>::value) {
        // As an array of two, or as an object with "Item1" and "Item2".
        const Value* whole = from;
        from = whole->IsArray() ? &(*whole)[std::size_t(0)] : &(*whole)["Item1"];
        Read(value.first);
        from = whole->IsArray() ? &(*whole)[std::size_t(1)] : &(*whole)["Item2"];
        Read(value.second);
        from = whole;
    } else if constexpr (IsVector<T>::value || IsArray<T>::value) {
        const Value* whole = from;
        if constexpr (IsVector<T>::value) value.clear();
        if (whole->IsNull()) return;
        std::size_t index = 0;
        for (const Value& item : whole->Items()) {
            from = &item;
            path.push_back("[" + std::to_string(index) + "]");
            try {
                if constexpr (IsVector<T>::value) {
                    typename T::value_type entry{};
                    Read(entry);
                    value.push_back(std::move(entry));
                } else if (index < value.size()) {
                    Read(value[index]);
                }
            } catch (const std::exception& error) {
                from = whole;
                if (!Failed(error)) throw;
            }
            path.pop_back();
            ++index;
        }
        from = whole;
    } else if constexpr (IsMap<T>::value) {
        const Value* whole = from;
        if (whole->IsNull()) return;
        const Value::Members entries = EntriesOf(*whole);
        for (const auto& [key, item] : entries) {
            from = &item;
            path.push_back(key);
            try {
                auto typedKey = KeyFromText<typename T::key_type>(key);
                typename T::mapped_type entry{};
                Read(entry);
                value.insert_or_assign(typedKey, std::move(entry));
            } catch (const std::exception& error) {
                from = whole;
                if (!Failed(error)) throw;
            }
            path.pop_back();
        }
        from = whole;
    } else {
        static_assert(Described<T>, "a field's type needs `void Describe(Fields&)`");
        if constexpr (requires(Value & whole) {
                          { T::Expand(*from, whole) } -> std::same_as<bool>;
                      }) {
            if (Value whole; T::Expand(*from, whole)) {
                const Value* given = std::exchange(from, &whole);
                try {
                    value.Describe(*this);
                } catch (...) {
                    from = given;
                    throw;
                }
                from = given;
                return;
            }
        }
        if (from->IsNull()) return;
        if (!from->IsObject()) Fail("an object is expected here");
        value.Describe(*this);
    }
}

template <class T> void Fields::Write(const T& value) {
    if constexpr (std::is_same_v<T, bool> || std::is_floating_point_v<T> || std::is_same_v<T, std::string>) {
        *to = Value(value);
    } else if constexpr (std::is_same_v<T, Value>) {
        *to = value;
    } else if constexpr (TextRecord<T>) {
        *to = Value(value.ToText());
    } else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>) {
        *to = Value(static_cast<std::int64_t>(value));
    } else if constexpr (std::is_same_v<T, glm::vec2>) {
        *to = Value(Value::Array{value.x, value.y});
    } else if constexpr (std::is_same_v<T, glm::vec3>) {
        *to = Value(Value::Array{value.x, value.y, value.z});
    } else if constexpr (std::is_same_v<T, glm::vec4>) {
        *to = Value(Value::Array{value.x, value.y, value.z, value.w});
    } else if constexpr (IsRef<T>::value) {
        if (!value) *to = Value();
        else if (links) *to = links->Write(Ref<Entity>(value));
        else *to = Value(Ref<Entity>(value));
    } else if constexpr (IsShared<T>::value) {
        using Record = typename T::element_type;
        if (!value) {
            *to = Value();
        } else if constexpr (std::is_base_of_v<Asset, Record>) {
            if (links) *to = Value(Value::Shared(value));
            else if constexpr (Described<Record>) value->key.empty() ? Write(*value) : Write(value->key);
            else Write(value->key);
        } else {
            Write(*value);
        }
    } else if constexpr (IsOptional<T>::value) {
        if (value) Write(*value);
        else *to = Value();
    } else if constexpr (IsPair<T>::value) {
        Value* whole = to;
        Value first, second;
        to = &first;
        Write(value.first);
        to = &second;
        Write(value.second);
        to = whole;
        *to = Value(Value::Members{{"Item1", std::move(first)}, {"Item2", std::move(second)}});
    } else if constexpr (IsVector<T>::value || IsArray<T>::value) {
        Value* whole = to;
        *whole = Value::EmptyArray();
        for (const auto& entry : value) {
            Value item;
            to = &item;
            if constexpr (IsVector<T>::value) Write(static_cast<const typename T::value_type&>(entry));
            else Write(entry);
            whole->Items().push_back(std::move(item));
        }
        to = whole;
    } else if constexpr (IsMap<T>::value) {
        Value* whole = to;
        *whole = Value::EmptyObject();
        for (const auto& [key, entry] : value) {
            Value item;
            to = &item;
            Write(entry);
            if constexpr (std::is_same_v<typename T::key_type, std::string>) whole->Fields().emplace_back(key, std::move(item));
            else whole->Fields().emplace_back(std::to_string(static_cast<std::int64_t>(key)), std::move(item));
        }
        to = whole;
    } else {
        static_assert(Described<T>, "a field's type needs `void Describe(Fields&)`");
        *to = Value::EmptyObject();
        const_cast<T&>(value).Describe(*this);
    }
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
