#include "game/NotBuilt.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/cards/EquipmentIcon.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/roster/skins/ChangeEquipmentSkinViewController.h"

namespace game {

void CharacterCell::Init(int, bool, bool) { NotBuilt("CharacterCell.Init"); }
void CharacterCell::SimpleInit(int, bool, int, int) { NotBuilt("CharacterCell.SimpleInit"); }
void CharacterCell::RefreshMinionListCard() { NotBuilt("CharacterCell.RefreshMinionListCard"); }
void CharacterCell::OnClickHandle() {}
void EquipmentViewController::Refresh() { NotBuilt("EquipmentViewController.Refresh"); }
void EquipmentViewController::AddNewEquipmentCell(const std::shared_ptr<Equipment>&, int, bool) {
    NotBuilt("EquipmentViewController.AddNewEquipmentCell");
}
void EquipmentViewController::OnCreate() { instance = this; }
void EquipmentViewController::Describe(Fields& f) { Component::Describe(f); }
void EquipmentSkinCell::InitFromEquipmentView(int, int) { NotBuilt("EquipmentSkinCell.InitFromEquipmentView"); }
void HeroViewController::Init() { NotBuilt("HeroViewController.Init"); }
void HeroViewController::Reload(bool) { NotBuilt("HeroViewController.Reload"); }
void HeroViewController::DisplayAbilityPopUp(const std::shared_ptr<AbilityScriptableObject>&) {
    NotBuilt("HeroViewController.DisplayAbilityPopUp");
}
void HeroViewController::OnCreate() { instance = this; }
void HeroViewController::Describe(Fields& f) { Component::Describe(f); }
void PartyViewController::UnhideNewMinion(int) { NotBuilt("PartyViewController.UnhideNewMinion"); }
void PartyViewController::MinionCardUpdateLevel(int) { NotBuilt("PartyViewController.MinionCardUpdateLevel"); }
void PartyViewController::OnCreate() { instance = this; }

}  // namespace game
