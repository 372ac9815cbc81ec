#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <typeinfo>
#include <utility>

namespace engine {

class Entity;

// What stays of an entity when it is gone, so that references can tell.
struct Identity {
    Entity* memory = nullptr;  // none once freed
    std::uint32_t refs = 0;
    bool alive = true;
    std::uint64_t number = 0;  // rises with every creation; orders and hashes references
    Entity* copy = nullptr;    // while the tree around it is copied
};

void ReleaseIdentity(Identity* identity);
[[noreturn]] void ThrowMissing(const std::type_info& type, bool wasSet);

// The only way to keep an object or a component.
//
// It is false as soon as its entity is destroyed. `->` still reaches a destroyed one while its memory stands, which is
// as long as anyone refers to it and its scene is loaded, but for half an hour at most; otherwise it throws.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : pointer(target) { Take(target ? target->identity : nullptr); }
    Ref(const Ref& other) : pointer(other.pointer) { Take(other.identity); }
    Ref(Ref&& other) noexcept : pointer(std::exchange(other.pointer, nullptr)), identity(std::exchange(other.identity, nullptr)) {}
    template <class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : pointer(other.Memory() ? static_cast<T*>(other.pointer) : nullptr) {
        Take(other.identity);
    }
    ~Ref() { Drop(); }

    Ref& operator=(const Ref& other) {
        Ref copy(other);
        Swap(copy);
        return *this;
    }
    Ref& operator=(Ref&& other) noexcept {
        Ref moved(std::move(other));
        Swap(moved);
        return *this;
    }

    explicit operator bool() const { return identity && identity->alive; }
    T* operator->() const {
        if (!Memory()) ThrowMissing(typeid(T), identity != nullptr);
        return pointer;
    }
    T& operator*() const { return *operator->(); }

    // For the length of a call; none when destroyed.
    T* Get() const { return *this ? pointer : nullptr; }

    // Was it ever set, whether its entity is alive or not?
    bool IsSet() const { return identity != nullptr; }

    // Can `->` still reach it, alive or destroyed?
    bool IsReadable() const { return Memory(); }

    // Another kind of the same entity, dead or alive; none when it isn't one.
    template <class U> Ref<U> As() const {
        if (!Memory()) return nullptr;
        return Ref<U>(dynamic_cast<U*>(pointer));
    }

    std::uint64_t Number() const { return identity ? identity->number : 0; }

    template <class U> bool operator==(const Ref<U>& other) const { return identity == other.identity; }
    template <class U> auto operator<=>(const Ref<U>& other) const { return Number() <=> other.Number(); }
    bool operator==(const T* other) const { return other ? identity == other->identity : !*this; }
    // A destroyed entity equals none.
    bool operator==(std::nullptr_t) const { return !*this; }

private:
    template <class U> friend class Ref;

    bool Memory() const { return identity && identity->memory; }
    void Take(Identity* other) {
        identity = other;
        if (identity) ++identity->refs;
    }
    void Drop() {
        if (identity && --identity->refs == 0) ReleaseIdentity(identity);
    }
    void Swap(Ref& other) noexcept {
        std::swap(pointer, other.pointer);
        std::swap(identity, other.identity);
    }

    T* pointer = nullptr;
    Identity* identity = nullptr;
};

}  // namespace engine

template <class T> struct std::hash<engine::Ref<T>> {
    std::size_t operator()(const engine::Ref<T>& ref) const noexcept { return std::hash<std::uint64_t>()(ref.Number()); }
};
