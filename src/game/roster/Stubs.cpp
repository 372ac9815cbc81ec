#include "game/NotBuilt.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/cards/CharacterEmptyCell.h"
#include "game/roster/cards/EquipmentCell.h"
#include "game/roster/cards/EquipmentDetailView.h"
#include "game/roster/cards/EquipmentIcon.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/roster/minions/PartyViewMinionDetailView.h"
#include "game/roster/skins/ChangeEquipmentSkinViewController.h"
#include "game/shell/scenes/SceneController.h"
#include "game/title/backdrop/LandmarkViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

void EquipmentViewController::Refresh() { NotBuilt("EquipmentViewController.Refresh"); }
void EquipmentViewController::AddNewEquipmentCell(const std::shared_ptr<Equipment>&, int, bool) {
    NotBuilt("EquipmentViewController.AddNewEquipmentCell");
}
void EquipmentViewController::OnCreate() { instance = this; }
void EquipmentViewController::Describe(Fields& f) { Component::Describe(f); }
void EquipmentSkinCell::InitFromEquipmentView(int, int) { NotBuilt("EquipmentSkinCell.InitFromEquipmentView"); }
void HeroViewController::Init() {
    NotBuilt("HeroViewController.Init");
    const int tried = SceneController::instance->autoSelectHeroView;
    currID = tried < 0 ? Save().h_leader : tried;
    if (const auto backdrop = TitleViewMenuManager::instance->landmarkViewController) backdrop->SetUpTitleViewHero();
}
void HeroViewController::Reload(bool) { NotBuilt("HeroViewController.Reload"); }
void HeroViewController::DisplayAbilityPopUp(const std::shared_ptr<AbilityScriptableObject>&) {
    NotBuilt("HeroViewController.DisplayAbilityPopUp");
}
void HeroViewController::OnCreate() { instance = this; }
void HeroViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(abilityIconRef, worldCameraTrans, cameraTransPos, CamModeLandmarkArrowContainer);
}
void PartyViewController::UnhideNewMinion(int) { NotBuilt("PartyViewController.UnhideNewMinion"); }
void PartyViewController::MinionCardUpdateLevel(int) { NotBuilt("PartyViewController.MinionCardUpdateLevel"); }
void PartyViewController::OnCreate() { instance = this; }

void HeroViewController::GenerateHeroCallback() { NotBuilt("HeroViewController.GenerateHeroCallback"); }
void HeroViewController::UpgradeHero() { NotBuilt("HeroViewController.UpgradeHero"); }
void HeroViewController::HeroDescriptionButtonOnClick(bool) { NotBuilt("HeroViewController.HeroDescriptionButtonOnClick"); }
void HeroViewController::ZoomToHero(bool) { NotBuilt("HeroViewController.ZoomToHero"); }
void HeroViewController::HeroViewMoveOut(bool) { NotBuilt("HeroViewController.HeroViewMoveOut"); }
void HeroViewController::CloseCameraBooth() { NotBuilt("HeroViewController.CloseCameraBooth"); }
void HeroViewController::ReadyCamModeFromPopUp() { NotBuilt("HeroViewController.ReadyCamModeFromPopUp"); }
void HeroViewController::ConfirmUpdateAvatarHandle(const std::string&) { NotBuilt("HeroViewController.ConfirmUpdateAvatarHandle"); }

REGISTER(HeroViewController);

void PartyViewController::Init() { NotBuilt("PartyViewController.Init"); }
void PartyViewController::Reload(bool) { NotBuilt("PartyViewController.Reload"); }
void PartyViewController::UnloadDetailView() { NotBuilt("PartyViewController.UnloadDetailView"); }
void PartyViewController::HideSortingOptions() { NotBuilt("PartyViewController.HideSortingOptions"); }
void PartyViewController::OnClickMinionUpgradeItemInfo(bool) { NotBuilt("PartyViewController.OnClickMinionUpgradeItemInfo"); }
void PartyViewController::OnClickEpicMinionUpgradeItemInfo(bool) { NotBuilt("PartyViewController.OnClickEpicMinionUpgradeItemInfo"); }
void PartyViewController::Upgrade() { NotBuilt("PartyViewController.Upgrade"); }

Routine PartyViewController::MoveTutorialMinion() {
    NotBuilt("PartyViewController.MoveTutorialMinion");
    co_return;
}

void PartyViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(CellRef, EmptyCellRef, notiIcon);
}

REGISTER(PartyViewController);

void EquipmentViewController::Init(bool) { NotBuilt("EquipmentViewController.Init"); }
void EquipmentViewController::SwitchSubPage(int) { NotBuilt("EquipmentViewController.SwitchSubPage"); }
void EquipmentViewController::ReEquipAll(int, int) { NotBuilt("EquipmentViewController.ReEquipAll"); }

REGISTER(EquipmentViewController);

void PartyViewController::SetUpTutorialCard() { NotBuilt("PartyViewController.SetUpTutorialCard"); }

void PartyViewMinionDetailView::UseButtonOnClick() { NotBuilt("PartyViewMinionDetailView.UseButtonOnClick"); }

void EquipmentDetailView::UseButtonOnClick() { NotBuilt("EquipmentDetailView.UseButtonOnClick"); }

}  // namespace game
