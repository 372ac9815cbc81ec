#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include <epoxy/gl.h>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

struct SDL_Window;

// OpenGL ES 3.0 with owners for its objects. All of it needs an open context; what has none draws nothing.
namespace engine::gl {

class Context {
public:
    static bool Open(SDL_Window* window);  // made with SDL_WINDOW_OPENGL after PrepareWindow
    static bool OpenOffscreen();           // answers at once when one is open already
    static void PrepareWindow();           // what a window's context must be able to do; call it before making the window
    static bool IsOpen();
    static bool IsSoftware();  // the processor draws: there is no graphics card
    static void Close();
    static const std::string& Problem();  // why none could be opened
};

// Frees textures and programs of static places before a context closes:
//     const gl::OnClose forget([] { tools.reset(); });
struct OnClose {
    explicit OnClose(std::function<void()> work);
};

// Vertex and fragment shader, written without the version line.
class Program {
public:
    Program() = default;
    Program(const char* name, const std::string& vertex, const std::string& fragment);
    ~Program();
    Program(Program&& other) noexcept;
    Program& operator=(Program&& other) noexcept;
    explicit operator bool() const { return id != 0; }

    void Use() const;
    // The program must be in use. Unknown names are ignored.
    void Set(const char* name, int value);
    void Set(const char* name, float value);
    void Set(const char* name, const glm::vec2& value);
    void Set(const char* name, const glm::vec3& value);
    void Set(const char* name, const glm::vec4& value);
    void Set(const char* name, const glm::mat4& value);
    void Set(const char* name, std::span<const float> values);

private:
    int Place(const char* name);
    GLuint id = 0;
    std::unordered_map<std::string, int> places;
};

// Pixels that shaders read. Rows run from the top of the picture, as in files.
class Texture {
public:
    enum class Format { Rgba, Red, Depth };  // 8 bits a channel; Depth can be compared (sampler2DShadow)
    struct Options {
        bool smooth = true;
        bool repeats = false;
        bool mipmaps = false;
    };

    Texture() = default;
    Texture(int width, int height, Format format, const void* pixels, Options options);
    Texture(int width, int height, Format format = Format::Rgba, const void* pixels = nullptr)
        : Texture(width, height, format, pixels, Options()) {}
    ~Texture();
    Texture(Texture&& other) noexcept;
    Texture& operator=(Texture&& other) noexcept;
    explicit operator bool() const { return id != 0; }

    void Write(int x, int y, int partWidth, int partHeight, const void* pixels);
    void MakeMipmaps();
    void Bind(int unit) const;
    std::vector<std::uint8_t> Read() const;  // RGBA, in its own order of rows
    GLuint Id() const { return id; }

    int width = 0, height = 0;

private:
    GLuint id = 0;
    Format format = Format::Rgba;
};

// Vertices or indices.
class Buffer {
public:
    explicit Buffer(GLenum kind = GL_ARRAY_BUFFER) : kind(kind) {}
    ~Buffer();
    Buffer(Buffer&& other) noexcept;
    Buffer& operator=(Buffer&& other) noexcept;

    // Replaces everything. `changes`: written for every picture.
    void Write(const void* data, std::size_t bytes, bool changes = true);
    template <class T> void Write(const std::vector<T>& items, bool changes = true) {
        Write(items.data(), items.size() * sizeof(T), changes);
    }
    void Bind() const;

private:
    GLenum kind;
    GLuint id = 0;
};

// How a program's inputs are read from buffers. Inputs are bound by `layout(location = …)`.
class Layout {
public:
    struct Input {
        int location;
        int count;               // 1 to 4 numbers
        std::size_t offset;      // in bytes from the start of a vertex
        GLenum type = GL_FLOAT;  // GL_UNSIGNED_BYTE is read as 0 to 1
    };

    Layout() = default;
    ~Layout();
    Layout(Layout&& other) noexcept;
    Layout& operator=(Layout&& other) noexcept;

    void Bind();
    // `stride`: bytes from one vertex to the next. `perInstance`: one for each instance, not each vertex.
    void Add(const Buffer& buffer, std::size_t stride, std::initializer_list<Input> inputs, bool perInstance = false);

private:
    GLuint id = 0;
};

// A place to draw into besides the window: colour, depth, and smoothed edges when `samples` > 1.
class Target {
public:
    Target() = default;
    Target(int width, int height, int samples = 1);
    explicit Target(const Texture& into);  // colour only; the texture must outlive it
    ~Target();
    Target(Target&& other) noexcept;
    Target& operator=(Target&& other) noexcept;
    explicit operator bool() const { return frame != 0; }

    void Bind() const;                                           // and sets the viewport
    void CopyTo(GLuint frame, int toWidth, int toHeight) const;  // smooths its edges on the way
    std::vector<std::uint8_t> Read() const;                      // RGBA, rows from the top; of a target without samples

    int width = 0, height = 0, samples = 1;
    GLuint Frame() const { return frame; }

private:
    GLuint frame = 0, colour = 0, depth = 0;
};

// Puts back, at its end, where and how was being drawn: for what draws a picture in the middle of painting.
class KeepState {
public:
    KeepState();
    ~KeepState();
    KeepState(const KeepState&) = delete;

private:
    GLint frame = 0, program = 0, layout = 0, unit = 0, texture = 0;
    std::array<GLint, 4> port{}, scissor{}, blending{};
    std::array<GLboolean, 4> on{};  // blend, depth, scissor, cull
};

}  // namespace engine::gl
