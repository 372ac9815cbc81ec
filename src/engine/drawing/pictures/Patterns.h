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

private:
    static constexpr int SIZE = 768;  // pixels
    static constexpr int LAYERS = 9;

    gl::Program program;
    gl::Layout layout;
    GLuint texture = 0;
    std::array<bool, LAYERS> painted{};
};

}  // namespace engine
