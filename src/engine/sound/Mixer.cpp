#include "engine/sound/Mixer.h"

#include "engine/Engine.h"

namespace engine {

namespace {
float effects = 0, music = 0;  // decibels

float& Named(std::string_view name) {
    if (name == "volSFX") return effects;
    if (name == "volMusic") return music;
    throw std::runtime_error("there is no volume named " + std::string(name));
}
}  // namespace

void Mixer::Set(std::string_view name, float decibels) { Named(name) = decibels; }
float Mixer::Get(std::string_view name) { return Named(name); }

float Mixer::Gain(Group group) {
    const float decibels = group == Group::Music ? music : effects;
    return decibels <= -80 ? 0 : std::pow(10.f, decibels / 20);
}

}  // namespace engine
