#include "game/combat/displays/HpBar.h"

#include "engine/views/layout/Rect.h"
#include "engine/views/widgets/Image.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(HpBar);
REGISTER(MuiltBar);

bool HpBar::IsOwnedBy(const Ref<Character>& unit) const { return std::find(owners.begin(), owners.end(), unit) != owners.end(); }

void HpBar::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(base, fill, shield);
}

void MuiltBar::Init(int count) {
    constexpr int WIDTH = 120;  // units
    for (const Ref<Object>& bar : bars)
        if (bar) Destroy(bar);
    bars.clear();
    for (int i = 1; i < count; ++i) {
        const Ref<Object> bar = Instantiate(multiBar, object);
        bar->SetActive(true);
        bar->GetComponent<Rect>()->SetPosition({static_cast<float>(WIDTH / count * i - WIDTH / 2), 0});
        bars.push_back(bar);
    }
}

void MuiltBar::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(multiBar);
}

}  // namespace game
