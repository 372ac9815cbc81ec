#pragma once

#include <memory>
#include <vector>

#include "engine/motion/Tween.h"
#include "game/Prelude.h"

namespace game {

class AbilityScriptableObject;

// The card of an ability on offer. Other icons spin by before its own comes to rest.
class SelectAbilityCell : public Component {
public:
    using Pictures = std::vector<std::shared_ptr<Picture>>;
    static constexpr double REVEAL_SECONDS = 1.5;  // real ones

    Ref<Image> abilityIconImage;
    Ref<Text> abilityNameText;
    Ref<Text> abilityEffectText;                // may be none
    std::vector<Ref<Image>> abilityFakeImages;  // in the order in which they pass
    Ref<Image> cellBGImage;                     // in the colour of its rarity
    Ref<Object> highlightRing;
    Ref<Animator> animator;  // with the states "AbilityCell" and "Highlight"
    int abilityIndex = 0;    // in the level's pool

    // With `reroll` the spin begins at the icon that it shows now.
    void Init(int index, const std::shared_ptr<AbilityScriptableObject>& ability, Pictures iconSprites, bool reroll);
    void SelectHandle();
    void RadialSelecting();
    void RadialDeselecting(const glm::vec4& nameColour);
    void HighLightAnim();

    void Describe(Fields& f) override;

private:
    void FillSpin(Pictures icons, std::size_t first);
    void RevealRarity();

    glm::vec4 cachedBGColor{1};
    Sequence reveal;
};

}  // namespace game
