#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/records/Fields.h"

namespace engine {

class Picture;

// How a surface looks. Whoever holds it shares it: a change shows on all of them. Clone it for one alone.
//
// Pictures have names; "_MainTex" is the one that every look uses.
class Material : public Asset {
public:
    enum class Look {
        Solid,  // lit and shaded
        Clear,  // lit, lets through what its alpha leaves
        Glow,   // adds its colour to what is behind it
        Flat,   // keeps its colour in any light
    };
    // What is mixed into the colour, in the world's own measure, so that large things don't look bare.
    enum class Pattern { None, Meadow, Sand, Paving, Planks, Rock, Water, Snow, Checks };

    Look look = Look::Solid;
    Pattern pattern = Pattern::None;
    glm::vec4 colour{1};
    glm::vec4 second{0};               // of the pattern; alpha 0: a darker shade of the colour
    float glow = 0;                    // 0 to 1: light of its own
    float shine = 0.15f;               // 0 dull, 1 polished
    std::shared_ptr<Picture> picture;  // "_MainTex"
    glm::vec2 offset{0};               // of the picture, in pictures
    glm::vec2 scale{1};

    // From content/materials; a visible pink one when it is missing.
    static std::shared_ptr<Material> Named(const std::string& key);
    static std::shared_ptr<Material> Plain(const glm::vec4& colour);  // shared by all of that colour
    std::shared_ptr<Material> Clone() const;

    std::shared_ptr<Picture> Texture(std::string_view name = "_MainTex") const;
    void SetTexture(std::string_view name, std::shared_ptr<Picture> value);
    glm::vec2 TextureScale(std::string_view name = "_MainTex") const;
    void SetTextureScale(std::string_view name, const glm::vec2& value);

    void Describe(Fields& f);

private:
    std::map<std::string, std::shared_ptr<Picture>, std::less<>> pictures;
    std::map<std::string, glm::vec2, std::less<>> scales;
};

}  // namespace engine
