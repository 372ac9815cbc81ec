// What is still to come. These log their name when called.
#include "game/NotBuilt.h"
#include "game/combat/BlockExtention.h"
#include "game/combat/Boss.h"
#include "game/combat/Buff.h"
#include "game/combat/Character.h"
#include "game/combat/CharacterPart.h"
#include "game/combat/CharacterStateEffectControl.h"
#include "game/combat/DamageExtention.h"
#include "game/combat/DamageReductionShield.h"
#include "game/combat/DamageText.h"
#include "game/combat/Enemy.h"
#include "game/combat/EnemyFactory.h"
#include "game/combat/Hero.h"
#include "game/combat/HpBar.h"
#include "game/combat/Minion.h"
#include "game/combat/TreasureEnemy.h"

namespace game {

// The name given to NotBuilt is typed by hand, so renaming a method means changing its text too,
// or the log will name something that cannot be found. The empty braces give the value-initialised
// result of the declared type, here false whatever the arguments.
bool BlockExtention::SuccessChance(float, int, int) { NotBuilt("BlockExtention::SuccessChance"); return {}; }
// The result is 0, not the float passed in, so a caller that takes it as the new amount goes on
// with 0. The spelling DamageCalulate belongs to the extentions and blocks, while the characters
// use DamageCalculate; a search needs both.
float BlockExtention::DamageCalulate(const Ref<Character>&, float, int) { NotBuilt("BlockExtention::DamageCalulate"); return {}; }
void BlockExtention::OnStart() { NotBuilt("BlockExtention::OnStart"); }
// The Fields object is not touched, so nothing is read or written through it. No base Describe is
// called either, in contrast to SampleFight::Describe, which starts with the one of Component.
void BlockExtention::Describe(Fields&) { NotBuilt("BlockExtention::Describe"); }
void ArroundBlock::Init() { NotBuilt("ArroundBlock::Init"); }
void ArroundBlock::Describe(Fields&) { NotBuilt("ArroundBlock::Describe"); }
// This logs under FaithBlock and does not pass the call on to BlockExtention, so one call gives
// one name in the log.
float FaithBlock::DamageCalulate(const Ref<Character>&, float, int) { NotBuilt("FaithBlock::DamageCalulate"); return {}; }
void FaithBlock::Describe(Fields&) { NotBuilt("FaithBlock::Describe"); }
// Each block class with a SuccessChance here answers false by itself, so the chance passed in has
// no influence, not even at its highest.
bool FriendlyBlock::SuccessChance(float, int, int) { NotBuilt("FriendlyBlock::SuccessChance"); return {}; }
bool MeleeBlock::SuccessChance(float, int, int) { NotBuilt("MeleeBlock::SuccessChance"); return {}; }
void MeleeBlock::Describe(Fields&) { NotBuilt("MeleeBlock::Describe"); }
bool RangeBlock::SuccessChance(float, int, int) { NotBuilt("RangeBlock::SuccessChance"); return {}; }
void RangeBlock::Describe(Fields&) { NotBuilt("RangeBlock::Describe"); }
void PrefectBlock::SetPrefectBlock() { NotBuilt("PrefectBlock::SetPrefectBlock"); }
void PrefectBlock::Describe(Fields&) { NotBuilt("PrefectBlock::Describe"); }
// The co_return makes this a coroutine; without it the function would be an ordinary one that ends
// without returning its Routine. The log call is inside the coroutine body, so the name appears
// when the body runs, which need not be the moment of the call if Routine starts suspended.
Routine PrefectBlock::PrefectBlockSetter() { NotBuilt("PrefectBlock::PrefectBlockSetter"); co_return; }
float SpRecoverBlock::DamageCalulate(const Ref<Character>&, float, int) { NotBuilt("SpRecoverBlock::DamageCalulate"); return {}; }
void SpRecoverBlock::Describe(Fields&) { NotBuilt("SpRecoverBlock::Describe"); }
bool UndodgableExtention::SuccessChance(float, int, int) { NotBuilt("UndodgableExtention::SuccessChance"); return {}; }
// Boss::Init does not reach Character::Init, so code that relies on the effects of the latter
// cannot count on them through this call.
void Boss::Init() { NotBuilt("Boss::Init"); }
void Boss::CheckSpecialState() { NotBuilt("Boss::CheckSpecialState"); }
void Boss::InitHpBar() { NotBuilt("Boss::InitHpBar"); }
void Boss::Heal(float, bool, bool, bool, bool) { NotBuilt("Boss::Heal"); }
// The six ITakeDamage overloads of Boss come in pairs: the first parameter is an int or an action,
// followed by two vectors, one or none. They all log one name, so the log does not show which was
// chosen.
float Boss::ITakeDamage(int, float, const glm::vec3&, const glm::vec3&, int, float, bool) { NotBuilt("Boss::ITakeDamage"); return {}; }
float Boss::ITakeDamage(const Ref<CharactorAction>&, float, const glm::vec3&, const glm::vec3&, int, float, bool) { NotBuilt("Boss::ITakeDamage"); return {}; }
float Boss::ITakeDamage(int, float, const glm::vec3&, int, float, bool) { NotBuilt("Boss::ITakeDamage"); return {}; }
float Boss::ITakeDamage(const Ref<CharactorAction>&, float, const glm::vec3&, int, float, bool) { NotBuilt("Boss::ITakeDamage"); return {}; }
// This form has six parameters, as does the one with a single vector, so the third argument
// decides between them. A plain number picks this one, since glm does not turn a scalar into a
// vec3 implicitly.
float Boss::ITakeDamage(int, float, int, float, bool, bool) { NotBuilt("Boss::ITakeDamage"); return {}; }
float Boss::ITakeDamage(const Ref<CharactorAction>&, float, int, float, bool, bool) { NotBuilt("Boss::ITakeDamage"); return {}; }
// The answer is false on each call, so a caller that waits for true will not get past its test.
bool Boss::readyToHit() const { NotBuilt("Boss::readyToHit"); return {}; }
void Boss::DisplayDamageText(int, float, const glm::vec3&, bool, bool, bool) { NotBuilt("Boss::DisplayDamageText"); }
// The result is 0 whatever the float and the flags are. Any later step that subtracts it leaves
// its total unchanged.
float Boss::DamageCalculate(float, int, int, float, bool, bool, bool) { NotBuilt("Boss::DamageCalculate"); return {}; }
void Boss::ReduceHPByDamage(float) { NotBuilt("Boss::ReduceHPByDamage"); }
void Boss::CheckStateAfterDamagedCore() { NotBuilt("Boss::CheckStateAfterDamagedCore"); }
void Boss::Death(bool) { NotBuilt("Boss::Death"); }
// Death and this routine are separate: Death does not start it, so its name is logged only if some
// caller runs it.
Routine Boss::DeathIEnumerator(float) { NotBuilt("Boss::DeathIEnumerator"); co_return; }
bool Boss::IsExecutedBy(const Ref<Character>&) { NotBuilt("Boss::IsExecutedBy"); return {}; }
// The BuffRef is taken by const reference and not stored, so the call adds no owner to the buff.
void Boss::SetUpBuff(const BuffRef&, const Ref<CharactorAction>&, float, bool, bool) { NotBuilt("Boss::SetUpBuff"); }
void Boss::RemoveBuff(const BuffRef&, bool) { NotBuilt("Boss::RemoveBuff"); }
void Boss::RandomLevel() { NotBuilt("Boss::RandomLevel"); }
void Boss::ReplaceUpper() { NotBuilt("Boss::ReplaceUpper"); }
void Boss::Describe(Fields&) { NotBuilt("Boss::Describe"); }
// The 0 returned here replaces the float handed in; the value is not passed through.
float Boss::DamageReduceHandle(float, const Ref<CharactorAction>&) { NotBuilt("Boss::DamageReduceHandle"); return {}; }
void Boss::AdjustTrailingBar(float, int) { NotBuilt("Boss::AdjustTrailingBar"); }
void Boss::SlowMotion() { NotBuilt("Boss::SlowMotion"); }
void Boss::LeaveBossState() { NotBuilt("Boss::LeaveBossState"); }
// Neither the passive nor the number leaves a trace in the Buff, whose fields keep the values they
// had before the call.
void Buff::Init(const MinionPassive&, int) { NotBuilt("Buff::Init"); }
void Buff::ReInitWhenApply(const Ref<Character>&) { NotBuilt("Buff::ReInitWhenApply"); }
// The value is 0 for any passive, so it adds nothing in a sum but wipes out a product.
float Buff::GetMinionAbilityValue(const MinionPassive&) { NotBuilt("Buff::GetMinionAbilityValue"); return {}; }
// SampleFight::Place calls InitProperty once per stat in its list, eight times for each unit, so
// one placed unit can account for eight log lines.
void Character::InitProperty(BuffType, float) { NotBuilt("Character::InitProperty"); }
// It returns 0 rather than reading a stat sheet, so an amount stored in a PropertyContainer does
// not show up here.
float Character::CalculatePropertyValue(BuffType, bool, bool, bool) { NotBuilt("Character::CalculatePropertyValue"); return {}; }
// SampleFight::Place calls Init before it sets stats and HP. That order lets the later assignments
// win over anything Init writes.
void Character::Init() { NotBuilt("Character::Init"); }
// CharacterUpdate, BasicUpdate and DataUpdate do not call one another here, so each name in the
// log stands for a call from outside.
void Character::CharacterUpdate() { NotBuilt("Character::CharacterUpdate"); }
void Character::BasicUpdate() { NotBuilt("Character::BasicUpdate"); }
void Character::DataUpdate() { NotBuilt("Character::DataUpdate"); }
void Character::CheckSpecialState() { NotBuilt("Character::CheckSpecialState"); }
// isDying is not changed here. SampleFight uses that flag to leave units out of its search, so a
// unit stays a target after this call.
void Character::Death(bool) { NotBuilt("Character::Death"); }
Routine Character::DeathIEnumerator(float) { NotBuilt("Character::DeathIEnumerator"); co_return; }
void Character::Destroy() { NotBuilt("Character::Destroy"); }
// These six overloads have the same parameter lists as those of Boss and CharacterPart. A change
// to one list has to be made in all three classes, or the versions no longer match.
float Character::ITakeDamage(int, float, const glm::vec3&, const glm::vec3&, int, float, bool) { NotBuilt("Character::ITakeDamage"); return {}; }
float Character::ITakeDamage(const Ref<CharactorAction>&, float, const glm::vec3&, const glm::vec3&, int, float, bool) { NotBuilt("Character::ITakeDamage"); return {}; }
float Character::ITakeDamage(int, float, const glm::vec3&, int, float, bool) { NotBuilt("Character::ITakeDamage"); return {}; }
float Character::ITakeDamage(const Ref<CharactorAction>&, float, const glm::vec3&, int, float, bool) { NotBuilt("Character::ITakeDamage"); return {}; }
float Character::ITakeDamage(int, float, int, float, bool, bool) { NotBuilt("Character::ITakeDamage"); return {}; }
// The action form and the int form differ in the first argument alone, so a call written with a
// plain number takes the int one.
float Character::ITakeDamage(const Ref<CharactorAction>&, float, int, float, bool, bool) { NotBuilt("Character::ITakeDamage"); return {}; }
bool Character::readyToHit() const { NotBuilt("Character::readyToHit"); return {}; }
// The result is an empty Ref, so a caller has to test it before going through it, as SampleFight
// does with its own Refs.
Ref<Character> Character::_character() const { NotBuilt("Character::_character"); return {}; }
float Character::DamageCalculate(float, int, int, float, bool, bool, bool) { NotBuilt("Character::DamageCalculate"); return {}; }
// HP is left as it is, so a value set beforehand, such as the one from SampleFight::Place,
// survives the call.
void Character::ReduceHPByDamage(float) { NotBuilt("Character::ReduceHPByDamage"); }
void Character::CheckStateAfterDamaged(float, bool) { NotBuilt("Character::CheckStateAfterDamaged"); }
void Character::CheckStateAfterDamagedCore() { NotBuilt("Character::CheckStateAfterDamagedCore"); }
void Character::TakeLinkDamage(float) { NotBuilt("Character::TakeLinkDamage"); }
void Character::HandleAfterDealDamage(const Ref<Character>&, float) { NotBuilt("Character::HandleAfterDealDamage"); }
bool Character::IsExecutedBy(const Ref<Character>&) { NotBuilt("Character::IsExecutedBy"); return {}; }
// The form with an action and the one without parameters share a log text, so the two cannot be
// told apart there.
void Character::Executed(const Ref<CharactorAction>&, int, float, bool, bool) { NotBuilt("Character::Executed"); }
void Character::Executed() { NotBuilt("Character::Executed"); }
void Character::Damage() { NotBuilt("Character::Damage"); }
// The amount is dropped and HP does not change, also for a negative or zero float.
void Character::Heal(float, bool, bool, bool, bool) { NotBuilt("Character::Heal"); }
void Character::DisplayDamageText(int, float, const glm::vec3&, bool, bool, bool) { NotBuilt("Character::DisplayDamageText"); }
void Character::DisplayEffectMessageText(const std::string&) { NotBuilt("Character::DisplayEffectMessageText"); }
void Character::ShakeCamera(const glm::vec3&, float) { NotBuilt("Character::ShakeCamera"); }
void Character::SetShield(bool) { NotBuilt("Character::SetShield"); }
void Character::SetPrefectBlock() { NotBuilt("Character::SetPrefectBlock"); }
void Character::AddDamageExtention(const Ref<DamageExtention>&) { NotBuilt("Character::AddDamageExtention"); }
// SetUpBuff does not go on to SetUpBuffCore, ApplyTimedBuff or ApplyUntimedBuff; none of those
// names follows it in the log unless a caller uses them directly.
void Character::SetUpBuff(const BuffRef&, const Ref<CharactorAction>&, float, bool, bool) { NotBuilt("Character::SetUpBuff"); }
void Character::SetUpBuffCore(const BuffRef&, const Ref<CharactorAction>&, bool) { NotBuilt("Character::SetUpBuffCore"); }
// A buff can be named by its BuffRef or by a string. Both forms log the same text, and neither
// changes what CheckContainBuff answers.
void Character::RemoveBuff(const BuffRef&, bool) { NotBuilt("Character::RemoveBuff"); }
void Character::RemoveBuff(const std::string&) { NotBuilt("Character::RemoveBuff"); }
void Character::RemoveStackBuff(const BuffRef&, int, bool) { NotBuilt("Character::RemoveStackBuff"); }
// The answer is false even straight after SetUpBuff, so a caller that sets up a buff whenever it
// is absent will do so each time.
bool Character::CheckContainBuff(const BuffRef&) const { NotBuilt("Character::CheckContainBuff"); return {}; }
// The count is 0 for any name, which a caller cannot tell from a buff that is really absent.
int Character::GetBuffStackCountByBuffName(const std::string&) const { NotBuilt("Character::GetBuffStackCountByBuffName"); return {}; }
void Character::RemoveBuffStackCountByBuffName(const std::string&, int) { NotBuilt("Character::RemoveBuffStackCountByBuffName"); }
void Character::RemoveExistedSameBuff(const BuffRef&) { NotBuilt("Character::RemoveExistedSameBuff"); }
void Character::IgnoreBuffNameHandle(const BuffRef&) { NotBuilt("Character::IgnoreBuffNameHandle"); }
void Character::RemoveIgnoreBuffNameHandle(const BuffRef&) { NotBuilt("Character::RemoveIgnoreBuffNameHandle"); }
void Character::AddBuffProperties(const BuffRef&, const Ref<CharactorAction>&, bool, bool) { NotBuilt("Character::AddBuffProperties"); }
void Character::RemoveBuffProperties(const BuffRef&) { NotBuilt("Character::RemoveBuffProperties"); }
// One BuffType is passed by value and nothing is computed from it, so stats that depend on it stay
// as they were.
void Character::ReCalculateBuff(BuffType) { NotBuilt("Character::ReCalculateBuff"); }
void Character::BuffMultipliersCalculate() { NotBuilt("Character::BuffMultipliersCalculate"); }
// The list of types is borrowed for the call and not kept, so the caller may reuse or destroy it
// afterwards.
void Character::BuffMultipliersCalculateApply(const std::vector<BuffType>&) { NotBuilt("Character::BuffMultipliersCalculateApply"); }
void Character::CopyStatFrom(const Ref<Character>&, BuffType, float) { NotBuilt("Character::CopyStatFrom"); }
void Character::CheckBuffVisualEffect(const BuffRef&, bool, bool) { NotBuilt("Character::CheckBuffVisualEffect"); }
void Character::SetParticuleByName(const std::string&, bool) { NotBuilt("Character::SetParticuleByName"); }
void Character::ReloadVisualEffect() { NotBuilt("Character::ReloadVisualEffect"); }
void Character::CheckHealPeriod() { NotBuilt("Character::CheckHealPeriod"); }
void Character::UpdateNonAttackTimer(bool) { NotBuilt("Character::UpdateNonAttackTimer"); }
void Character::ApplyPassiveSkillEffect(const PassiveRef&, bool) { NotBuilt("Character::ApplyPassiveSkillEffect"); }
void Character::CheckAdrenalines() { NotBuilt("Character::CheckAdrenalines"); }
void Character::AttackAddSP(float, bool) { NotBuilt("Character::AttackAddSP"); }
// Each of the four DamageForce overloads returns the zero vector, since empty braces
// value-initialise a vec3. Normalising that result would divide by zero, so a caller should test
// the length first.
glm::vec3 Character::DamageForce(const Ref<Object>&, const Ref<Object>&, float) { NotBuilt("Character::DamageForce"); return {}; }
glm::vec3 Character::DamageForce(const Ref<Object>&, const Ref<Object>&, const Ref<Object>&, float, float) { NotBuilt("Character::DamageForce"); return {}; }
glm::vec3 Character::DamageForce(const Ref<Object>&, const Ref<Object>&, const Ref<Projectile>&) { NotBuilt("Character::DamageForce"); return {}; }
// The projectile comes first here and last in the overload above. Swapped arguments would
// therefore be sorted out by type and not by the number of them.
glm::vec3 Character::DamageForce(const Ref<Projectile>&, const Ref<Object>&) { NotBuilt("Character::DamageForce"); return {}; }
// The vector is taken by value, so the caller's own copy cannot be changed through this call.
void Character::AddExternalForce(glm::vec3) { NotBuilt("Character::AddExternalForce"); }
void Character::ExternalForceApply() { NotBuilt("Character::ExternalForceApply"); }
void Character::UpdateCachedPosition() { NotBuilt("Character::UpdateCachedPosition"); }
void Character::ForceStopRepel() { NotBuilt("Character::ForceStopRepel"); }
void Character::CheckFalling() { NotBuilt("Character::CheckFalling"); }
void Character::TryToSetAgent(bool, bool) { NotBuilt("Character::TryToSetAgent"); }
// The two forms differ by a vector after the float, and log the same name.
void Character::ApplyStun(float) { NotBuilt("Character::ApplyStun"); }
void Character::ApplyStun(float, const glm::vec3&) { NotBuilt("Character::ApplyStun"); }
// SampleFight::OnUpdate calls this version by its qualified name, so a hero's turn is logged as
// Character::FaceTarget and not as Hero::FaceTarget. With nothing done here, the unit keeps its
// rotation.
void Character::FaceTarget(const glm::vec3&) { NotBuilt("Character::FaceTarget"); }
void Character::FaceTarget(const Ref<Object>&) { NotBuilt("Character::FaceTarget"); }
void Character::FaceMovingDirection() { NotBuilt("Character::FaceMovingDirection"); }
void Character::TeleportToPosition(const glm::vec3&) { NotBuilt("Character::TeleportToPosition"); }
// False reads as a free way, whatever object is passed.
bool Character::HasObstruction(const Ref<Object>&) const { NotBuilt("Character::HasObstruction"); return {}; }
// SampleFight::Place calls InitHpBar for party units alone, and only after they have joined the
// players group.
void Character::InitHpBar() { NotBuilt("Character::InitHpBar"); }
void Character::InitHpBarGeneral() { NotBuilt("Character::InitHpBarGeneral"); }
void Character::SetHPBarPosition(bool) { NotBuilt("Character::SetHPBarPosition"); }
void Character::HPBarFadeOutTween() { NotBuilt("Character::HPBarFadeOutTween"); }
void Character::CalculateShieldBar() { NotBuilt("Character::CalculateShieldBar"); }
void Character::OnCreate() { NotBuilt("Character::OnCreate"); }
void Character::OnLateUpdate() { NotBuilt("Character::OnLateUpdate"); }
// No Character field goes through the Fields object here, so a load leaves them at their defaults
// and a save writes none.
void Character::Describe(Fields&) { NotBuilt("Character::Describe"); }
// OwnsHpBar stays false even after ShowHpBar or InitHpBar, as no state links them.
bool Character::OwnsHpBar() const { NotBuilt("Character::OwnsHpBar"); return {}; }
void Character::ShowHpBar() { NotBuilt("Character::ShowHpBar"); }
void Character::ReleaseHpBar() { NotBuilt("Character::ReleaseHpBar"); }
void Character::MoveByForce(const glm::vec3&) { NotBuilt("Character::MoveByForce"); }
void Character::SetWalkAnimation() { NotBuilt("Character::SetWalkAnimation"); }
void Character::PlayDeathEffect(const std::string&) { NotBuilt("Character::PlayDeathEffect"); }
void Character::RemoveWholeBuff(const BuffRef&, bool) { NotBuilt("Character::RemoveWholeBuff"); }
// The float and the first vector come in as non-const references, so a caller must expect them to
// be changed by this method. This body leaves both alone and returns a value-initialised
// GuardResult.
Character::GuardResult Character::MeetGuard(float&, glm::vec3&, int, int) { NotBuilt("Character::MeetGuard"); return {}; }
void Character::EvadeHit(float, int) { NotBuilt("Character::EvadeHit"); }
// False means the hit is not refused, so the caller goes on with it.
bool Character::RefusesHit(float, bool, bool) { NotBuilt("Character::RefusesHit"); return {}; }
// PassReductionShields and PassExtensions both return 0 in place of the float they receive. When
// one feeds the other, the chain ends at 0 from its first step on.
float Character::PassReductionShields(float, int) { NotBuilt("Character::PassReductionShields"); return {}; }
float Character::PassExtensions(float, int, bool, bool) { NotBuilt("Character::PassExtensions"); return {}; }
void Character::ApplyTimedBuff(const BuffRef&, const Ref<CharactorAction>&, float, bool) { NotBuilt("Character::ApplyTimedBuff"); }
void Character::ApplyUntimedBuff(const BuffRef&, const Ref<CharactorAction>&, bool) { NotBuilt("Character::ApplyUntimedBuff"); }
void Character::AddStack(const BuffRef&, const Ref<CharactorAction>&, bool) { NotBuilt("Character::AddStack"); }
void Character::FinishSetUp(const BuffRef&, const Ref<CharactorAction>&, bool) { NotBuilt("Character::FinishSetUp"); }
void Character::SaveBuffData(const BuffRef&) { NotBuilt("Character::SaveBuffData"); }
void Character::RemoveBuffCore(const BuffRef&, bool) { NotBuilt("Character::RemoveBuffCore"); }
// DropStacks, AddPassive and RemovePassive report false, so callers that branch on them take the
// path for that answer every time.
bool Character::DropStacks(const BuffRef&) { NotBuilt("Character::DropStacks"); return {}; }
void Character::AddAmount(const BuffRef&, BuffType, float, const Ref<CharactorAction>&, bool) { NotBuilt("Character::AddAmount"); }
bool Character::AddPassive(const BuffRef&, bool) { NotBuilt("Character::AddPassive"); return {}; }
bool Character::RemovePassive(const BuffRef&) { NotBuilt("Character::RemovePassive"); return {}; }
void Character::DropRegistration(const BuffRef&, BuffType) { NotBuilt("Character::DropRegistration"); }
// The BuffRef is const, but that protects the reference and not necessarily the buff behind it.
void Character::TakeAmounts(const BuffRef&, int) { NotBuilt("Character::TakeAmounts"); }
bool Character::TakesSpeedFrom(const Ref<CharactorAction>&) const { NotBuilt("Character::TakesSpeedFrom"); return {}; }
bool Character::ShowsSubEffect(const Buff&, const Ref<CharactorAction>&) const { NotBuilt("Character::ShowsSubEffect"); return {}; }
bool Character::IsPartOfBoss() const { NotBuilt("Character::IsPartOfBoss"); return {}; }
// No time is read or kept here, so how often it runs makes no difference except to the number of
// log lines.
void Character::CheckBuffExpire() { NotBuilt("Character::CheckBuffExpire"); }
void Character::HealPeriodically() { NotBuilt("Character::HealPeriodically"); }
void Character::GainSPPeriodically() { NotBuilt("Character::GainSPPeriodically"); }
void Character::BecomeImmunePeriodically() { NotBuilt("Character::BecomeImmunePeriodically"); }
void Character::StackByWalking() { NotBuilt("Character::StackByWalking"); }
void Character::ApplyNonAttackBuffs() { NotBuilt("Character::ApplyNonAttackBuffs"); }
void Character::EndAttackStreaks() { NotBuilt("Character::EndAttackStreaks"); }
void Character::UpdateExecuteRates() { NotBuilt("Character::UpdateExecuteRates"); }
void Character::CheckAlwaysStatus() { NotBuilt("Character::CheckAlwaysStatus"); }
// SwitchOffAgentTemp does not wait at any point: once its body runs it logs and finishes, and a
// caller waiting for it continues without a delay of its own making.
Routine Character::SwitchOffAgentTemp() { NotBuilt("Character::SwitchOffAgentTemp"); co_return; }
// Despite the name there is no loop in the body, so it ends after one pass.
Routine Character::FallingLoop() { NotBuilt("Character::FallingLoop"); co_return; }
void Character::SwitchAgent(bool) { NotBuilt("Character::SwitchAgent"); }
void Character::ReturnToSafePlace() { NotBuilt("Character::ReturnToSafePlace"); }
// A CharacterPart answers with 0 itself and does not hand the hit to a Character, so no Character
// name follows it in the log.
float CharacterPart::ITakeDamage(int, float, const glm::vec3&, const glm::vec3&, int, float, bool) { NotBuilt("CharacterPart::ITakeDamage"); return {}; }
float CharacterPart::ITakeDamage(const Ref<CharactorAction>&, float, const glm::vec3&, const glm::vec3&, int, float, bool) { NotBuilt("CharacterPart::ITakeDamage"); return {}; }
float CharacterPart::ITakeDamage(int, float, const glm::vec3&, int, float, bool) { NotBuilt("CharacterPart::ITakeDamage"); return {}; }
float CharacterPart::ITakeDamage(const Ref<CharactorAction>&, float, const glm::vec3&, int, float, bool) { NotBuilt("CharacterPart::ITakeDamage"); return {}; }
float CharacterPart::ITakeDamage(int, float, int, float, bool, bool) { NotBuilt("CharacterPart::ITakeDamage"); return {}; }
float CharacterPart::ITakeDamage(const Ref<CharactorAction>&, float, int, float, bool, bool) { NotBuilt("CharacterPart::ITakeDamage"); return {}; }
void CharacterPart::OnCreate() { NotBuilt("CharacterPart::OnCreate"); }
void CharacterPart::Describe(Fields&) { NotBuilt("CharacterPart::Describe"); }
// DisplayEffect and HideEffect take the same three parameters, so a shown effect can be hidden
// with the arguments it was shown with.
void CharacterStateEffectControl::DisplayEffect(BuffVisualEffect, const std::string&, bool) { NotBuilt("CharacterStateEffectControl::DisplayEffect"); }
void CharacterStateEffectControl::HideEffect(BuffVisualEffect, const std::string&, bool) { NotBuilt("CharacterStateEffectControl::HideEffect"); }
// The material is passed as a const reference to a shared_ptr and not stored, so the use count is
// the same after the call.
void CharacterStateEffectControl::DisplayMaterialFX(const std::shared_ptr<Material>&) { NotBuilt("CharacterStateEffectControl::DisplayMaterialFX"); }
void CharacterStateEffectControl::HideMaterialFX(const std::shared_ptr<Material>&) { NotBuilt("CharacterStateEffectControl::HideMaterialFX"); }
void CharacterStateEffectControl::OnCreate() { NotBuilt("CharacterStateEffectControl::OnCreate"); }
void CharacterStateEffectControl::Describe(Fields&) { NotBuilt("CharacterStateEffectControl::Describe"); }
// The empty Ref returned here has to be tested before it is used as an object to attach something
// to.
Ref<Object> CharacterStateEffectControl::Place(BuffVisualEffect) const { NotBuilt("CharacterStateEffectControl::Place"); return {}; }
void CharacterStateEffectControl::DisplayOwnEffect(BuffVisualEffect) { NotBuilt("CharacterStateEffectControl::DisplayOwnEffect"); }
void CharacterStateEffectControl::DisplayByKey(BuffVisualEffect, const std::string&, bool) { NotBuilt("CharacterStateEffectControl::DisplayByKey"); }
void CharacterStateEffectControl::Arrived(const std::string&, const Ref<Object>&) { NotBuilt("CharacterStateEffectControl::Arrived"); }
// False is returned and nothing is registered, so a caller cannot take the call alone as proof
// that the extention was added.
bool DamageExtention::AddSelfToCharacter() { NotBuilt("DamageExtention::AddSelfToCharacter"); return {}; }
void DamageExtention::AddSelfAgain() { NotBuilt("DamageExtention::AddSelfAgain"); }
void DamageExtention::RemoveSelfInCharacter() { NotBuilt("DamageExtention::RemoveSelfInCharacter"); }
void DamageExtention::Init() { NotBuilt("DamageExtention::Init"); }
// The method is const and writes to its argument: the object it is called on is the source, the
// parameter the target. The target keeps its old values here.
void DamageExtention::CopyDataTo(DamageExtention&) const { NotBuilt("DamageExtention::CopyDataTo"); }
// This form ends in a bool that the block classes' DamageCalulate lacks. In C++ a different
// parameter list does not override, so the two signatures cannot stand in for each other.
float DamageExtention::DamageCalulate(const Ref<Character>&, float, int, bool) { NotBuilt("DamageExtention::DamageCalulate"); return {}; }
// The float returned is 0 and not the one passed in, so a heal run through here comes out as
// nothing.
float DamageExtention::OnHeal(float, bool, bool) { NotBuilt("DamageExtention::OnHeal"); return {}; }
bool DamageExtention::CheckOtherDamageExtention() const { NotBuilt("DamageExtention::CheckOtherDamageExtention"); return {}; }
void DamageExtention::SetUpID(const std::string&) { NotBuilt("DamageExtention::SetUpID"); }
void DamageExtention::OnCreate() { NotBuilt("DamageExtention::OnCreate"); }
void DamageExtention::OnStart() { NotBuilt("DamageExtention::OnStart"); }
void DamageExtention::Describe(Fields&) { NotBuilt("DamageExtention::Describe"); }
void DamageReductionShield::Init() { NotBuilt("DamageReductionShield::Init"); }
void DamageReductionShield::SetUpShield() { NotBuilt("DamageReductionShield::SetUpShield"); }
// An empty Ref comes back, so the result needs a test before SetUpShield or another method is
// called through it.
Ref<DamageReductionShield> DamageReductionShield::AddExtension(const Ref<Character>&) { NotBuilt("DamageReductionShield::AddExtension"); return {}; }
// Its target is a DamageReductionShield, not a DamageExtention, so this is a separate signature
// from the copy method above and the argument's type decides which one fits.
void DamageReductionShield::CopyDataTo(DamageReductionShield&) const { NotBuilt("DamageReductionShield::CopyDataTo"); }
void DamageReductionShield::AddExistBuff() { NotBuilt("DamageReductionShield::AddExistBuff"); }
float DamageReductionShield::DamageCalulate(const Ref<Character>&, float, int, bool) { NotBuilt("DamageReductionShield::DamageCalulate"); return {}; }
void DamageReductionShield::RemoveShield() { NotBuilt("DamageReductionShield::RemoveShield"); }
void DamageReductionShield::RemoveExtention() { NotBuilt("DamageReductionShield::RemoveExtention"); }
// IsStanding is false before and after SetUpShield alike, since neither keeps any state.
bool DamageReductionShield::IsStanding() const { NotBuilt("DamageReductionShield::IsStanding"); return {}; }
void DamageReductionShield::OnCreate() { NotBuilt("DamageReductionShield::OnCreate"); }
void DamageReductionShield::OnStart() { NotBuilt("DamageReductionShield::OnStart"); }
void DamageReductionShield::Describe(Fields&) { NotBuilt("DamageReductionShield::Describe"); }
// Nothing starts this routine from DamageCalulate above; the two run independently.
Routine DamageReductionShield::HealAfterDamage() { NotBuilt("DamageReductionShield::HealAfterDamage"); co_return; }
void DamageTextManager::OnCreate() { NotBuilt("DamageTextManager::OnCreate"); }
// One Init takes a number with a vec4 and three flags, the other a ready string. The two log the
// same name.
void DamageText::Init(float, const glm::vec4&, bool, bool, bool) { NotBuilt("DamageText::Init"); }
void DamageText::Init(const std::string&) { NotBuilt("DamageText::Init"); }
void DamageText::HideSelf() { NotBuilt("DamageText::HideSelf"); }
void DamageText::Describe(Fields&) { NotBuilt("DamageText::Describe"); }
// Both floating routines finish in a single pass and do not call Step, so the text does not move
// through them.
Routine DamageText::FloatingText() { NotBuilt("DamageText::FloatingText"); co_return; }
Routine DamageText::FloatingTextSlow() { NotBuilt("DamageText::FloatingTextSlow"); co_return; }
void DamageText::Step(float) { NotBuilt("DamageText::Step"); }
void Enemy::RandomLevel() { NotBuilt("Enemy::RandomLevel"); }
void Enemy::DropCoin(int, const glm::vec3&, int, int) { NotBuilt("Enemy::DropCoin"); }
// The amount is 0 for any argument, so a loop that runs up to it is not entered.
int Enemy::DropStoneAmount(int) { NotBuilt("Enemy::DropStoneAmount"); return {}; }
void Enemy::NormalEnemyDropItem(bool) { NotBuilt("Enemy::NormalEnemyDropItem"); }
void Enemy::GenerateItem(const std::string&, const glm::vec3&, int, bool) { NotBuilt("Enemy::GenerateItem"); }
// SampleFight casts its enemy units to Enemy before it changes their drop setting, and it does so
// after Init, so that its value is the one that stays.
void Enemy::Init() { NotBuilt("Enemy::Init"); }
void Enemy::BasicUpdate() { NotBuilt("Enemy::BasicUpdate"); }
void Enemy::DataUpdate() { NotBuilt("Enemy::DataUpdate"); }
void Enemy::InitHpBar() { NotBuilt("Enemy::InitHpBar"); }
void Enemy::CheckStateAfterDamagedCore() { NotBuilt("Enemy::CheckStateAfterDamagedCore"); }
// ReportDeath, DropPartyItems and BlackenModel are not called from here, so this call logs only
// Enemy::Death.
void Enemy::Death(bool) { NotBuilt("Enemy::Death"); }
Routine Enemy::DeathIEnumerator(float) { NotBuilt("Enemy::DeathIEnumerator"); co_return; }
void Enemy::ReCalculateBuff(BuffType) { NotBuilt("Enemy::ReCalculateBuff"); }
void Enemy::Describe(Fields&) { NotBuilt("Enemy::Describe"); }
void Enemy::ReportDeath() { NotBuilt("Enemy::ReportDeath"); }
void Enemy::DropPartyItems() { NotBuilt("Enemy::DropPartyItems"); }
void Enemy::BlackenModel() { NotBuilt("Enemy::BlackenModel"); }
void EnemyFactory::InitEnemies() { NotBuilt("EnemyFactory::InitEnemies"); }
// Nothing is returned, so a caller learns nothing from the call about whether an enemy was made.
void EnemyFactory::SpawnEnemy(const std::string&, const Ref<Component>&, const Ref<Object>&, float) { NotBuilt("EnemyFactory::SpawnEnemy"); }
void EnemyFactory::SpawnedMinionDied(const Ref<Enemy>&) { NotBuilt("EnemyFactory::SpawnedMinionDied"); }
void EnemyFactory::ActivateRespawnCoroutine() { NotBuilt("EnemyFactory::ActivateRespawnCoroutine"); }
void EnemyFactory::OnDestroy() { NotBuilt("EnemyFactory::OnDestroy"); }
void EnemyFactory::Describe(Fields&) { NotBuilt("EnemyFactory::Describe"); }
// The name speaks of frames, but the body has no suspension point of its own and ends in one go.
Routine EnemyFactory::InitEnemyPerFrame() { NotBuilt("EnemyFactory::InitEnemyPerFrame"); co_return; }
Routine EnemyFactory::RespawnIEnumerator() { NotBuilt("EnemyFactory::RespawnIEnumerator"); co_return; }
void Hero::SetUpIdleModel() { NotBuilt("Hero::SetUpIdleModel"); }
void Hero::Init() { NotBuilt("Hero::Init"); }
void Hero::BasicUpdate() { NotBuilt("Hero::BasicUpdate"); }
void Hero::DataUpdate() { NotBuilt("Hero::DataUpdate"); }
void Hero::ExternalForceApply() { NotBuilt("Hero::ExternalForceApply"); }
void Hero::InitHpBar() { NotBuilt("Hero::InitHpBar"); }
// A call to FaceTarget through the qualified Character name, as in SampleFight, does not come
// here.
void Hero::FaceTarget(const glm::vec3&) { NotBuilt("Hero::FaceTarget"); }
void Hero::FaceTarget(const Ref<Object>&) { NotBuilt("Hero::FaceTarget"); }
void Hero::Heal(float, bool, bool, bool, bool) { NotBuilt("Hero::Heal"); }
void Hero::CheckStateAfterDamaged(float, bool) { NotBuilt("Hero::CheckStateAfterDamaged"); }
void Hero::Death(bool) { NotBuilt("Hero::Death"); }
// As with the other routines, the co_return is what makes the body a coroutine and must stay while
// nothing else in it awaits or yields.
Routine Hero::DeathIEnumerator(float) { NotBuilt("Hero::DeathIEnumerator"); co_return; }
void Hero::TryToSetAgent(bool, bool) { NotBuilt("Hero::TryToSetAgent"); }
void Hero::CheckBuffVisualEffect(const BuffRef&, bool, bool) { NotBuilt("Hero::CheckBuffVisualEffect"); }
void Hero::AddBuffProperties(const BuffRef&, const Ref<CharactorAction>&, bool, bool) { NotBuilt("Hero::AddBuffProperties"); }
void Hero::RemoveBuffProperties(const BuffRef&) { NotBuilt("Hero::RemoveBuffProperties"); }
void Hero::BuffMultipliersCalculateApply(const std::vector<BuffType>&) { NotBuilt("Hero::BuffMultipliersCalculateApply"); }
// The value is not forwarded to Character::InitProperty, so one call gives one log line under
// Hero.
void Hero::InitProperty(BuffType, float) { NotBuilt("Hero::InitProperty"); }
void Hero::Describe(Fields&) { NotBuilt("Hero::Describe"); }
void Hero::ShowHPNumber() { NotBuilt("Hero::ShowHPNumber"); }
void Hero::CheckCondition() { NotBuilt("Hero::CheckCondition"); }
// The list is returned by value and is empty, so a range loop over it does nothing and front()
// must not be called on it.
std::vector<Ref<Character>> Hero::Sons() const { NotBuilt("Hero::Sons"); return {}; }
void Hero::UpdateWalkSpeed() { NotBuilt("Hero::UpdateWalkSpeed"); }
void Hero::TurnByAction() { NotBuilt("Hero::TurnByAction"); }
void Hero::SetUpHudBar() { NotBuilt("Hero::SetUpHudBar"); }
void Hero::SetUpSkillBar() { NotBuilt("Hero::SetUpSkillBar"); }
void Hero::LeaveRelivePoint() { NotBuilt("Hero::LeaveRelivePoint"); }
void Hero::MoveGroupHere() { NotBuilt("Hero::MoveGroupHere"); }
// Ownership is denied for any character, including an empty Ref, because the argument is not read.
bool HpBar::IsOwnedBy(const Ref<Character>&) const { NotBuilt("HpBar::IsOwnedBy"); return {}; }
void MuiltBar::Init(int) { NotBuilt("MuiltBar::Init"); }
void MuiltBar::Describe(Fields&) { NotBuilt("MuiltBar::Describe"); }
void Minion::InitPassive(int) { NotBuilt("Minion::InitPassive"); }
void Minion::BasicUpdate() { NotBuilt("Minion::BasicUpdate"); }
void Minion::InitHpBar() { NotBuilt("Minion::InitHpBar"); }
// The parameter list equals those of Character and Boss and must change together with them. The
// result is 0 for any input.
float Minion::DamageCalculate(float, int, int, float, bool, bool, bool) { NotBuilt("Minion::DamageCalculate"); return {}; }
void Minion::CheckStateAfterDamaged(float, bool) { NotBuilt("Minion::CheckStateAfterDamaged"); }
void Minion::Death(bool) { NotBuilt("Minion::Death"); }
// The passive comes in as a non-const reference, so callers must expect it to be changed, while
// the Raise methods below that take a passive take it as const.
void Minion::ApplyPassiveLevel(MinionPassive&, int) { NotBuilt("Minion::ApplyPassiveLevel"); }
void Minion::RaiseSpecialAttack(float) { NotBuilt("Minion::RaiseSpecialAttack"); }
void Minion::RaiseActiveBuff(const MinionPassive&, int) { NotBuilt("Minion::RaiseActiveBuff"); }
void Minion::RaiseTotem(const MinionPassive&, int) { NotBuilt("Minion::RaiseTotem"); }
void Minion::RaiseReductionShield(const MinionPassive&, float) { NotBuilt("Minion::RaiseReductionShield"); }
void DecorationMinion::Init() { NotBuilt("DecorationMinion::Init"); }
// False is the fixed answer, so code that asks before using the enemy takes the path for an
// unavailable one.
bool TreasureEnemy::CheckAvailable() { NotBuilt("TreasureEnemy::CheckAvailable"); return {}; }
void TreasureEnemy::Death(bool) { NotBuilt("TreasureEnemy::Death"); }
void TreasureEnemy::Describe(Fields&) { NotBuilt("TreasureEnemy::Describe"); }
// This is the one TutorialBoss method here. It runs no Boss code, so cleaning up the boss state is
// not part of the call.
void TutorialBoss::OnDestroy() { NotBuilt("TutorialBoss::OnDestroy"); }

} // namespace game
