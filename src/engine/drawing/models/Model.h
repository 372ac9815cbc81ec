#pragma once

#include <string>
#include <vector>

#include <glm/vec4.hpp>

#include "engine/core/Component.h"

namespace engine {

class Renderer;
struct Portrait;

// A body made of parts: a tree of objects under its own, described in content/models (see docs/models.md).
class Model : public Component {
public:
    std::string key;            // what it was made from
    bool showsThrough = false;  // a light veil where something large stands before it

    // An object outside all scenes with the model's whole tree; copy it with Instantiate. None for an unknown key.
    // Templates take it over with {"model": "Goblin"}.
    static Ref<Object> Template(const std::string& key);
    static Portrait PortraitOf(const std::string& key);

    // All that shows below it, in the order of the tree; what is worn, too.
    std::vector<Ref<Renderer>> Renderers() const;
    // A coloured veil over the whole body until it is taken off again: a hit, frost. Alpha: how much it covers.
    void Tint(const glm::vec4& colour) { tint = colour; }
    const glm::vec4& Tint() const { return tint; }

    void Describe(Fields& f) override;

private:
    glm::vec4 tint{0};
};

}  // namespace engine
