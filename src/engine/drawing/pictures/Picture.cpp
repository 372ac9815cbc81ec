#include "engine/drawing/pictures/Picture.h"

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/models/Model.h"
#include "engine/drawing/pictures/PictureFile.h"
#include "engine/drawing/pictures/Portrait.h"
#include "engine/drawing/pictures/Postcard.h"
#include "engine/records/Files.h"

namespace engine {

namespace {
constexpr int PORTRAIT_SIZE = 256;  // pixels

std::map<std::string, std::weak_ptr<Picture>> known;
std::vector<std::shared_ptr<Picture>> taken;  // portraits

const bool joined = [] {
    Content::AddRecordSource([](const std::string& key, const std::type_info& type) -> std::shared_ptr<Asset> {
        if (type != typeid(Picture) || key.empty()) return nullptr;
        return Picture::Named(key);
    });
    return true;
}();

std::vector<Picture::Source>& Sources() {
    static std::vector<Picture::Source> sources;
    return sources;
}

// What has no picture of its own shares one: "Icon_Alder" is Alder's, "Alder_Face_Texture_2_Happy" everybody's happy face.
std::string WithoutFirstWord(const std::string& key) {
    const std::size_t end = key.find('_');
    return end == std::string::npos ? std::string() : key.substr(end + 1);
}

Picture::Sketch FromSources(const std::string& key) {
    for (const std::string& name : {key, WithoutFirstWord(key)})
        for (const Picture::Source& source : Sources())
            if (Picture::Sketch sketch = source(name); sketch.draw) return sketch;
    return {};
}

Ref<Object> SitterOf(const std::string& key) {
    const Ref<Object> model = Model::Template(key);
    return model ? model : Model::Template(WithoutFirstWord(key));
}

Pixels Chequered() {
    Pixels card(64, 64);
    for (int y = 0; y < card.height; ++y)
        for (int x = 0; x < card.width; ++x) {
            const bool dark = (x / 16 + y / 16) % 2;
            const std::array<std::uint8_t, 4> colour{static_cast<std::uint8_t>(dark ? 40 : 255), static_cast<std::uint8_t>(dark ? 30 : 80),
                                                     static_cast<std::uint8_t>(dark ? 50 : 200), 255};
            std::copy(colour.begin(), colour.end(), card.At(x, y));
        }
    return card;
}
}  // namespace

void Picture::AddSource(Source source) { Sources().push_back(std::move(source)); }

bool Picture::Exists(const std::string& key) {
    return !Content::Path("pictures", key).empty() || Content::Get<Postcard>(key) || FromSources(key).draw || SitterOf(key);
}

std::shared_ptr<Picture> Picture::Named(const std::string& key) {
    std::weak_ptr<Picture>& entry = known[key];
    if (std::shared_ptr<Picture> picture = entry.lock()) return picture;
    std::shared_ptr<Picture> picture = Load(key);
    picture->key = key;
    entry = picture;
    return picture;
}

std::shared_ptr<Picture> Picture::Load(const std::string& key) {
    const std::string path = Content::Path("pictures", key);
    if (!path.empty()) {
        auto picture = From(PictureFile::Load(path));
        if (picture->size.x > 0) return picture;
        Log::Fault("content: " + path + " is no picture");
    } else if (const std::shared_ptr<Postcard> postcard = Content::Get<Postcard>(key)) {
        return Blank(static_cast<int>(postcard->size.x), static_cast<int>(postcard->size.y));
    } else if (Sketch sketch = FromSources(key); sketch.draw) {
        auto picture = Blank(sketch.size.x, sketch.size.y);
        picture->draw = std::move(sketch.draw);
        return picture;
    } else if (const Ref<Object> model = SitterOf(key)) {
        auto picture = Blank(PORTRAIT_SIZE, PORTRAIT_SIZE);
        picture->sitter = model;
        return picture;
    }
    Log::Fault("There is no picture " + key);
    auto picture = From(Chequered());
    picture->missing = true;
    return picture;
}

std::shared_ptr<Picture> Picture::From(Pixels from) {
    auto picture = std::make_shared<Picture>();
    picture->size = {from.width, from.height};
    picture->pixels = std::move(from);
    return picture;
}

std::shared_ptr<Picture> Picture::OfFilm(Pixels from) {
    auto picture = From(std::move(from));
    picture->isOfFilm = true;
    return picture;
}

std::shared_ptr<Picture> Picture::FromFile(std::string_view bytes, int largestSide) {
    Pixels decoded = PictureFile::Decode(bytes, largestSide);
    return decoded.Empty() ? nullptr : From(std::move(decoded));
}

std::shared_ptr<Picture> Picture::Blank(int width, int height) {
    auto picture = std::make_shared<Picture>();
    picture->size = {std::max(width, 1), std::max(height, 1)};
    return picture;
}

bool Picture::WaitsForSitting() {
    if (hasSat || !sitter.IsSet() || sittingsLeft < 0) return false;
    if (sittingsLeft == 0) return true;
    --sittingsLeft;
    hasSat = true;
    return false;
}

const gl::Texture& Picture::Texture() {
    if (texture) return texture;
    if (isOfFilm) return texture = gl::Texture(size.x, size.y, gl::Texture::Format::Rgba, pixels.rgba.data());
    if (draw || !pixels.Empty()) {
        std::vector<std::uint8_t> multiplied = draw ? draw().rgba : pixels.rgba;
        for (std::size_t i = 0; i < multiplied.size(); i += 4)
            for (std::size_t channel = 0; channel < 3; ++channel)
                multiplied[i + channel] = static_cast<std::uint8_t>((multiplied[i + channel] * multiplied[i + 3] + 127) / 255);
        texture = gl::Texture(size.x, size.y, gl::Texture::Format::Rgba, multiplied.data(), {.mipmaps = true});
        return texture;
    }
    const std::shared_ptr<Postcard> postcard = Content::Get<Postcard>(key);
    texture = gl::Texture(size.x, size.y, gl::Texture::Format::Rgba,
                          std::vector<std::uint8_t>(static_cast<std::size_t>(size.x) * static_cast<std::size_t>(size.y) * 4).data(),
                          {.mipmaps = postcard || sitter.IsSet()});
    if (!postcard && !sitter) return texture;
    if (postcard) postcard->Take(texture);
    else TakePortrait();
    texture.MakeMipmaps();
    return texture;
}

void Picture::TakePortrait() {
    Model::PortraitOf(sitter->name).Take(sitter, texture);
    sitter = nullptr;
    taken.push_back(known[key].lock());
}

Pixels Picture::Read() {
    if (draw) return draw();
    if (!pixels.Empty() || !gl::Context::OpenOffscreen()) return pixels;
    const gl::KeepState state;
    Pixels read(size.x, size.y);
    read.rgba = Texture().Read();
    for (std::size_t i = 0; i < read.rgba.size(); i += 4)
        if (const int alpha = read.rgba[i + 3])
            for (std::size_t channel = 0; channel < 3; ++channel)
                read.rgba[i + channel] = static_cast<std::uint8_t>(std::min(read.rgba[i + channel] * 255 / alpha, 255));
    return read;
}

}  // namespace engine
