#include "engine/drawing/renderers/Renderer.h"

#include "engine/Engine.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/models/Material.h"

namespace engine {

const std::shared_ptr<Material>& Renderer::SharedMaterial() const {
    static const std::shared_ptr<Material> plain = std::make_shared<Material>();
    return material ? material : plain;
}

void Renderer::SetMaterial(std::shared_ptr<Material> next) {
    material = std::move(next);
    isOwn = false;
}

const std::shared_ptr<Material>& Renderer::OwnMaterial() {
    if (!isOwn) material = SharedMaterial()->Clone();
    isOwn = true;
    return material;
}

void Renderer::OnEnable() { Painter::Enter(*this); }
void Renderer::OnDisable() { Painter::Leave(*this); }

void Renderer::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(material);
}

}  // namespace engine
