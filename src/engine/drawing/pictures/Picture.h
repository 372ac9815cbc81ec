#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Object.h"
#include "engine/drawing/Gl.h"
#include "engine/drawing/pictures/Pixels.h"
#include "engine/records/Fields.h"

namespace engine {

// An image that widgets and materials show.
//
// A key names a file of content/pictures, else a postcard, else what a source makes, else the model of that name, which
// then sits for its portrait.
// A missing one is a visible chequered card, never an error.
class Picture : public Asset {
public:
    // One for each key, shared by all who ask while anyone holds it.
    static std::shared_ptr<Picture> Named(const std::string& key);
    static bool Exists(const std::string& key);
    static std::shared_ptr<Picture> From(Pixels pixels);
    static std::shared_ptr<Picture> OfFilm(Pixels pixels);  // opaque, and seen so shortly that it must cost little
    static std::shared_ptr<Picture> FromFile(std::string_view bytes, int largestSide = 4096);  // PNG or JPEG; none when it can't be read
    // Empty at first: a camera draws into it.
    static std::shared_ptr<Picture> Blank(int width, int height);

    // A picture that is drawn when somebody first looks at it.
    struct Sketch {
        glm::ivec2 size{0};
        std::function<Pixels()> draw;
    };
    // Makes pictures for keys that have no file; without `draw`: it doesn't know the key.
    using Source = std::function<Sketch(const std::string& key)>;
    static void AddSource(Source source);

    int Width() const { return size.x; }
    int Height() const { return size.y; }
    bool IsMissing() const { return missing; }  // the chequered card

    // Taking a portrait costs a machine without a graphics card about 20 ms. A window allows each of its pictures only a few, so that
    // a list never waits for them; once taken they are kept.
    static inline int sittingsLeft = -1;  // below 0: any number
    bool WaitsForSitting();               // false: it can be drawn now, which may use up one of those that are left

    // Its colours are multiplied by their alpha. Loads or draws it at first use; wants an open context.
    const gl::Texture& Texture();
    // Colours as they look. Empty when this machine can't draw what has no file.
    Pixels Read();

private:
    static std::shared_ptr<Picture> Load(const std::string& key);
    void TakePortrait();

    glm::ivec2 size{0};
    bool missing = false;
    bool isOfFilm = false;
    bool hasSat = false;
    std::function<Pixels()> draw;  // at first use; only the texture keeps what it has drawn
    Ref<Object> sitter;            // or the model that it is a portrait of
    Pixels pixels;                 // or those of a file
    gl::Texture texture;
};

}  // namespace engine
