#include "game/NotBuilt.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/cards/CharacterEmptyCell.h"
#include "game/roster/cards/EquipmentCell.h"
#include "game/roster/cards/EquipmentDetailView.h"
#include "game/roster/cards/EquipmentIcon.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/skins/ChangeEquipmentSkinViewController.h"

namespace game {

void EquipmentViewController::Refresh() { NotBuilt("EquipmentViewController.Refresh"); }
void EquipmentViewController::AddNewEquipmentCell(const std::shared_ptr<Equipment>&, int, bool) {
    NotBuilt("EquipmentViewController.AddNewEquipmentCell");
}
void EquipmentViewController::OnCreate() { instance = this; }
void EquipmentViewController::Describe(Fields& f) { Component::Describe(f); }
void EquipmentSkinCell::InitFromEquipmentView(int, int) { NotBuilt("EquipmentSkinCell.InitFromEquipmentView"); }

void EquipmentViewController::Init(bool) { NotBuilt("EquipmentViewController.Init"); }
void EquipmentViewController::SwitchSubPage(int) { NotBuilt("EquipmentViewController.SwitchSubPage"); }
void EquipmentViewController::ReEquipAll(int, int) { NotBuilt("EquipmentViewController.ReEquipAll"); }

REGISTER(EquipmentViewController);

void EquipmentDetailView::UseButtonOnClick() { NotBuilt("EquipmentDetailView.UseButtonOnClick"); }

}  // namespace game
