// The title scene's other views, until they are built.
#include "game/NotBuilt.h"
#include "game/shell/device/SettingMenuManager.h"
#include "game/title/map/LandmarkViewController.h"
#include "game/title/profile/PlayerProfilePopUpView.h"
#include "game/title/settings/SettingMenuViewController.h"
#include "game/title/special/SpecialLevelViewController.h"

namespace game {

REGISTER(LandmarkViewController);
REGISTER(PlayerProfilePopUpView);
REGISTER(SettingMenuViewController);
REGISTER(SpecialLevelViewController);

void LandmarkViewController::Init() { NotBuilt("LandmarkViewController.Init"); }

void PlayerProfilePopUpView::Init() { NotBuilt("PlayerProfilePopUpView.Init"); }

// The instance created last is the one that others reach.
void SettingMenuViewController::OnCreate() { instance = this; }
void SettingMenuViewController::SetUpView() {
    // Index 0 is the object for off and index 1 the one for on. With isOn true, i = 0 gives false
    // == true, so it is hidden, and i = 1 gives true == true, so it is shown; with false it is the
    // other way round. An empty list is left alone.
    const auto show = [](const std::vector<Ref<Object>>& pair, bool isOn) {
        for (std::size_t i = 0; i < pair.size(); ++i) pair[i]->SetActive((i == 1) == isOn);
    };
    // The switches are read from SettingMenuManager each time, and the view keeps no copy, so
    // SetUpView has to run again after a change for the objects to follow.
    show(SettingSoundButtons, SettingMenuManager::isSoundOn);
    show(SettingMusicButtons, SettingMenuManager::isMusicOn);
    show(SettingHapticButtons, SettingMenuManager::isHapticOn);
}

// Only passes the index on; it doesn't call SetUpView itself.
void SettingMenuViewController::SettingButtonOnPress(int index) { SettingMenuManager::Instance()->ButtonOnPress(index); }

void SettingMenuViewController::Describe(Fields& f) {
    CALLS(SettingButtonOnPress);
    PopUpViewBase::Describe(f);
    FIELDS(SettingSoundButtons, SettingMusicButtons, SettingHapticButtons, SettingQualityButtons, SettingFPSButtons,
           SettingNotificationButtons);
}

void SpecialLevelViewController::OnCreate() { instance = this; }
void SpecialLevelViewController::DateChangeUpdateDailyQuest() { NotBuilt("SpecialLevelViewController.DateChangeUpdateDailyQuest"); }
void SpecialLevelViewController::UpdateRemainTimer() { NotBuilt("SpecialLevelViewController.UpdateRemainTimer"); }
// The level has no parameter name because nothing here reads or keeps it.
void SpecialLevelViewController::AddNewDescendedLevel(const std::shared_ptr<DescendedLevel>&) {
    NotBuilt("SpecialLevelViewController.AddNewDescendedLevel");
}
void SpecialLevelViewController::RemoveDescendedLevel(const std::string&) { NotBuilt("SpecialLevelViewController.RemoveDescendedLevel"); }

}  // namespace game
