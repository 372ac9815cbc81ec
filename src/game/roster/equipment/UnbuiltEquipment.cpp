/*
 * Gives bodies to those methods of the equipment screen that are not built yet, so that the code
 * which calls them can be linked. Each one reports its own qualified name through NotBuilt() and
 * leaves its arguments unused.
 */
#include "game/NotBuilt.h"
#include "game/roster/equipment/EquipmentViewController.h"

namespace game {

// HeroViewController calls this from FindUpdatable() and at the end of Reload(), to mark the hero
// page when a hero can be levelled.
void EquipmentViewController::SetNotiIcon(bool, int) { NotBuilt("EquipmentViewController.SetNotiIcon"); }
void EquipmentViewController::CheckUpgradable() { NotBuilt("EquipmentViewController.CheckUpgradable"); }
void EquipmentViewController::HeroViewMoveOut() { NotBuilt("EquipmentViewController.HeroViewMoveOut"); }
void EquipmentViewController::SelectEquipment(const std::shared_ptr<Equipment>&, bool, const Ref<EquipmentCell>&) {
    NotBuilt("EquipmentViewController.SelectEquipment");
}
void EquipmentViewController::GetDetailView(const Ref<EquipmentCell>&) { NotBuilt("EquipmentViewController.GetDetailView"); }
void EquipmentViewController::ToggleSynthesisRecordFilter() { NotBuilt("EquipmentViewController.ToggleSynthesisRecordFilter"); }
void EquipmentViewController::EscapeFaceCamera() { NotBuilt("EquipmentViewController.EscapeFaceCamera"); }
void EquipmentViewController::initSpecialSkinCells() { NotBuilt("EquipmentViewController.initSpecialSkinCells"); }
void EquipmentViewController::ChangeHeroPose(int) { NotBuilt("EquipmentViewController.ChangeHeroPose"); }
void EquipmentViewController::PostBuyFace(int, int, int) { NotBuilt("EquipmentViewController.PostBuyFace"); }
void EquipmentViewController::PostBuyPose(int) { NotBuilt("EquipmentViewController.PostBuyPose"); }

// The 0 only satisfies the return type; it is not worked out from the arguments.
int EquipmentViewController::FaceToEquipmentId(int, int) {
    NotBuilt("EquipmentViewController.FaceToEquipmentId");
    return 0;
}

// The same pair for every pose: a fixed animation name and false.
std::pair<std::string, bool> EquipmentViewController::GetAnimationName(int) const {
    NotBuilt("EquipmentViewController.GetAnimationName");
    return {"WorldToHero", false};
}

}  // namespace game
