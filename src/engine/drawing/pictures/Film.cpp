#include "engine/drawing/pictures/Film.h"

#include <chrono>
#include <stdexcept>

#include <dlfcn.h>

#include "engine/drawing/Smoothing.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/records/Files.h"

namespace engine {

static std::unique_ptr<FilmReader> Open(const std::string& path) {
    void* const loaded = dlopen((Files::ProgramFolder() + "/film.so").c_str(), RTLD_NOW);
    if (!loaded) throw std::runtime_error(dlerror());
    const auto open = reinterpret_cast<FilmReader* (*)(const char*)>(dlsym(loaded, "OpenFilm"));
    return std::unique_ptr<FilmReader>(open(path.c_str()));
}

std::shared_ptr<Picture> Film::At(double time) {
    const auto way = Smoothing::on ? std::launch::async : std::launch::deferred;  // without a window a run repeats exactly
    const auto read = [this, time] {
        if (!reader) reader = Open(path);
        return reader->Next(time, isDropped);
    };
    if (!next.valid()) next = std::async(way, read);
    if (next.wait_for(std::chrono::seconds(0)) == std::future_status::timeout || next.get().due > time) return nullptr;
    const std::shared_ptr<Picture> picture = Picture::OfFilm(next.get().pixels);
    next = std::async(way, read);
    return picture;
}

}  // namespace engine
