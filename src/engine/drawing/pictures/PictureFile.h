#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/drawing/pictures/Pixels.h"

namespace engine {

// Pictures as files: PNG and JPEG.
class PictureFile {
public:
    static std::string Png(const Pixels& pixels, bool opaque = false);
    static std::string Jpeg(const Pixels& pixels, int quality = 75);  // 1 to 100
    // By the name's ending. Throws a std::runtime_error when it can't be written.
    static void Save(const Pixels& pixels, const std::string& path);

    // Empty for what is no picture, and for one with more than `largestSide` pixels across or up: that is
    // looked at before any memory is taken for it.
    static Pixels Decode(std::string_view bytes, int largestSide = 4096);
    static Pixels Load(const std::string& path, int largestSide = 4096);
};

}  // namespace engine
