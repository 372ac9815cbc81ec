// What is still to come. These log their name when called.
#include "game/NotBuilt.h"
#include "game/control/BasicAI.h"
#include "game/control/CharacterGroup.h"
#include "game/control/ComboPanel.h"
#include "game/control/EnemyGenerateManager.h"
#include "game/control/EnemyGroup.h"
#include "game/control/HeroGroup.h"
#include "game/control/InputController.h"
#include "game/control/SkillSystem.h"

namespace game {

void BasicAI::ResetAI() { NotBuilt("BasicAI::ResetAI"); }
bool BasicAI::GetControlable() const { NotBuilt("BasicAI::GetControlable"); return {}; }
bool BasicAI::CheckMovable() const { NotBuilt("BasicAI::CheckMovable"); return {}; }
void BasicAI::DestoryAI() { NotBuilt("BasicAI::DestoryAI"); }
void BasicAI::SetEnemyFactory(const Ref<EnemyFactory>&) { NotBuilt("BasicAI::SetEnemyFactory"); }
void BasicAI::OnCreate() { NotBuilt("BasicAI::OnCreate"); }
void BasicAI::Describe(Fields&) { NotBuilt("BasicAI::Describe"); }
void CharacterGroup::Init() { NotBuilt("CharacterGroup::Init"); }
void CharacterGroup::BasicUpdate() { NotBuilt("CharacterGroup::BasicUpdate"); }
void CharacterGroup::AddNewMember(const Ref<Character>&) { NotBuilt("CharacterGroup::AddNewMember"); }
void CharacterGroup::RemoveMember(const Ref<Character>&) { NotBuilt("CharacterGroup::RemoveMember"); }
void CharacterGroup::MoveToDirection(const glm::vec3&) { NotBuilt("CharacterGroup::MoveToDirection"); }
void CharacterGroup::Destroy() { NotBuilt("CharacterGroup::Destroy"); }
void CharacterGroup::AddGroupBuff(const BuffRef&, float, const Ref<CharactorAction>&, bool) { NotBuilt("CharacterGroup::AddGroupBuff"); }
void CharacterGroup::ApplyGroupBuff(const BuffRef&, const Ref<CharactorAction>&, bool) { NotBuilt("CharacterGroup::ApplyGroupBuff"); }
void CharacterGroup::RemoveGroupBuff(const BuffRef&) { NotBuilt("CharacterGroup::RemoveGroupBuff"); }
void CharacterGroup::RemoveGroupBuff(const std::string&, bool) { NotBuilt("CharacterGroup::RemoveGroupBuff"); }
void CharacterGroup::RemoveAllGroupBuff() { NotBuilt("CharacterGroup::RemoveAllGroupBuff"); }
void CharacterGroup::MinionAddGroupBuff(const std::shared_ptr<BuffScriptableObject>&, float, const Ref<CharactorAction>&) { NotBuilt("CharacterGroup::MinionAddGroupBuff"); }
void CharacterGroup::MinionRemoveGroupBuff(const std::shared_ptr<BuffScriptableObject>&) { NotBuilt("CharacterGroup::MinionRemoveGroupBuff"); }
void CharacterGroup::CharactersReCalculateBuff(BuffType) { NotBuilt("CharacterGroup::CharactersReCalculateBuff"); }
void CharacterGroup::AddLeaderStatusBuff(const BuffRef&, const Ref<Character>&) { NotBuilt("CharacterGroup::AddLeaderStatusBuff"); }
void CharacterGroup::RemoveLeaderStatusBuff(const BuffRef&) { NotBuilt("CharacterGroup::RemoveLeaderStatusBuff"); }
void CharacterGroup::CheckLeaderStatusBuff(AdditionalPassiveSkill::Type) { NotBuilt("CharacterGroup::CheckLeaderStatusBuff"); }
void CharacterGroup::CheckLeaderStatusTriggerAction(ActionSituation::ConditionStatusTarget, BuffType) { NotBuilt("CharacterGroup::CheckLeaderStatusTriggerAction"); }
void CharacterGroup::AddDropRate(const std::shared_ptr<BuffScriptableObject>&) { NotBuilt("CharacterGroup::AddDropRate"); }
void CharacterGroup::ReduceDropRate(const std::shared_ptr<BuffScriptableObject>&) { NotBuilt("CharacterGroup::ReduceDropRate"); }
bool CharacterGroup::IsCommonDropItem(const std::string&) { NotBuilt("CharacterGroup::IsCommonDropItem"); return {}; }
void CharacterGroup::OnCreate() { NotBuilt("CharacterGroup::OnCreate"); }
void CharacterGroup::Describe(Fields&) { NotBuilt("CharacterGroup::Describe"); }
void CharacterGroup::UpdateMembers() { NotBuilt("CharacterGroup::UpdateMembers"); }
void CharacterGroup::CheckBuffTimers() { NotBuilt("CharacterGroup::CheckBuffTimers"); }
void CharacterGroup::CheckPeriodicEffects() { NotBuilt("CharacterGroup::CheckPeriodicEffects"); }
void CharacterGroup::PutAmount(const BuffRef&, const BuffProperty&, const Ref<CharactorAction>&) { NotBuilt("CharacterGroup::PutAmount"); }
void CharacterGroup::TakeAmount(const BuffRef&, BuffType) { NotBuilt("CharacterGroup::TakeAmount"); }
void CharacterGroup::RemoveGroupBuffProperties(const BuffRef&) { NotBuilt("CharacterGroup::RemoveGroupBuffProperties"); }
void CharacterGroup::GroupBuffMultiplierHandle(const BuffRef&) { NotBuilt("CharacterGroup::GroupBuffMultiplierHandle"); }
void CharacterGroup::HealPeriodically() { NotBuilt("CharacterGroup::HealPeriodically"); }
void CharacterGroup::BecomeImmunePeriodically() { NotBuilt("CharacterGroup::BecomeImmunePeriodically"); }
void ComboPanel::AddCombo() { NotBuilt("ComboPanel::AddCombo"); }
void ComboPanel::StopCombo() { NotBuilt("ComboPanel::StopCombo"); }
void ComboPanel::OnCreate() { NotBuilt("ComboPanel::OnCreate"); }
void EnemyGenerateManager::NewEnemyInit(const Ref<Enemy>&, const Ref<Component>&, bool) { NotBuilt("EnemyGenerateManager::NewEnemyInit"); }
void EnemyGenerateManager::StopAllSnake() { NotBuilt("EnemyGenerateManager::StopAllSnake"); }
void EnemyGenerateManager::RestartAllSnake() { NotBuilt("EnemyGenerateManager::RestartAllSnake"); }
void EnemyGenerateManager::OnCreate() { NotBuilt("EnemyGenerateManager::OnCreate"); }
void EnemyGenerateManager::OnUpdate() { NotBuilt("EnemyGenerateManager::OnUpdate"); }
void EnemyGenerateManager::Describe(Fields&) { NotBuilt("EnemyGenerateManager::Describe"); }
void EnemyGroup::BasicUpdate() { NotBuilt("EnemyGroup::BasicUpdate"); }
void EnemyGroup::AddNewMember(const Ref<Character>&) { NotBuilt("EnemyGroup::AddNewMember"); }
void EnemyGroup::RemoveMember(const Ref<Character>&) { NotBuilt("EnemyGroup::RemoveMember"); }
void EnemyGroup::Destroy() { NotBuilt("EnemyGroup::Destroy"); }
void HeroGroup::AddNewMember(const Ref<Character>&) { NotBuilt("HeroGroup::AddNewMember"); }
void HeroGroup::RemoveMember(const Ref<Character>&) { NotBuilt("HeroGroup::RemoveMember"); }
void HeroGroup::MoveAllMemeber() { NotBuilt("HeroGroup::MoveAllMemeber"); }
void HeroGroup::ResetFollowingPoints() { NotBuilt("HeroGroup::ResetFollowingPoints"); }
void HeroGroup::GameEndMovingAll(const glm::vec3&) { NotBuilt("HeroGroup::GameEndMovingAll"); }
void HeroGroup::SetUpDropRate(const std::shared_ptr<LevelDropRateScriptableObject>&) { NotBuilt("HeroGroup::SetUpDropRate"); }
void InputController::PlayerStartForceMoveCountDown() { NotBuilt("InputController::PlayerStartForceMoveCountDown"); }
void InputController::UpdateWalkingSound(bool) { NotBuilt("InputController::UpdateWalkingSound"); }
void InputController::UpdateWalkingSound(const Ref<Character>&) { NotBuilt("InputController::UpdateWalkingSound"); }
void InputController::GameEndHide(bool) { NotBuilt("InputController::GameEndHide"); }
void InputController::RepelHaptic(float) { NotBuilt("InputController::RepelHaptic"); }
void InputController::OnCreate() { NotBuilt("InputController::OnCreate"); }
void InputController::OnUpdate() { NotBuilt("InputController::OnUpdate"); }
void InputController::Describe(Fields&) { NotBuilt("InputController::Describe"); }
void SkillSystem::Init(const Ref<Hero>&) { NotBuilt("SkillSystem::Init"); }
void SkillSystem::UpdateSkillPanel(float) { NotBuilt("SkillSystem::UpdateSkillPanel"); }
void SkillSystem::UpdateSPBarView() { NotBuilt("SkillSystem::UpdateSPBarView"); }
void SkillSystem::AddSP(float) { NotBuilt("SkillSystem::AddSP"); }
void SkillSystem::AddSPByAtk(float, float, bool) { NotBuilt("SkillSystem::AddSPByAtk"); }
bool SkillSystem::ReduceSPByAnimation(float, float, bool, bool) { NotBuilt("SkillSystem::ReduceSPByAnimation"); return {}; }
void SkillSystem::CheckSPLargerApplyBuff() { NotBuilt("SkillSystem::CheckSPLargerApplyBuff"); }
void SkillSystem::EndSkill() { NotBuilt("SkillSystem::EndSkill"); }
void SkillSystem::Describe(Fields&) { NotBuilt("SkillSystem::Describe"); }
void SkillSystem::SetSP(float, float) { NotBuilt("SkillSystem::SetSP"); }

} // namespace game
