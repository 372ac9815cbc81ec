#include "engine/drawing/WorldPicture.h"

#include "engine/Engine.h"
#include "engine/drawing/Picture.h"

namespace engine {

static const ComponentType& type = ComponentType::Register<WorldPicture>("WorldPicture");

void WorldPicture::Describe(Fields& fields) {
    Renderer::Describe(fields);
    fields("picture", picture);
    fields("colour", colour);
    fields("size", size);
    fields("facesCamera", facesCamera);
    fields("inFront", inFront);
    fields("order", order);
}

} // namespace engine
