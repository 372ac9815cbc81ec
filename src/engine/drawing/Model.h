#pragma once

#include <string>
#include <vector>

#include <glm/vec4.hpp>

#include "engine/core/Component.h"

namespace engine {

class Material;
class Part;
class Renderer;
class Value;

// A body made of parts: a tree of objects under its own, described in content/models (see docs/models.md).
class Model : public Component {
public:
    std::string key;                    // what it was made from

    // A template that holds the model's whole tree; copy it with Instantiate. One for each key, none for an unknown one.
    static Ref<Object> Template(const std::string& key);
    static std::vector<std::string> Names();
    // From the text of a model's file.
    static Ref<Object> Build(const std::string& key, const Value& description);

    // All that shows below it, in the order of the tree; what is worn, too.
    std::vector<Ref<Renderer>> Renderers() const;
    // A coloured veil over the whole body until it is taken off again: a hit, frost. Alpha: how much it covers.
    void Tint(const glm::vec4& colour);

    void Describe(Fields& fields) override;

private:
    friend class Painter;
    glm::vec4 tint{0};
};

} // namespace engine
