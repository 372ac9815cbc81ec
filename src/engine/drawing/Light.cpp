#include "engine/drawing/Light.h"

#include "engine/Engine.h"
#include "engine/drawing/Fog.h"

namespace engine {

namespace {
REGISTER(Light);
std::vector<Light*> lights;
}  // namespace

Fog Fog::current;

Ref<Light> Light::Current() { return lights.empty() ? nullptr : lights.back(); }

void Light::OnEnable() { lights.push_back(this); }
void Light::OnDisable() { std::erase(lights, this); }

void Light::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(colour, strength, shadow, above, below, skyTop, skyBottom);
}

void Fog::Describe(Fields& f) {
    f("enable", enabled);
    FIELDS(colour, density);
}

}  // namespace engine
