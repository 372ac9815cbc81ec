// The title scene's other views, until they are built.
#include "game/NotBuilt.h"
#include "game/title/LandmarkViewController.h"
#include "game/title/PlayerProfilePopUpView.h"
#include "game/title/SettingMenuViewController.h"
#include "game/title/SpecialLevelViewController.h"

namespace game {

static const ComponentType& landmarks = ComponentType::Register<LandmarkViewController>("LandmarkViewController");
static const ComponentType& profile = ComponentType::Register<PlayerProfilePopUpView>("PlayerProfilePopUpView");
static const ComponentType& settings = ComponentType::Register<SettingMenuViewController>("SettingMenuViewController");
static const ComponentType& specialLevels = ComponentType::Register<SpecialLevelViewController>("SpecialLevelViewController");

void LandmarkViewController::Init() { NotBuilt("LandmarkViewController.Init"); }

void PlayerProfilePopUpView::Init() { NotBuilt("PlayerProfilePopUpView.Init"); }

void SettingMenuViewController::OnCreate() { instance = this; }
void SettingMenuViewController::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    f("SettingSoundButtons", SettingSoundButtons);
    f("SettingMusicButtons", SettingMusicButtons);
    f("SettingHapticButtons", SettingHapticButtons);
    f("SettingQualityButtons", SettingQualityButtons);
    f("SettingFPSButtons", SettingFPSButtons);
    f("SettingNotificationButtons", SettingNotificationButtons);
}

void SpecialLevelViewController::OnCreate() { instance = this; }
void SpecialLevelViewController::DateChangeUpdateDailyQuest() { NotBuilt("SpecialLevelViewController.DateChangeUpdateDailyQuest"); }
void SpecialLevelViewController::UpdateRemainTimer() { NotBuilt("SpecialLevelViewController.UpdateRemainTimer"); }
void SpecialLevelViewController::AddNewDescendedLevel(const std::shared_ptr<DescendedLevel>&) { NotBuilt("SpecialLevelViewController.AddNewDescendedLevel"); }
void SpecialLevelViewController::RemoveDescendedLevel(const std::string&) { NotBuilt("SpecialLevelViewController.RemoveDescendedLevel"); }

} // namespace game
