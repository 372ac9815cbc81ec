#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/drawing/Smoothing.h"

namespace engine {

class DrawList;
class Material;

// Whatever shows in the world. Its material can be shared, or its own.
class Renderer : public Component {
public:
    // The one it shows; never none.
    const std::shared_ptr<Material>& SharedMaterial() const;
    // Others that show the same one are left alone.
    void SetMaterial(std::shared_ptr<Material> next);
    // A copy for this one alone, made at the first call and kept until another is set.
    const std::shared_ptr<Material>& OwnMaterial();

    // Adds what it shows right now to what a camera is about to draw.
    virtual void Collect(DrawList& list) = 0;

    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f) override;

protected:
    const glm::mat4& Place() { return smoothing.At(*object); }  // where it is shown in this picture

    std::shared_ptr<Material> material;
    bool isOwn = false;

private:
    friend class Painter;
    int place = -1;  // in the list of those that show
    Smoothing smoothing;
};

}  // namespace engine
