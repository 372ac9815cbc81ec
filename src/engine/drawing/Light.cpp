#include "engine/drawing/Light.h"

#include "engine/Engine.h"
#include "engine/drawing/Fog.h"

namespace engine {

namespace {
const ComponentType& type = ComponentType::Register<Light>("Light");
std::vector<Light*> active;
} // namespace

Fog Fog::current;

Ref<Light> Light::Current() { return active.empty() ? nullptr : active.back(); }

void Light::OnEnable() { active.push_back(this); }
void Light::OnDisable() { std::erase(active, this); }

void Light::Describe(Fields& fields) {
    Component::Describe(fields);
    fields("colour", colour);
    fields("strength", strength);
    fields("shadow", shadow);
    fields("above", above);
    fields("below", below);
    fields("skyTop", skyTop);
    fields("skyBottom", skyBottom);
}

void Fog::Describe(Fields& fields) {
    fields("enable", enabled);
    fields("colour", colour);
    fields("density", density);
}

} // namespace engine
