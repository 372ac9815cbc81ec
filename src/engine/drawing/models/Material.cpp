#include "engine/drawing/models/Material.h"

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"

namespace engine {

namespace {
const ContentType<Material> materials("materials");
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

std::shared_ptr<Picture> Material::Texture(std::string_view name) const {
    if (name == "_MainTex") return picture;
    const auto known = pictures.find(name);
    return known == pictures.end() ? nullptr : known->second;
}
void Material::SetTexture(std::string_view name, std::shared_ptr<Picture> value) {
    (name == "_MainTex" ? picture : pictures[std::string(name)]) = std::move(value);
}

glm::vec2 Material::TextureScale(std::string_view name) const {
    if (name == "_MainTex") return scale;
    const auto known = scales.find(name);
    return known == scales.end() ? glm::vec2(1) : known->second;
}
void Material::SetTextureScale(std::string_view name, const glm::vec2& value) {
    (name == "_MainTex" ? scale : scales[std::string(name)]) = value;
}

void Material::Describe(Fields& f) { FIELDS(look, pattern, colour, second, glow, shine, picture, offset, scale); }

}  // namespace engine
