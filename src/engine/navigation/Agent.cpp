#include "engine/navigation/Agent.h"

namespace engine {

namespace {
const ComponentType& type = ComponentType::Register<Agent>("Agent");
}

void Agent::Describe(Fields& fields) {
    Component::Describe(fields);
    fields("speed", speed);
    fields("acceleration", acceleration);
    fields("turnSpeed", turnSpeed);
    fields("stoppingDistance", stoppingDistance);
    fields("baseOffset", baseOffset);
    fields("radius", radius);
    fields("turns", turns);
    fields("avoids", avoids);
}

} // namespace engine
