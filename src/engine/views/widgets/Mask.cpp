#include "engine/views/widgets/Mask.h"

#include "engine/Engine.h"

namespace engine {

namespace {
REGISTER(Mask);
}

void Mask::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(cornerRadius);
}

}  // namespace engine
