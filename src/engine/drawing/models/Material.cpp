#include "engine/drawing/models/Material.h"

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"

namespace engine {

namespace {
const ContentType<Material> materials("materials");

template <class V> auto* Find(V& values, std::string_view name) {
    const auto found = std::find_if(values.begin(), values.end(), [&](const auto& entry) { return entry.first == name; });
    return found == values.end() ? nullptr : &found->second;
}

template <class V, class T> void Put(V& values, std::string_view name, T value) {
    if (auto* known = Find(values, name)) *known = std::move(value);
    else values.emplace_back(std::string(name), std::move(value));
}
}  // namespace

std::shared_ptr<Material> Material::Plain(const glm::vec4& colour) {
    static std::map<std::uint32_t, std::weak_ptr<Material>> known;
    std::uint32_t code = 0;
    for (int i = 0; i < 4; ++i) code = code << 8 | static_cast<std::uint32_t>(std::lround(std::clamp(colour[i], 0.f, 1.f) * 255));
    std::weak_ptr<Material>& entry = known[code];
    if (auto material = entry.lock()) return material;
    auto material = std::make_shared<Material>();
    material->colour = colour;
    if (colour.a < 1) material->look = Look::Clear;
    entry = material;
    return material;
}

std::shared_ptr<Material> Material::Named(const std::string& key) {
    if (std::shared_ptr<Material> known = Content::Get<Material>(key)) return known;
    Log::Fault("There is no material " + key);
    return Plain({1, 0, 1, 1});
}

std::shared_ptr<Material> Material::Clone() const { return std::make_shared<Material>(*this); }

bool Material::Has(std::string_view name) const {
    return name == "_Color" || name == "_MainTex" || Find(colours, name) || Find(numbers, name) || Find(pictures, name);
}

glm::vec4 Material::Colour(std::string_view name) const {
    if (name == "_Color") return colour;
    const glm::vec4* known = Find(colours, name);
    return known ? *known : glm::vec4(1);
}
void Material::SetColour(std::string_view name, const glm::vec4& value) {
    if (name == "_Color") colour = value;
    else Put(colours, name, value);
}

float Material::Number(std::string_view name) const {
    const float* known = Find(numbers, name);
    return known ? *known : 0;
}
void Material::SetNumber(std::string_view name, float value) { Put(numbers, name, value); }

std::shared_ptr<Picture> Material::Texture(std::string_view name) const {
    if (name == "_MainTex") return picture;
    const std::shared_ptr<Picture>* known = Find(pictures, name);
    return known ? *known : nullptr;
}
void Material::SetTexture(std::string_view name, std::shared_ptr<Picture> value) {
    if (name == "_MainTex") picture = std::move(value);
    else Put(pictures, name, std::move(value));
}

glm::vec2 Material::TextureOffset(std::string_view name) const {
    if (name == "_MainTex") return offset;
    const glm::vec2* known = Find(offsets, name);
    return known ? *known : glm::vec2(0);
}
void Material::SetTextureOffset(std::string_view name, const glm::vec2& value) {
    if (name == "_MainTex") offset = value;
    else Put(offsets, name, value);
}

glm::vec2 Material::TextureScale(std::string_view name) const {
    if (name == "_MainTex") return scale;
    const glm::vec2* known = Find(scales, name);
    return known ? *known : glm::vec2(1);
}
void Material::SetTextureScale(std::string_view name, const glm::vec2& value) {
    if (name == "_MainTex") scale = value;
    else Put(scales, name, value);
}

void Material::Describe(Fields& f) {
    FIELDS(look, pattern, colour, second, glow, shine, picture, offset, scale);
    OrderedMap<std::string, float> named;
    for (const auto& [name, value] : numbers) named.insert_or_assign(name, value);
    f("numbers", named);
    if (f.Reading())
        for (const auto& [name, value] : named) Put(numbers, name, value);
}

}  // namespace engine
