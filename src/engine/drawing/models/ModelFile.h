#pragma once

#include <map>
#include <optional>

#include "engine/core/Object.h"
#include "engine/drawing/models/Material.h"
#include "engine/drawing/pictures/Portrait.h"
#include "engine/drawing/renderers/Part.h"

namespace engine {

// What a file of content/models says; docs/models.md tells how it is written.
class ModelFile : public Asset {
public:
    Portrait portrait;

    static std::shared_ptr<ModelFile> Named(const std::string& key);
    // Reads over what it holds already: a model starts from its body.
    void Read(const Value& written);
    Ref<Object> Build(const std::string& name) const;

private:
    struct Piece {
        std::string on;                    // the part that carries it; empty: the model itself
        std::optional<Part::Shape> shape;  // none: only a point to attach things to
        glm::vec3 at{0}, turn{0};          // metres and degrees, from the carrying part
        glm::vec3 size{1}, centre{0};
        float taper = 1;
        std::string colour;  // of the model's colours, or "#RRGGBB"
        std::string second;
        Material look;        // without its colours
        bool mirror = false;  // a left and a right one
        std::optional<bool> outlined, castsShadow;

        void Describe(Fields& f);
    };

    glm::vec4 ColourOf(const std::string& name) const;
    std::shared_ptr<Material> MaterialOf(const Piece& piece) const;
    Ref<Object> Add(const Ref<Object>& root, const std::string& name, const Piece& piece, const std::string& side) const;

    float scale = 1;
    bool outlined = false;
    OrderedMap<std::string, std::string> colours;
    OrderedMap<std::string, Piece> parts;
};

}  // namespace engine
