#include "engine/drawing/pictures/PictureFile.h"

#include <cstdio>
#include <fstream>
#include <iterator>
#include <stdexcept>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wsign-compare"
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include <stb_image.h>
#include <stb_image_write.h>
#pragma GCC diagnostic pop

#include "engine/Engine.h"

namespace engine {

namespace {
void Append(void* to, void* data, int size) {
    static_cast<std::string*>(to)->append(static_cast<const char*>(data), static_cast<std::size_t>(size));
}

std::vector<std::uint8_t> WithoutAlpha(const Pixels& pixels) {
    std::vector<std::uint8_t> rgb;
    rgb.reserve(pixels.rgba.size() / 4 * 3);
    for (std::size_t i = 0; i + 3 < pixels.rgba.size(); i += 4)
        rgb.insert(rgb.end(), {pixels.rgba[i], pixels.rgba[i + 1], pixels.rgba[i + 2]});
    return rgb;
}

// The decoder has room for 256 codes in each of a JPEG's tables, and writes as many as the file names. `at`: behind the marker.
bool HaveTablesRoom(std::string_view bytes, std::size_t at) {
    constexpr int LENGTHS = 16, MOST_CODES = 256;
    const auto byte = [&bytes](std::size_t index) { return index < bytes.size() ? static_cast<std::uint8_t>(bytes[index]) : 0; };
    int rest = byte(at) * 256 + byte(at + 1) - 2;
    for (at += 2; rest > 0 && at < bytes.size();) {
        int codes = 0;
        for (std::size_t length = 1; length <= LENGTHS; ++length) codes += byte(at + length);
        if (codes > MOST_CODES) return false;
        at += static_cast<std::size_t>(1 + LENGTHS + codes);
        rest -= 1 + LENGTHS + codes;
    }
    return true;
}

// Looks at all that the decoder could take for a marker. Each scan goes over the whole picture, so that many of them take long.
bool IsSafeJpeg(std::string_view bytes) {
    constexpr char MARKER = '\xff', TABLES = '\xc4', SCAN = '\xda';
    constexpr int MOST_SCANS = 16;
    int scans = 0;
    for (std::size_t at = bytes.find(MARKER); at < bytes.size() - 1; at = bytes.find(MARKER, at + 1)) {
        if (bytes[at + 1] == TABLES && !HaveTablesRoom(bytes, at + 2)) return false;
        if (bytes[at + 1] == SCAN && ++scans > MOST_SCANS) return false;
    }
    return true;
}
}  // namespace

std::string PictureFile::Png(const Pixels& pixels, bool opaque) {
    std::string bytes;
    if (pixels.Empty()) return bytes;
    const int channels = opaque ? 3 : 4;
    const std::vector<std::uint8_t> rgb = opaque ? WithoutAlpha(pixels) : std::vector<std::uint8_t>();
    stbi_write_png_to_func(Append, &bytes, pixels.width, pixels.height, channels, opaque ? rgb.data() : pixels.rgba.data(),
                           pixels.width * channels);
    return bytes;
}

std::string PictureFile::Jpeg(const Pixels& pixels, int quality) {
    std::string bytes;
    if (!pixels.Empty())
        stbi_write_jpg_to_func(Append, &bytes, pixels.width, pixels.height, 4, pixels.rgba.data(), std::clamp(quality, 1, 100));
    return bytes;
}

void PictureFile::Save(const Pixels& pixels, const std::string& path) {
    const bool jpeg = path.ends_with(".jpg") || path.ends_with(".jpeg");
    const std::string bytes = jpeg ? Jpeg(pixels, 90) : Png(pixels);
    if (bytes.empty()) throw std::runtime_error("there is no picture to save as " + path);
    std::ofstream file(path, std::ios::binary);
    file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    if (!file.flush()) throw std::runtime_error("can't write " + path);
}

Pixels PictureFile::Decode(std::string_view bytes, int largestSide) {
    const auto* data = reinterpret_cast<const stbi_uc*>(bytes.data());
    const int size = static_cast<int>(std::min<std::size_t>(bytes.size(), INT32_MAX));
    int width = 0, height = 0, channels = 0;
    if (bytes.starts_with('\xff') && !IsSafeJpeg(bytes)) return {};
    if (!stbi_info_from_memory(data, size, &width, &height, &channels)) return {};
    if (width < 1 || height < 1 || width > largestSide || height > largestSide) {
        Log::Warning("A picture of " + std::to_string(width) + " x " + std::to_string(height) + " pixels is refused, it is too large");
        return {};
    }
    stbi_uc* decoded = stbi_load_from_memory(data, size, &width, &height, &channels, 4);
    if (!decoded) return {};
    Pixels pixels(width, height);
    std::copy_n(decoded, pixels.rgba.size(), pixels.rgba.data());
    stbi_image_free(decoded);
    return pixels;
}

Pixels PictureFile::Load(const std::string& path, int largestSide) {
    std::ifstream file(path, std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    return Decode(bytes, largestSide);
}

Pixels Pixels::Cut(int left, int bottom, int partWidth, int partHeight) const {
    Pixels part(partWidth, partHeight);
    const int top = height - bottom - partHeight;
    for (int y = 0; y < partHeight; ++y)
        for (int x = 0; x < partWidth; ++x)
            if (left + x >= 0 && left + x < width && top + y >= 0 && top + y < height) std::copy_n(At(left + x, top + y), 4, part.At(x, y));
            else part.At(x, y)[3] = 255;
    return part;
}

Pixels Pixels::Scaled(int newWidth, int newHeight) const {
    Pixels scaled(newWidth, newHeight);
    if (Empty()) return scaled;
    const auto place = [](int at, int count, int of) {
        return std::clamp(static_cast<float>(at) / static_cast<float>(count) * static_cast<float>(of) - 0.5f, 0.f,
                          static_cast<float>(of - 1));
    };
    for (int y = 0; y < newHeight; ++y) {
        const float sourceY = place(y, newHeight, height);
        const int y0 = static_cast<int>(sourceY), y1 = std::min(y0 + 1, height - 1);
        for (int x = 0; x < newWidth; ++x) {
            const float sourceX = place(x, newWidth, width);
            const int x0 = static_cast<int>(sourceX), x1 = std::min(x0 + 1, width - 1);
            const float u = sourceX - static_cast<float>(x0), v = sourceY - static_cast<float>(y0);
            for (int channel = 0; channel < 4; ++channel) {
                const float upper = static_cast<float>(At(x0, y0)[channel]) * (1 - u) + static_cast<float>(At(x1, y0)[channel]) * u;
                const float lower = static_cast<float>(At(x0, y1)[channel]) * (1 - u) + static_cast<float>(At(x1, y1)[channel]) * u;
                scaled.At(x, y)[channel] = static_cast<std::uint8_t>(std::lround(upper * (1 - v) + lower * v));
            }
        }
    }
    return scaled;
}

}  // namespace engine
