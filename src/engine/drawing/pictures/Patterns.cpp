#include "engine/drawing/pictures/Patterns.h"

#include "engine/Engine.h"
#include "engine/drawing/Shaders.h"

namespace engine {

Patterns::Patterns() : program("pattern", shaders::SCREEN_VERTEX, shaders::PATTERN_FRAGMENT) {
    glGenTextures(1, &texture);
    Bind(0);
    const int levels = 1 + static_cast<int>(std::log2(SIZE));
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels, GL_RGBA8, SIZE, SIZE, LAYERS);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

Patterns::~Patterns() { glDeleteTextures(1, &texture); }

void Patterns::Bind(int unit, bool isPlain) const {
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, isPlain ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR);
}

void Patterns::Need(Material::Pattern pattern) {
    const auto layer = static_cast<std::size_t>(pattern);
    if (painted.at(layer)) return;
    painted[layer] = true;
    const gl::KeepState state;
    GLuint frame = 0;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, texture, 0, static_cast<GLint>(layer));
    glViewport(0, 0, SIZE, SIZE);
    glDisable(GL_BLEND);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    program.Use();
    program.Set("kind", static_cast<int>(layer));
    layout.Bind();
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glDeleteFramebuffers(1, &frame);
    Bind(0);
    glGenerateMipmap(GL_TEXTURE_2D_ARRAY);
}

}  // namespace engine
