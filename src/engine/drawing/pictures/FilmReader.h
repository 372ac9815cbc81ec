#pragma once

#include <atomic>

#include "engine/drawing/pictures/Pixels.h"

namespace engine {

// Reads a film's pictures in their order, and again from the first one. It lies in film.so, beside the program, since the system takes
// longer to load what that needs than the game to start.
class FilmReader {
public:
    struct Shot {
        Pixels pixels;
        double due = 0;  // seconds since the film began; they go on when it starts over
    };

    virtual ~FilmReader() = default;
    // The first one that is due then or later; an earlier one where too many would have to be skipped.
    // Throws a std::runtime_error when there are none, or `isDropped` becomes true: a file can hold minutes of work without a picture.
    virtual Shot Next(double time, const std::atomic<bool>& isDropped) = 0;
};

}  // namespace engine
