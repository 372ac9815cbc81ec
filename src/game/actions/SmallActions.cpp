// The described fields of what the actions' own subsystem still has to bring to life.
#include "engine/content/Content.h"
#include "game/NotBuilt.h"
#include "game/actions/beams/LightningManager.h"
#include "game/actions/beams/MageSkillDisplay.h"
#include "game/actions/explosives/ExplodeArrow.h"
#include "game/actions/explosives/RemoteBombController.h"
#include "game/actions/explosives/Totem.h"
#include "game/actions/projectiles/Projectile.h"
#include "game/actions/summons/SummonController.h"
#include "game/actions/summons/SummonSpell.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Character.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"

namespace game {

REGISTER(LightningManager);
REGISTER(MageSkillDisplay);
REGISTER(Projectile);
REGISTER(ExplodeArrow);
REGISTER(RemoteBombController);
REGISTER(SummonController);
REGISTER(SummonControllerWithRemoteBomb);
REGISTER(SummonSpell);
REGISTER(ActivateTotem);
REGISTER(Totem);

void LightningManager::OnCreate() { instance = this; }

void LightningManager::Make() {
    static double asked = -1;  // game time; a load takes a few frames
    if (instance || !QuestManager::instance || !LevelManager::instance || (asked >= 0 && Time::now - asked < 1)) return;
    asked = Time::now;
    Content::Instantiate("LightningManager", LevelManager::instance->object);
}

void LightningManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(lightningHitEffect);
}

void MageSkillDisplay::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(groundMagicMaster, ballsMaster, ball);
}

void Projectile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(forwardVectorRatio);
}

void ExplodeArrow::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(DamageCount);
}

void SummonController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ID);
}

void SummonSpell::Describe(Fields& f) {
    SingleActionRateAction::Describe(f);
    FIELDS(summonPrefab, additionalTotemTime);
}

void ActivateTotem::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(totem);
}

void Totem::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(buff);
}

}  // namespace game
