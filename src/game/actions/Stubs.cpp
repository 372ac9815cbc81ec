// What is still to come. These log their name when called.
#include "game/NotBuilt.h"
#include "game/actions/ActionManager.h"
#include "game/actions/AddBuff.h"
#include "game/actions/CharactorAction.h"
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

namespace game {

void ActionManager::InitActionData(int, bool) { NotBuilt("ActionManager::InitActionData"); }
void ActionManager::CopyDetailFrom(const Ref<Character>&) { NotBuilt("ActionManager::CopyDetailFrom"); }
void ActionManager::CopySingleProperty(const Ref<Character>&, BuffType, float) { NotBuilt("ActionManager::CopySingleProperty"); }
void ActionManager::InitActionSituations() { NotBuilt("ActionManager::InitActionSituations"); }
void ActionManager::InitPriorityActionSituations() { NotBuilt("ActionManager::InitPriorityActionSituations"); }
void ActionManager::AdditionalAddActionSituations(const SituationRef&, bool) { NotBuilt("ActionManager::AdditionalAddActionSituations"); }
void ActionManager::AdditionalAddAttackSkillPassive(const SituationRef&, const std::string&) { NotBuilt("ActionManager::AdditionalAddAttackSkillPassive"); }
void ActionManager::RssetRepelValue() { NotBuilt("ActionManager::RssetRepelValue"); }
void ActionManager::ResetAttackValue() { NotBuilt("ActionManager::ResetAttackValue"); }
void ActionManager::Trigger(const Ref<Character>&, const SituationRef&) { NotBuilt("ActionManager::Trigger"); }
void ActionManager::Cast(int) { NotBuilt("ActionManager::Cast"); }
void ActionManager::CastPassive(const std::string&) { NotBuilt("ActionManager::CastPassive"); }
void ActionManager::CheckCondition() { NotBuilt("ActionManager::CheckCondition"); }
void ActionManager::CheckCharacterStatus(ActionSituation::Condition, ActionSituation::ConditionStatusTarget, BuffType) { NotBuilt("ActionManager::CheckCharacterStatus"); }
void ActionManager::TriggerOnMinionDeadAction() { NotBuilt("ActionManager::TriggerOnMinionDeadAction"); }
void ActionManager::OnDeath() { NotBuilt("ActionManager::OnDeath"); }
void ActionManager::OnHeal() { NotBuilt("ActionManager::OnHeal"); }
void ActionManager::OnHPBarBreak() { NotBuilt("ActionManager::OnHPBarBreak"); }
bool ActionManager::CharacterIsReady() const { NotBuilt("ActionManager::CharacterIsReady"); return {}; }
void ActionManager::BackToIdle() { NotBuilt("ActionManager::BackToIdle"); }
void ActionManager::DisplayRequireSP(float) { NotBuilt("ActionManager::DisplayRequireSP"); }
void ActionManager::DisplayRequireSP(float, bool) { NotBuilt("ActionManager::DisplayRequireSP"); }
int ActionManager::GetActionNumber(const Ref<CharactorAction>&) const { NotBuilt("ActionManager::GetActionNumber"); return {}; }
void ActionManager::OnCreate() { NotBuilt("ActionManager::OnCreate"); }
void ActionManager::Describe(Fields&) { NotBuilt("ActionManager::Describe"); }
void ActionManager::InitEnemyStats(bool) { NotBuilt("ActionManager::InitEnemyStats"); }
void ActionManager::InitPartyStats(int, bool) { NotBuilt("ActionManager::InitPartyStats"); }
bool ActionManager::CheckCoolDown(const SituationRef&) { NotBuilt("ActionManager::CheckCoolDown"); return {}; }
bool ActionManager::CheckStack(const SituationRef&) { NotBuilt("ActionManager::CheckStack"); return {}; }
void AddBuff::Cast(const Ref<Character>&) { NotBuilt("AddBuff::Cast"); }
void AddBuff::OnCreate() { NotBuilt("AddBuff::OnCreate"); }
void AddBuff::Describe(Fields&) { NotBuilt("AddBuff::Describe"); }
void CharactorAction::UpdateActionValue(bool) { NotBuilt("CharactorAction::UpdateActionValue"); }
float CharactorAction::HiddenActionValueCalculate() { NotBuilt("CharactorAction::HiddenActionValueCalculate"); return {}; }
void CharactorAction::UpdateRepelValue() { NotBuilt("CharactorAction::UpdateRepelValue"); }
void CharactorAction::SetActionBelongs() { NotBuilt("CharactorAction::SetActionBelongs"); }
void CharactorAction::SetActionBelongs(int) { NotBuilt("CharactorAction::SetActionBelongs"); }
void CharactorAction::Cast(const Ref<Character>&) { NotBuilt("CharactorAction::Cast"); }
void CharactorAction::Cast(const glm::vec3&) { NotBuilt("CharactorAction::Cast"); }
void CharactorAction::SetUpWhenCast() { NotBuilt("CharactorAction::SetUpWhenCast"); }
void CharactorAction::ActionBeforeCast() { NotBuilt("CharactorAction::ActionBeforeCast"); }
void CharactorAction::ActionAfterCast() { NotBuilt("CharactorAction::ActionAfterCast"); }
void CharactorAction::ActionFinishHandle() { NotBuilt("CharactorAction::ActionFinishHandle"); }
void CharactorAction::DaulDamageInRange(const DamageRange&) { NotBuilt("CharactorAction::DaulDamageInRange"); }
bool CharactorAction::CheckIsAttack() const { NotBuilt("CharactorAction::CheckIsAttack"); return {}; }
void CharactorAction::CheckTriggeredPassive() { NotBuilt("CharactorAction::CheckTriggeredPassive"); }
void CharactorAction::ApplyPassives(const Ref<Character>&, std::vector<PassiveRef>&) { NotBuilt("CharactorAction::ApplyPassives"); }
void CharactorAction::PlayEffect() { NotBuilt("CharactorAction::PlayEffect"); }
void CharactorAction::Init() { NotBuilt("CharactorAction::Init"); }
void CharactorAction::OnCreate() { NotBuilt("CharactorAction::OnCreate"); }
void CharactorAction::Describe(Fields&) { NotBuilt("CharactorAction::Describe"); }
void CharactorAction::ActionValueCommonCalculate(bool) { NotBuilt("CharactorAction::ActionValueCommonCalculate"); }
Ref<Character> CharactorAction::ValueSource() const { NotBuilt("CharactorAction::ValueSource"); return {}; }
void SingleActionRateAction::UpdateActionValue(bool) { NotBuilt("SingleActionRateAction::UpdateActionValue"); }
void SingleActionRateAction::Describe(Fields&) { NotBuilt("SingleActionRateAction::Describe"); }
void DashAttack::Cast(const Ref<Character>&) { NotBuilt("DashAttack::Cast"); }
bool DashAttack::CheckIsAttack() const { NotBuilt("DashAttack::CheckIsAttack"); return {}; }
void DashAttack::StopDashing() { NotBuilt("DashAttack::StopDashing"); }
void DashAttack::Describe(Fields&) { NotBuilt("DashAttack::Describe"); }
void LightningManager::CastBeam(const Ref<Object>&, const Ref<Object>&, float) { NotBuilt("LightningManager::CastBeam"); }
void LightningManager::OnCreate() { NotBuilt("LightningManager::OnCreate"); }
void LightningManager::Describe(Fields&) { NotBuilt("LightningManager::Describe"); }
void MageSkillDisplay::Describe(Fields&) { NotBuilt("MageSkillDisplay::Describe"); }
void MeleeAttack::Cast(const Ref<Character>&) { NotBuilt("MeleeAttack::Cast"); }
bool MeleeAttack::CheckIsAttack() const { NotBuilt("MeleeAttack::CheckIsAttack"); return {}; }
void MeleeAttack::Describe(Fields&) { NotBuilt("MeleeAttack::Describe"); }
void MeleeAOEAttack::Cast(const Ref<Character>&) { NotBuilt("MeleeAOEAttack::Cast"); }
bool MeleeAOEAttack::CheckIsAttack() const { NotBuilt("MeleeAOEAttack::CheckIsAttack"); return {}; }
void Projectile::Describe(Fields&) { NotBuilt("Projectile::Describe"); }
void RangeAttack::Cast(const Ref<Character>&) { NotBuilt("RangeAttack::Cast"); }
bool RangeAttack::CheckIsAttack() const { NotBuilt("RangeAttack::CheckIsAttack"); return {}; }
void RangeAttack::Describe(Fields&) { NotBuilt("RangeAttack::Describe"); }
void BurstRangeAttack::Describe(Fields&) { NotBuilt("BurstRangeAttack::Describe"); }
void ScarlettSimpleRangeAttack::Describe(Fields&) { NotBuilt("ScarlettSimpleRangeAttack::Describe"); }
void ExplodeArrow::Describe(Fields&) { NotBuilt("ExplodeArrow::Describe"); }
void RemoteBombController::SpawnBomb(bool) { NotBuilt("RemoteBombController::SpawnBomb"); }
void SummonController::Describe(Fields&) { NotBuilt("SummonController::Describe"); }
void SummonControllerWithRemoteBomb::onDeathRemoveAll(const Ref<Object>&) { NotBuilt("SummonControllerWithRemoteBomb::onDeathRemoveAll"); }
void SummonSpell::Cast(const Ref<Character>&) { NotBuilt("SummonSpell::Cast"); }
void SummonSpell::ChangeSummonPrefab() { NotBuilt("SummonSpell::ChangeSummonPrefab"); }
void SummonSpell::Describe(Fields&) { NotBuilt("SummonSpell::Describe"); }
void ActivateTotem::Cast(const Ref<Character>&) { NotBuilt("ActivateTotem::Cast"); }
void ActivateTotem::Describe(Fields&) { NotBuilt("ActivateTotem::Describe"); }
Routine Totem::HideSelf() { NotBuilt("Totem::HideSelf"); co_return; }
void Totem::Describe(Fields&) { NotBuilt("Totem::Describe"); }

} // namespace game
