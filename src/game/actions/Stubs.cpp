// What is still to come. These log their name when called.
#include "game/NotBuilt.h"
#include "game/actions/beams/LightningManager.h"
#include "game/actions/explosives/RemoteBombController.h"
#include "game/actions/explosives/Totem.h"
#include "game/actions/projectiles/Projectile.h"
#include "game/actions/summons/SummonController.h"
#include "game/actions/summons/SummonSpell.h"

namespace game {

void LightningManager::CastBeam(const Ref<Object>&, const Ref<Object>&, float) { NotBuilt("LightningManager::CastBeam"); }
void Projectile::Init(const Ref<CharactorAction>&) { NotBuilt("Projectile::Init"); }
void RemoteBombController::SpawnBomb(bool) { NotBuilt("RemoteBombController::SpawnBomb"); }
void SummonControllerWithRemoteBomb::onDeathRemoveAll(const Ref<Object>&) { NotBuilt("SummonControllerWithRemoteBomb::onDeathRemoveAll"); }
void SummonSpell::Cast(const Ref<Character>&) { NotBuilt("SummonSpell::Cast"); }
void SummonSpell::ChangeSummonPrefab() { NotBuilt("SummonSpell::ChangeSummonPrefab"); }
void ActivateTotem::Cast(const Ref<Character>&) { NotBuilt("ActivateTotem::Cast"); }
Routine Totem::HideSelf() {
    NotBuilt("Totem::HideSelf");
    co_return;
}

}  // namespace game
