#include "engine/drawing/pictures/Patterns.h"

#include "engine/Engine.h"
#include "engine/drawing/Shaders.h"

namespace engine {

Patterns::Patterns() : program("pattern", shaders::SCREEN_VERTEX, shaders::PATTERN_FRAGMENT) { Reserve(1); }

Patterns::~Patterns() { glDeleteTextures(1, &texture); }

void Patterns::Reserve(int count) {
    const GLuint before = texture;
    glGenTextures(1, &texture);
    Bind(0);
    const int levels = 1 + static_cast<int>(std::log2(SIZE));
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels, GL_RGBA8, SIZE, SIZE, count);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    reserved = count;
    if (!before) return;
    GLuint frame = 0;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    for (int layer = 0; layer < painted; ++layer) {
        glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, before, 0, layer);
        glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, layer, 0, 0, SIZE, SIZE);
    }
    glDeleteFramebuffers(1, &frame);
    glDeleteTextures(1, &before);
}

void Patterns::Bind(int unit, bool isPlain) const {
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, isPlain ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR);
}

void Patterns::Need(Material::Pattern pattern) {
    const auto number = static_cast<std::size_t>(pattern);
    if (isPainted.at(number)) return;
    const gl::KeepState state;
    if (painted == reserved) Reserve(painted + 1);
    const int layer = painted++;
    isPainted[number] = true;
    layers[number] = static_cast<float>(layer);
    GLuint frame = 0;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, texture, 0, layer);
    glViewport(0, 0, SIZE, SIZE);
    glDisable(GL_BLEND);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    program.Use();
    program.Set("kind", static_cast<int>(number));
    layout.Bind();
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glDeleteFramebuffers(1, &frame);
    Bind(0);
    glGenerateMipmap(GL_TEXTURE_2D_ARRAY);
}

}  // namespace engine
