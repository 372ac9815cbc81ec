// The described fields of what the actions' own subsystem still has to bring to life.
#include "engine/content/Content.h"
#include "game/NotBuilt.h"
#include "game/actions/DashAttack.h"
#include "game/actions/LightningManager.h"
#include "game/actions/MageSkillDisplay.h"
#include "game/actions/MeleeAttack.h"
#include "game/actions/Projectile.h"
#include "game/actions/RangeAttack.h"
#include "game/actions/RemoteBombController.h"
#include "game/actions/SummonController.h"
#include "game/actions/SummonSpell.h"
#include "game/actions/Totem.h"
#include "game/combat/Buff.h"
#include "game/combat/Character.h"
#include "game/run/LevelManager.h"
#include "game/run/QuestManager.h"

namespace game {

static const std::array types = {
    &ComponentType::Register<DashAttack>("DashAttack"),           &ComponentType::Register<LightningManager>("LightningManager"),
    &ComponentType::Register<MageSkillDisplay>("MageSkillDisplay"), &ComponentType::Register<MeleeAOEAttack>("MeleeAOEAttack"),
    &ComponentType::Register<Projectile>("Projectile"),           &ComponentType::Register<RangeAttack>("RangeAttack"),
    &ComponentType::Register<BurstRangeAttack>("BurstRangeAttack"), &ComponentType::Register<ScarlettSimpleRangeAttack>("ScarlettSimpleRangeAttack"),
    &ComponentType::Register<ExplodeArrow>("ExplodeArrow"),       &ComponentType::Register<RemoteBombController>("RemoteBombController"),
    &ComponentType::Register<SummonController>("SummonController"), &ComponentType::Register<SummonControllerWithRemoteBomb>("SummonControllerWithRemoteBomb"),
    &ComponentType::Register<SummonSpell>("SummonSpell"),         &ComponentType::Register<ActivateTotem>("ActivateTotem"),
    &ComponentType::Register<Totem>("Totem"),
};

void LightningManager::OnCreate() { instance = this; }

void LightningManager::Make() {
    static double asked = -1;       // game time; a load takes a few frames
    if (instance || !QuestManager::instance || !LevelManager::instance || (asked >= 0 && Time::now - asked < 1)) return;
    asked = Time::now;
    Content::Instantiate("LightningManager", LevelManager::instance->object);
}

bool DashAttack::CheckIsAttack() const { return isAttack != IsAttack::NonAttack; }
bool RangeAttack::CheckIsAttack() const { return isAttack != IsAttack::NonAttack; }
bool MeleeAOEAttack::CheckIsAttack() const { return isAttack != IsAttack::NonAttack; }

void DashAttack::Describe(Fields& f) {
    CharactorAction::Describe(f);
    f("damageRange", damageRange);
    f("damageRanges", damageRanges);
}

void LightningManager::Describe(Fields& f) {
    Component::Describe(f);
    f("lightningHitEffect", lightningHitEffect);
}

void MageSkillDisplay::Describe(Fields& f) {
    Component::Describe(f);
    f("groundMagicMaster", groundMagicMaster);
    f("ballsMaster", ballsMaster);
    f("ball", ball);
}

void Projectile::Describe(Fields& f) {
    Component::Describe(f);
    f("forwardVectorRatio", forwardVectorRatio);
}

void RangeAttack::Describe(Fields& f) {
    SingleActionRateAction::Describe(f);
    f("bulletPrefab", bulletPrefab);
}

void BurstRangeAttack::Describe(Fields& f) {
    RangeAttack::Describe(f);
    f("shootPerOnce", shootPerOnce);
}

void ScarlettSimpleRangeAttack::Describe(Fields& f) {
    RangeAttack::Describe(f);
    f("bounceTime", bounceTime);
    f("bounceDamageRate", bounceDamageRate);
    f("bounceRange", bounceRange);
    f("isOneHitButtet", isOneHitButtet);
}

void ExplodeArrow::Describe(Fields& f) {
    Component::Describe(f);
    f("DamageCount", DamageCount);
}

void SummonController::Describe(Fields& f) {
    Component::Describe(f);
    f("ID", ID);
}

void SummonSpell::Describe(Fields& f) {
    SingleActionRateAction::Describe(f);
    f("summonPrefab", summonPrefab);
    f("additionalTotemTime", additionalTotemTime);
}

void ActivateTotem::Describe(Fields& f) {
    CharactorAction::Describe(f);
    f("totem", totem);
}

void Totem::Describe(Fields& f) {
    Component::Describe(f);
    f("buff", buff);
}

} // namespace game
