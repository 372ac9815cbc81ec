#pragma once

#include <atomic>
#include <future>
#include <memory>
#include <string>

#include "engine/drawing/pictures/FilmReader.h"

namespace engine {

class Picture;

// A film without its sound, which starts over at its end. It is read beside the game, which never waits for it.
class Film {
public:
    explicit Film(std::string path) : path(std::move(path)) {}
    ~Film() { isDropped = true; }

    // The picture that has become due since the last call, at so many seconds of the film; none: it still shows the same, or isn't read
    // yet. Throws a std::runtime_error when the file can't be played, or this system has nothing that plays it.
    std::shared_ptr<Picture> At(double time);

private:
    const std::string path;
    std::atomic<bool> isDropped = false;
    std::unique_ptr<FilmReader> reader;
    std::shared_future<FilmReader::Shot> next;  // ends before the reader does
};

}  // namespace engine
