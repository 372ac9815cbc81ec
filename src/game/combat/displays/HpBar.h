#pragma once

#include <vector>

#include "game/Prelude.h"

namespace game {

class Character;

// On an HP bar: its parts, and who uses it.
class HpBar : public Component {
public:
    Ref<Image> base, fill, shield;
    std::vector<Ref<Character>> owners;

    bool IsOwnedBy(const Ref<Character>& unit) const;
    void Describe(Fields& f) override;
};

// The dividers that split a hero's bar into its skill charges.
class MuiltBar : public Component {
public:
    Ref<Object> multiBar;  // template of a divider
    std::vector<Ref<Object>> bars;

    void Init(int count);
    void Describe(Fields& f) override;
};

}  // namespace game
