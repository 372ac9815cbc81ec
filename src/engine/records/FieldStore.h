#pragma once

#include <cstddef>
#include <memory>
#include <new>
#include <utility>
#include <vector>

namespace engine {

// The described fields of an object as they are in memory: how live objects are copied, since
// that is on the road of every spawn. Filled and read by Fields alone.
class FieldStore {
public:
    FieldStore() = default;
    FieldStore(const FieldStore&) = delete;
    FieldStore& operator=(const FieldStore&) = delete;
    ~FieldStore() { Clear(); }

    template <class T> void Push(const char* name, int depth, T value) {
        slots.push_back({name, depth, new (Room(sizeof(T), alignof(T))) T(std::move(value)), &KIND<T>});
    }
    // The next field of that name; none when it was not described there.
    template <class T> T* Take(const char* name, int depth) { return static_cast<T*>(Find(name, depth, &KIND<T>)); }
    void Clear();

private:
    struct Kind {
        void (*destroy)(void*);
    };
    template <class T> static constexpr Kind KIND{[](void* value) { static_cast<T*>(value)->~T(); }};

    struct Slot {
        const char* name;
        int depth;  // of records within records
        void* value;
        const Kind* kind;
    };

    void* Room(std::size_t size, std::size_t alignment);
    void* Find(const char* name, int depth, const Kind* kind);

    static constexpr std::size_t BLOCK = 16384;
    std::vector<Slot> slots;
    std::size_t next = 0;  // slot to be taken
    std::vector<std::unique_ptr<std::byte[]>> blocks;
    std::size_t block = 0, used = 0;
};

}  // namespace engine
