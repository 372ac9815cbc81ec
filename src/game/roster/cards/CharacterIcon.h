#pragma once

#include <memory>

#include "game/Prelude.h"

namespace game {

class HeroScriptData;

// A small portrait of a hero or minion.
class CharacterIcon : public Component {
public:
    Ref<Image> BGImage, PortraitImage, BorderImage;
    Ref<Image> TypeBaseImage, TypeIconImage;  // the badge of its class; may be none
    Ref<Object> TimeLimitObj;                 // shown by callers
    int heroID = 0;
    std::shared_ptr<HeroScriptData> cardData;  // none: it is empty

    void Init(int heroId, bool showType, bool onClickHandle);
    void Init(const std::shared_ptr<HeroScriptData>& data, bool showType);
    void HeroCardOnClickHandleSetUp();  // a tap shows the hero in the hero tab
    void SetDisableView();
    void SetEnableView();

    void Describe(Fields& f) override;
};

}  // namespace game
