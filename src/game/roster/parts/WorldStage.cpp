#include "game/roster/parts/WorldStage.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/views/Views.h"

namespace game {

REGISTER(WorldStage);

void WorldStage::OnCreate() {
    constexpr float DEPTH = -300, APART = 40;  // metres
    glm::vec3 place(APART, DEPTH, 0);
    for (const Ref<WorldStage>& other : FindAll<WorldStage>())
        if (other != this) place.x = std::max(place.x, other->object->Position().x + APART);
    object->SetPosition(place);
    GetComponentInChildren<Camera>()->target = Picture::Blank(static_cast<int>(pixels.x), static_cast<int>(pixels.y));
}

void WorldStage::ShowIn(const Ref<Image>& image) { image->picture = GetComponentInChildren<Camera>()->target; }

void WorldStage::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(pixels);
}

}  // namespace game
