#pragma once

#include "engine/content/Content.h"
#include "game/shell/screens/BackEntry.h"
#include "game/shell/screens/Holds.h"

namespace game {

class CharacterIcon;
class HeroScriptData;

// Presents a hero who has joined: light gathers over a stage, then he stands there.
class GetHeroViewController : public Component {
public:
    std::string heroWorldUIRef;  // key of the stage, whose child "HeroPlace" carries the model
    std::string cardWorldUIRef;  // key of what is seen on it until then
    float endTimeWait = 6;       // seconds from the opening until he is seen
    Ref<Text> MessageText;
    Ref<CharacterIcon> HeroIcon;
    Ref<Image> StageImage;

    void GetNewHero(int ID);
    void BackToTitle();

    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    Routine Present();
    Routine Load(std::string key, Ref<Object> parent, ContentHandle* into);

    std::shared_ptr<HeroScriptData> currData;
    ContentHandle heroWorldUICached, cardWorldUICached, model;
    BackEntry back;
    BackKeyLock backLock;  // until he is seen: the key would act on what lies behind
};

}  // namespace game
