#include "game/run/choice/AngelBlessViewController.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/views/Views.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/run/choice/SelectAbilityCell.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/LevelManager.h"
#include "game/shop/adverts/AdsCell.h"

namespace game {

REGISTER(AngelBlessViewController);

void AngelBlessViewController::Init() {
    const LevelManager& level = *LevelManager::instance;
    cachedAngelBlessObject = Content::Instantiate("UIWorld_BonusRoom", level.object, this, [this](const ContentHandle& made) {
        constexpr int PIXELS = 512;
        if (!made.Failed())
            angelImage->picture = made.GetObject()->GetComponentInChildren<Camera>()->target = Picture::Blank(PIXELS, PIXELS);
    });
    StartRoutine(ShowDetails());
    time.Set(this);
    const int index = Random::Range(0, static_cast<int>(level.abilityPool.size()));
    angelBlessAbility = level.abilityPool.at(static_cast<std::size_t>(index));
    angelBlessAbilityCell->Init(index, angelBlessAbility, level.AbilityIcons(), /*reroll=*/false);
    angelBlessAbilityDescriptionText->text = angelBlessAbility->GetTranslatedDesc(/*inEquipment=*/false, /*highlight=*/true);
    back.Push(this, [this] { ClearSelf(/*isSelect=*/false); });
}

Routine AngelBlessViewController::ShowDetails() {
    co_await RealSeconds(SelectAbilityCell::REVEAL_SECONDS);
    angelBlessAbilityDescriptionGO->SetActive(true);
    angelBlessAdsCell->SceneAllowToClick(/*resetForcePlay=*/false);
    backButtonGO->SetActive(true);
}

void AngelBlessViewController::ClearSelf(bool isSelect) {
    LevelManager& level = *LevelManager::instance;
    if (!object) {  // declined before its advert's reward was told
        if (isSelect) level.StartRoutine(level.TakeLateBlessing(angelBlessAbility));
        return;
    }
    back.Pop();
    if (isSelect) level.ApplyAbility(angelBlessAbilityCell->abilityIndex, /*apply=*/true);
    level.ResumeAfterChoice();
    cachedAngelBlessObject.Release();
    Content::ReleaseInstance(object);
}

void AngelBlessViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(angelImage, angelBlessAdsCell, angelBlessAbilityCell, angelBlessAbilityDescriptionGO, angelBlessAbilityDescriptionText,
           backButtonGO);
    CALLS(ClearSelf);
}

}  // namespace game
