#include "engine/core/Entity.h"

#include <string>

#include "engine/core/TypeName.h"

namespace engine {

namespace {
std::uint64_t lastNumber = 0;
}

Entity::Entity() : identity(new Identity{this, 0, true, ++lastNumber}) {}

Entity::~Entity() {
    identity->alive = false;
    identity->memory = nullptr;
    if (identity->refs == 0) delete identity;
}

void ThrowMissing(const std::type_info& type, bool wasSet) {
    throw std::runtime_error(std::string(wasSet ? "a reference to a freed " : "an empty reference to ") + TypeName(type) + " was used");
}

}  // namespace engine
