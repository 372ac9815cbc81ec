#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

struct EggColor {
    float chance = 0;  // a weight
    std::shared_ptr<Material> material;

    void Describe(Fields& f);
};

// Gives a part one of several materials, by chance, whenever it is switched on.
class Easter_RandomColor : public Component {
public:
    Ref<Renderer> meshRenderer;
    std::vector<EggColor> eggColors;
    int colorIndex = 0;  // drawn last

    std::shared_ptr<Material> GetRandomColor();
    void Paint(const Ref<Object>& unit) const;  // the same on its part of that name, or else on its first one

    void OnEnable() override;
    void Describe(Fields& f) override;
};

// Marks a treasure monster that brings the lucky wheel.
class TreasureMonsterLuckyDraw : public Component {};

}  // namespace game
