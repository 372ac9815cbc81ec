#pragma once

#include <cstdint>
#include <vector>

namespace engine {

// A picture in memory: red, green, blue, alpha, 8 bits each, rows from the top.
struct Pixels {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> rgba;

    Pixels() = default;
    Pixels(int width, int height) : width(width), height(height), rgba(static_cast<std::size_t>(width) * height * 4) {}
    bool Empty() const { return rgba.empty(); }
    std::uint8_t* At(int x, int y) { return &rgba[(static_cast<std::size_t>(y) * width + x) * 4]; }
    const std::uint8_t* At(int x, int y) const { return &rgba[(static_cast<std::size_t>(y) * width + x) * 4]; }

    // A part of it; what lies outside is black. `bottom` counts from the lower edge, as the screen does.
    Pixels Cut(int left, int bottom, int partWidth, int partHeight) const;
    // Another size. Target pixel (x, y) takes the blend of the source's pixels at (x / width, y / height).
    Pixels Scaled(int newWidth, int newHeight) const;
};

}  // namespace engine
