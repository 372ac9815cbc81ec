#include "engine/records/FieldStore.h"

#include <cstring>
#include <stdexcept>

namespace engine {

void FieldStore::Clear() {
    for (const Slot& slot : slots) slot.kind->destroy(slot.value);
    slots.clear();
    next = block = used = 0;  // the blocks serve again
}

void* FieldStore::Room(std::size_t size, std::size_t alignment) {
    used = (used + alignment - 1) / alignment * alignment;
    if (used + size > BLOCK) {
        ++block;
        used = 0;
    }
    if (size > BLOCK) throw std::length_error("a field is too large to be copied");
    if (block >= blocks.size()) blocks.push_back(std::make_unique<std::byte[]>(BLOCK));
    void* room = blocks[block].get() + used;
    used += size;
    return room;
}

void* FieldStore::Find(const char* name, int depth, const Kind* kind) {
    for (std::size_t at = next; at < slots.size() && slots[at].depth >= depth; ++at) {
        const Slot& slot = slots[at];
        if (slot.depth != depth || slot.kind != kind || (slot.name != name && std::strcmp(slot.name, name) != 0)) continue;
        next = at + 1;
        return slot.value;
    }
    return nullptr;
}

}  // namespace engine
