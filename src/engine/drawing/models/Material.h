#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/records/Fields.h"

namespace engine {

class Picture;

// How a surface looks. Whoever holds it shares it: a change shows on all of them. Clone it for one alone.
//
// Values have names; "_Color" and "_MainTex" are the colour and the picture that every look uses.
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
    glm::vec4 colour{1};               // "_Color"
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

    bool Has(std::string_view name) const;
    glm::vec4 Colour(std::string_view name = "_Color") const;  // white when it was never set
    void SetColour(std::string_view name, const glm::vec4& value);
    float Number(std::string_view name) const;  // 0 when it was never set
    void SetNumber(std::string_view name, float value);
    std::shared_ptr<Picture> Texture(std::string_view name = "_MainTex") const;
    void SetTexture(std::string_view name, std::shared_ptr<Picture> value);
    glm::vec2 TextureOffset(std::string_view name = "_MainTex") const;
    void SetTextureOffset(std::string_view name, const glm::vec2& value);
    glm::vec2 TextureScale(std::string_view name = "_MainTex") const;
    void SetTextureScale(std::string_view name, const glm::vec2& value);

    void Describe(Fields& f);

private:
    template <class T> using Values = std::vector<std::pair<std::string, T>>;
    Values<glm::vec4> colours;
    Values<float> numbers;  // "_Dissolve" 0 to 1 eats the surface away
    Values<std::shared_ptr<Picture>> pictures;
    Values<glm::vec2> offsets, scales;
};

}  // namespace engine
