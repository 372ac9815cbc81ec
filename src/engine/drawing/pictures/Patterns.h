#pragma once

#include <array>

#include "engine/drawing/Gl.h"
#include "engine/drawing/models/Material.h"

namespace engine {

// The patterns of materials, painted once into textures that repeat without a seam. A layer holds, for each place, how far
// the second colour shows, how bright it is, and whether a flower, a glint or the like lies there.
class Patterns {
public:
    static constexpr float METRES = 12;  // after which they repeat

    Patterns();
    ~Patterns();
    Patterns(const Patterns&) = delete;

    // Paints it if that hasn't been done. Changes what is bound.
    void Need(Material::Pattern pattern);
    void Bind(int unit, bool isPlain = false) const;  // plain: from one of its sizes instead of two

    static constexpr std::size_t COUNT = 9;
    std::array<float, COUNT> layers{};  // of the texture, by pattern; those that were needed

private:
    static constexpr int SIZE = 768;  // pixels

    void Reserve(int count);  // keeps what is painted

    gl::Program program;
    gl::Layout layout;
    GLuint texture = 0;
    int reserved = 0, painted = 0;  // layers: a machine without a graphics card has 3 MB less for each
    std::array<bool, COUNT> isPainted{};
};

}  // namespace engine
