#pragma once

#include <memory>

#include "engine/content/Content.h"
#include "game/Prelude.h"
#include "game/shell/screens/BackEntry.h"
#include "game/shell/screens/Holds.h"

namespace game {

class AbilityScriptableObject;
class AdsCell;
class SelectAbilityCell;

// An angel offers one ability for watching an advert.
class AngelBlessViewController : public Component {
public:
    Ref<Image> angelImage;
    Ref<AdsCell> angelBlessAdsCell;
    Ref<SelectAbilityCell> angelBlessAbilityCell;
    Ref<Object> angelBlessAbilityDescriptionGO;
    Ref<Text> angelBlessAbilityDescriptionText;
    Ref<Object> backButtonGO;
    std::shared_ptr<AbilityScriptableObject> angelBlessAbility;  // on offer

    void Init();
    void ClearSelf(bool isSelect);  // takes or declines it, and play goes on

    void Describe(Fields& f) override;

private:
    Routine ShowDetails();

    ContentHandle cachedAngelBlessObject;  // the angel herself
    BackEntry back;
    TimeHold time;
};

}  // namespace game
