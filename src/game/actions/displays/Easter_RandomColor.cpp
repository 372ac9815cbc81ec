#include "game/actions/displays/Easter_RandomColor.h"

#include "engine/drawing/models/Material.h"
#include "engine/drawing/renderers/Part.h"

namespace game {

REGISTER(Easter_RandomColor);
REGISTER(TreasureMonsterLuckyDraw);

void EggColor::Describe(Fields& f) { FIELDS(chance, material); }

void Easter_RandomColor::OnEnable() { meshRenderer->SetMaterial(GetRandomColor()); }

std::shared_ptr<Material> Easter_RandomColor::GetRandomColor() {
    float total = 0;
    for (const EggColor& colour : eggColors) total += colour.chance;
    float drawn = Random::Range(0.f, total);
    for (colorIndex = 0; const EggColor& colour : eggColors) {
        if ((drawn -= colour.chance) < 0) return colour.material;
        ++colorIndex;
    }
    Log::Warning("SomeThing Wrong");
    colorIndex = 0;
    return eggColors.at(0).material;
}

void Easter_RandomColor::Paint(const Ref<Object>& unit) const {
    const Ref<Object> namesake = unit->FindDeep(meshRenderer->object->name);
    if (const Ref<Part> part = (namesake ? namesake : unit)->GetComponentInChildren<Part>())
        part->SetMaterial(eggColors.at(static_cast<std::size_t>(colorIndex)).material);
}

void Easter_RandomColor::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(meshRenderer, eggColors);
}

}  // namespace game
