#include "game/events/raid/RaidBossModeIntroViewController.h"

#include "engine/records/Preferences.h"
#include "engine/views/Views.h"
#include "game/data/tables/SpecialLevelInfoData.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/run/levels/MapLevelSetting.h"

namespace game {

REGISTER(RaidBossModeIntroViewController);

void RaidBossModeIntroViewController::Init(const Ref<RaidBossEventButton>& button) {
    cachedEventButton = button;
    Init(button->cachedEvent->EventKey);
}

void RaidBossModeIntroViewController::Init(const std::string& eventKey) {
    const std::shared_ptr<SpecialLevelInfoData> level = MapLevelSetting::instance->raidBossLevels.Get(eventKey);
    RaidBossBanner->object->SetActive(level != nullptr);
    if (level) RaidBossBanner->SetPicture(level->BannerImageKey);
    CloseButton->SetActive(static_cast<bool>(cachedEventButton));
    EnterButtonText->SetTerm(cachedEventButton ? "EndGame_EventInfoEnterButton" : "OK");
    Init();
}

void RaidBossModeIntroViewController::EnterButtonOnClick() {
    if (cachedEventButton) {
        Preferences::SetText(RaidBossViewController::INTRO_KEY, cachedEventButton->cachedEvent->EventKey);
        RaidBossViewController::GenerateInstance(cachedEventButton);
    }
    ClosePopUp();
}

void RaidBossModeIntroViewController::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(RaidBossBanner, CloseButton, EnterButtonText);
    CALLS(EnterButtonOnClick);
}

}  // namespace game
