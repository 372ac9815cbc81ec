// What is declared and not yet built; each says so once.
#include "engine/Engine.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/GroundPreview.h"
#include "engine/drawing/GroundRing.h"
#include "engine/drawing/Line.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Model.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/Picture.h"
#include "engine/drawing/Trail.h"
#include "engine/drawing/WorldPicture.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/SoundOutput.h"

namespace engine {

static void Missing(const std::string& what) {
    static std::unordered_set<std::string> told;
    if (told.insert(what).second) Log::Warning("Not built yet: " + what);
}

void Painter::Enter(Renderer&) {}
void Painter::Leave(Renderer&) {}
void Camera::Draw() { Missing("Camera::Draw"); }
void Part::Collect(DrawList&) {}
void Particles::Collect(DrawList&) {}
void Trail::Collect(DrawList&) {}
void Line::Collect(DrawList&) {}
void GroundRing::Collect(DrawList&) {}
void GroundPreview::Collect(DrawList&) {}
void WorldPicture::Collect(DrawList&) {}

std::shared_ptr<Material> Material::Named(const std::string& key) {
    Missing("Material::Named");
    auto made = Plain({1, 0, 1, 1})->Clone();
    made->key = key;
    return made;
}

std::shared_ptr<Picture> Picture::Named(const std::string& key) {
    Missing("Picture::Named");
    auto made = Blank(64, 64);
    made->key = key;
    made->missing = true;
    return made;
}
bool Picture::Exists(const std::string&) { return false; }
std::shared_ptr<Picture> Picture::From(Pixels from) {
    auto made = std::make_shared<Picture>();
    made->size = {from.width, from.height};
    made->pixels = std::move(from);
    return made;
}
std::shared_ptr<Picture> Picture::FromFile(std::string_view, int) {
    Missing("Picture::FromFile");
    return nullptr;
}
std::shared_ptr<Picture> Picture::Blank(int width, int height) {
    auto made = std::make_shared<Picture>();
    made->size = {width, height};
    return made;
}
const gl::Texture& Picture::Texture() {
    Missing("Picture::Texture");
    return texture;
}
Pixels Picture::Read() { return pixels; }

Ref<Object> Model::Template(const std::string&) {
    Missing("Model::Template");
    return nullptr;
}

Painter::Figures Painter::figures{};

std::shared_ptr<AudioClip> AudioClip::Named(const std::string&) {
    Missing("AudioClip::Named");
    return nullptr;
}
float AudioClip::Length() { return 0; }
const std::vector<std::int16_t>& AudioClip::Samples() { return samples; }
bool SoundOutput::Open() { return false; }
void SoundOutput::Close() {}
bool SoundOutput::IsOpen() { return false; }
void SoundOutput::Enter(AudioSource&) {}
void SoundOutput::Leave(AudioSource&) {}
void SoundOutput::Update() {}

} // namespace engine
