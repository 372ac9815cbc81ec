#include "game/NotBuilt.h"
#include "game/roster/booth/SkinSystemConfirmBoxView.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/minions/PartyViewController.h"

namespace game {

REGISTER(SkinSystemConfirmBoxView);

void SkinSystemConfirmBoxView::Init(int, int, int, bool) { NotBuilt("SkinSystemConfirmBoxView.Init"); }
void HeroViewController::ShowDetailView(int, bool, bool) { NotBuilt("HeroViewController.ShowDetailView"); }
void HeroViewController::SetUpHeroParameter(int, bool) { NotBuilt("HeroViewController.SetUpHeroParameter"); }
void HeroViewController::ZoomToFace() { NotBuilt("HeroViewController.ZoomToFace"); }
void HeroViewController::ReadyCamMode() { NotBuilt("HeroViewController.ReadyCamMode"); }
void PartyViewController::SelectCell(const Ref<CharacterCell>&) { NotBuilt("PartyViewController.SelectCell"); }
void PartyViewController::SwapCells(const Ref<CharacterCell>&) { NotBuilt("PartyViewController.SwapCells"); }
void PartyViewController::SwapCells(const Ref<CharacterEmptyCell>&) { NotBuilt("PartyViewController.SwapCells"); }

}  // namespace game
