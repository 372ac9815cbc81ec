#include "game/run/choice/SelectAbilityCell.h"

#include "engine/motion/Animator.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/run/levels/LevelManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(SelectAbilityCell);

void SelectAbilityCell::Init(int index, const std::shared_ptr<AbilityScriptableObject>& ability, Pictures iconSprites, bool reroll) {
    Log::Info(Format("Ability cell init: {0}, {1}", index, ability->name));
    if (iconSprites.size() < abilityFakeImages.size()) {
        Log::Warning("Angel Blessing -- trying to init SelectAbilityCell. but iconSprites doesn't have enough items.");
        Log::Warning(
            Format("Angel BLessing -- iconSprites.Count: {0}, fake images needed: {1}", iconSprites.size(), abilityFakeImages.size()));
    }
    if (reroll) abilityFakeImages.at(0)->picture = abilityIconImage->picture;
    abilityIndex = index;
    abilityIconImage->picture = ability->icon;
    abilityNameText->text = ability->GetTranslatedName();
    if (abilityEffectText) abilityEffectText->text = ability->GetTranslatedDesc(/*inEquipment=*/false, /*highlight=*/false);
    std::erase(iconSprites, ability->icon);
    FillSpin(std::move(iconSprites), reroll ? 1 : 0);

    const std::vector<glm::vec4>& colours = ReferenceAssets::instance->AbilityRarityColors;
    cellBGImage->color = colours.at(0);
    cachedBGColor = colours.at(static_cast<std::size_t>(ability->rareType));
    animator->Play("AbilityCell");
    RevealRarity();
}

void SelectAbilityCell::FillSpin(Pictures icons, std::size_t first) {
    for (std::size_t fake = first; fake < abilityFakeImages.size() && !icons.empty(); ++fake) {
        const int picked = Random::drawing.NextWhole(0, static_cast<int>(icons.size()));
        if (const auto icon = icons.begin() + picked; *icon) {
            abilityFakeImages[fake]->picture = *icon;
            icons.erase(icon);
            continue;
        }
        std::erase(icons, nullptr);
        if (!icons.empty()) abilityFakeImages[fake]->picture = icons.front();
        return Log::Warning(Format("Angel Blessing -- iconSprites - {0} not found. stopped at fake image {1}.", picked, fake));
    }
}

void SelectAbilityCell::RevealRarity() {
    constexpr float SPIN = 1.2f, FLASH = 0.15f;  // real seconds
    reveal.Kill();
    reveal = Sequence(this);
    reveal.Interval(SPIN).Append(Tween::Color(cellBGImage, glm::vec4(1), FLASH)).Append(Tween::Color(cellBGImage, cachedBGColor, FLASH));
    reveal.RealTime();
}

void SelectAbilityCell::SelectHandle() { LevelManager::instance->SelectAbility(abilityIndex); }

void SelectAbilityCell::RadialSelecting() {
    highlightRing->SetActive(true);
    abilityNameText->color = glm::vec4(1);
    LevelManager::instance->ShowAbilityDescriptionBlock(abilityIndex);
}

void SelectAbilityCell::RadialDeselecting(const glm::vec4& nameColour) {
    highlightRing->SetActive(false);
    abilityNameText->color = nameColour;
}

void SelectAbilityCell::HighLightAnim() { animator->Play("Highlight"); }

void SelectAbilityCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(abilityIconImage, abilityNameText, abilityEffectText, abilityFakeImages, cellBGImage, highlightRing, animator);
    CALLS(SelectHandle);
}

}  // namespace game
