#include "engine/drawing/Gl.h"

#include <SDL2/SDL.h>
#include <glm/gtc/type_ptr.hpp>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "engine/Engine.h"

namespace engine::gl {

namespace {
SDL_GLContext context = nullptr;
SDL_Window* hidden = nullptr;  // carries the context where there is no window of the player's
std::string problem;

std::vector<std::function<void()>>& Closers() {
    static std::vector<std::function<void()>> closers;
    return closers;
}

bool Fail(const std::string& what) {
    Log::Warning("Nothing can be drawn: " + what);
    problem = what;
    return false;
}

// Drawing in software takes and frees memory for every shape. Given back to the system each time, it more than doubles a picture's cost.
void KeepFreedMemory() {
#ifdef __GLIBC__
    constexpr int MEGABYTE = 1 << 20;
    mallopt(M_TRIM_THRESHOLD, 32 * MEGABYTE);
    mallopt(M_MMAP_THRESHOLD, 8 * MEGABYTE);
#endif
}
}  // namespace

void Context::PrepareWindow() {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // cameras draw into frames of their own
}

bool Context::Open(SDL_Window* window) {
    Close();
    context = SDL_GL_CreateContext(window);
    if (!context) return false;
    problem.clear();
    if (IsSoftware()) KeepFreedMemory();
    return true;
}

bool Context::OpenOffscreen() {
    if (context) return true;
    if (!problem.empty()) return false;  // told once
    if (!SDL_WasInit(SDL_INIT_VIDEO)) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        if (SDL_Init(SDL_INIT_VIDEO) != 0) return Fail(SDL_GetError());
    }
    PrepareWindow();
    hidden = SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    if (!hidden) return Fail(SDL_GetError());
    if (Open(hidden)) return true;
    Fail(SDL_GetError());
    SDL_DestroyWindow(std::exchange(hidden, nullptr));
    return false;
}

bool Context::IsOpen() { return context != nullptr; }
bool Context::IsSoftware() {
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return std::ranges::any_of(std::array{"llvmpipe", "softpipe", "SwiftShader"},
                               [&](const char* name) { return renderer.find(name) != renderer.npos; });
}
const std::string& Context::Problem() { return problem; }
OnClose::OnClose(std::function<void()> work) { Closers().push_back(std::move(work)); }

void Context::Close() {
    if (!context) return;
    for (const auto& work : Closers()) World::Try("closing the context", work);
    SDL_GL_DeleteContext(std::exchange(context, nullptr));
    if (hidden) SDL_DestroyWindow(std::exchange(hidden, nullptr));
}

// Things that outlive the context were freed with it.
template <class F> static void Free(GLuint& id, F&& call) {
    if (id && context) call(1, &id);
    id = 0;
}

// --- Program ---

static GLuint Compile(const char* name, GLenum kind, const std::string& source) {
    static constexpr const char* HEAD =
        "#version 300 es\n"
        "precision highp float;\n"
        "precision highp int;\n"
        "precision highp sampler2DShadow;\n"
        "precision highp sampler2DArray;\n";
    const std::string whole = HEAD + source;
    const char* text = whole.c_str();
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint done = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
    if (done) return shader;
    std::array<char, 2000> message{};
    glGetShaderInfoLog(shader, static_cast<GLsizei>(message.size()), nullptr, message.data());
    glDeleteShader(shader);
    throw std::runtime_error(std::string("shader ") + name + ": " + message.data());
}

Program::Program(const char* name, const std::string& vertex, const std::string& fragment) {
    const GLuint first = Compile(name, GL_VERTEX_SHADER, vertex);
    const GLuint second = Compile(name, GL_FRAGMENT_SHADER, fragment);
    id = glCreateProgram();
    glAttachShader(id, first);
    glAttachShader(id, second);
    glLinkProgram(id);
    glDeleteShader(first);
    glDeleteShader(second);
    GLint done = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &done);
    if (done) return;
    std::array<char, 2000> message{};
    glGetProgramInfoLog(id, static_cast<GLsizei>(message.size()), nullptr, message.data());
    throw std::runtime_error(std::string("program ") + name + ": " + message.data());
}
Program::~Program() {
    if (id && context) glDeleteProgram(id);
}
Program::Program(Program&& other) noexcept : id(std::exchange(other.id, 0)), places(std::move(other.places)) {}
Program& Program::operator=(Program&& other) noexcept {
    std::swap(id, other.id);
    std::swap(places, other.places);
    return *this;
}
void Program::Use() const { glUseProgram(id); }
int Program::Place(const char* name) {
    const auto known = places.find(name);
    if (known != places.end()) return known->second;
    return places[name] = glGetUniformLocation(id, name);
}
void Program::Set(const char* name, int value) { glUniform1i(Place(name), value); }
void Program::Set(const char* name, float value) { glUniform1f(Place(name), value); }
void Program::Set(const char* name, const glm::vec2& value) { glUniform2fv(Place(name), 1, glm::value_ptr(value)); }
void Program::Set(const char* name, const glm::vec3& value) { glUniform3fv(Place(name), 1, glm::value_ptr(value)); }
void Program::Set(const char* name, const glm::vec4& value) { glUniform4fv(Place(name), 1, glm::value_ptr(value)); }
void Program::Set(const char* name, const glm::mat4& value) { glUniformMatrix4fv(Place(name), 1, GL_FALSE, glm::value_ptr(value)); }
void Program::Set(const char* name, std::span<const float> values) {
    glUniform1fv(Place(name), static_cast<GLsizei>(values.size()), values.data());
}

// --- Texture ---

Texture::Texture(int width, int height, Format format, const void* pixels, Options options) : width(width), height(height), format(format) {
    glGenTextures(1, &id);
    glBindTexture(GL_TEXTURE_2D, id);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (format == Format::Depth) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, width, height, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, nullptr);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    } else if (format == Format::Red) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, width, height, 0, GL_RED, GL_UNSIGNED_BYTE, pixels);
    } else {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    }
    const GLint magnified = options.smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, magnified);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, options.mipmaps ? GL_LINEAR_MIPMAP_LINEAR : magnified);
    const GLint edge = options.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
    if (options.mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
}
Texture::~Texture() { Free(id, glDeleteTextures); }
Texture::Texture(Texture&& other) noexcept
    : width(other.width), height(other.height), id(std::exchange(other.id, 0)), format(other.format) {}
Texture& Texture::operator=(Texture&& other) noexcept {
    std::swap(id, other.id);
    std::swap(width, other.width);
    std::swap(height, other.height);
    std::swap(format, other.format);
    return *this;
}
void Texture::Write(int x, int y, int partWidth, int partHeight, const void* pixels) {
    glBindTexture(GL_TEXTURE_2D, id);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, partWidth, partHeight, format == Format::Red ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}
void Texture::MakeMipmaps() {
    glBindTexture(GL_TEXTURE_2D, id);
    glGenerateMipmap(GL_TEXTURE_2D);
}
void Texture::Bind(int unit) const {
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, id);
}

std::vector<std::uint8_t> Texture::Read() const {
    const Target target(*this);
    std::vector<std::uint8_t> pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4);
    target.Bind();
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    return pixels;
}

// --- Buffer ---

Buffer::~Buffer() { Free(id, glDeleteBuffers); }
Buffer::Buffer(Buffer&& other) noexcept : kind(other.kind), id(std::exchange(other.id, 0)) {}
Buffer& Buffer::operator=(Buffer&& other) noexcept {
    std::swap(kind, other.kind);
    std::swap(id, other.id);
    return *this;
}
void Buffer::Write(const void* data, std::size_t bytes, bool changes) {
    if (!id) glGenBuffers(1, &id);
    glBindBuffer(kind, id);
    // The memory is new each time, so that the driver need not wait for the last picture.
    glBufferData(kind, static_cast<GLsizeiptr>(bytes), data, changes ? GL_STREAM_DRAW : GL_STATIC_DRAW);
}
void Buffer::Bind() const { glBindBuffer(kind, id); }

// --- Layout ---

Layout::~Layout() { Free(id, glDeleteVertexArrays); }
Layout::Layout(Layout&& other) noexcept : id(std::exchange(other.id, 0)) {}
Layout& Layout::operator=(Layout&& other) noexcept {
    std::swap(id, other.id);
    return *this;
}
void Layout::Bind() {
    if (!id) glGenVertexArrays(1, &id);
    glBindVertexArray(id);
}
void Layout::Add(const Buffer& buffer, std::size_t stride, std::initializer_list<Input> inputs, bool perInstance) {
    Bind();
    buffer.Bind();
    for (const Input& input : inputs) {
        const auto location = static_cast<GLuint>(input.location);
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location, input.count, input.type, input.type != GL_FLOAT, static_cast<GLsizei>(stride),
                              reinterpret_cast<const void*>(input.offset));
        glVertexAttribDivisor(location, perInstance ? 1 : 0);
    }
}

// --- Target ---

Target::Target(int width, int height, int samples) : width(width), height(height), samples(samples) {
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    const auto add = [&](GLuint& buffer, GLenum format, GLenum place) {
        glGenRenderbuffers(1, &buffer);
        glBindRenderbuffer(GL_RENDERBUFFER, buffer);
        if (samples > 1) glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
        else glRenderbufferStorage(GL_RENDERBUFFER, format, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    add(colour, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    add(depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error("this device can't draw into a frame of that size");
}
Target::Target(const Texture& into) : width(into.width), height(into.height) {
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, into.Id(), 0);
}
Target::~Target() {
    Free(frame, glDeleteFramebuffers);
    Free(colour, glDeleteRenderbuffers);
    Free(depth, glDeleteRenderbuffers);
}
Target::Target(Target&& other) noexcept
    : width(other.width),
      height(other.height),
      samples(other.samples),
      frame(std::exchange(other.frame, 0)),
      colour(std::exchange(other.colour, 0)),
      depth(std::exchange(other.depth, 0)) {}
Target& Target::operator=(Target&& other) noexcept {
    std::swap(width, other.width);
    std::swap(height, other.height);
    std::swap(samples, other.samples);
    std::swap(frame, other.frame);
    std::swap(colour, other.colour);
    std::swap(depth, other.depth);
    return *this;
}
void Target::Bind() const {
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glViewport(0, 0, width, height);
}
void Target::CopyTo(GLuint to, int toWidth, int toHeight) const {
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    const bool same = toWidth == width && toHeight == height;
    glBlitFramebuffer(0, 0, width, height, 0, 0, toWidth, toHeight, GL_COLOR_BUFFER_BIT, same ? GL_NEAREST : GL_LINEAR);
}
std::vector<std::uint8_t> Target::Read() const {
    const auto row = static_cast<std::size_t>(width) * 4;
    std::vector<std::uint8_t> upsideDown(row * static_cast<std::size_t>(height)), pixels(upsideDown.size());
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.data());
    for (std::size_t y = 0; y < static_cast<std::size_t>(height); ++y)
        std::copy_n(&upsideDown[row * (static_cast<std::size_t>(height) - 1 - y)], row, &pixels[row * y]);
    return pixels;
}

// --- KeepState ---

static constexpr std::array<GLenum, 4> SWITCHES{GL_BLEND, GL_DEPTH_TEST, GL_SCISSOR_TEST, GL_CULL_FACE};
static constexpr std::array<GLenum, 4> BLENDING{GL_BLEND_SRC_RGB, GL_BLEND_DST_RGB, GL_BLEND_SRC_ALPHA, GL_BLEND_DST_ALPHA};

KeepState::KeepState() {
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &frame);
    glGetIntegerv(GL_CURRENT_PROGRAM, &program);
    glGetIntegerv(GL_VERTEX_ARRAY_BINDING, &layout);
    glGetIntegerv(GL_ACTIVE_TEXTURE, &unit);
    glGetIntegerv(GL_TEXTURE_BINDING_2D, &texture);
    glGetIntegerv(GL_VIEWPORT, port.data());
    glGetIntegerv(GL_SCISSOR_BOX, scissor.data());
    for (std::size_t i = 0; i < 4; ++i) {
        on[i] = glIsEnabled(SWITCHES[i]);
        glGetIntegerv(BLENDING[i], &blending[i]);
    }
    glDisable(GL_SCISSOR_TEST);
}

KeepState::~KeepState() {
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(frame));
    glUseProgram(static_cast<GLuint>(program));
    glBindVertexArray(static_cast<GLuint>(layout));
    glActiveTexture(static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, static_cast<GLuint>(texture));
    glViewport(port[0], port[1], port[2], port[3]);
    glScissor(scissor[0], scissor[1], scissor[2], scissor[3]);
    for (std::size_t i = 0; i < 4; ++i) on[i] ? glEnable(SWITCHES[i]) : glDisable(SWITCHES[i]);
    glBlendFuncSeparate(static_cast<GLenum>(blending[0]), static_cast<GLenum>(blending[1]), static_cast<GLenum>(blending[2]),
                        static_cast<GLenum>(blending[3]));
}

}  // namespace engine::gl
