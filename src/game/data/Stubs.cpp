/*
 * Supplies fallback definitions for the game's data, party and save classes, so that a program
 * links even where a method has no other body. Every function is a weak symbol: if an ordinary
 * definition of the same function is linked, as for BuffScriptableObject::ApplyBuff, the linker
 * takes that one. Most bodies pass their name to NotBuilt and, should it return, give back an
 * empty value. Constructors, Describe methods and some engine hooks run without that call, and the
 * OnCreate hooks still set their instance pointers.
 */
#include "game/NotBuilt.h"
#include "game/data/AbilityScriptableObject.h"
#include "game/data/BuffScriptableObject.h"
#include "game/data/BundleContent.h"
#include "game/data/EquipPos.h"
#include "game/data/Equipment.h"
#include "game/data/EquipmentAbilityDatabase.h"
#include "game/data/EquipmentDataTree.h"
#include "game/data/EquipmentSet.h"
#include "game/data/HeroDisplayPropertyCalculator.h"
#include "game/data/HeroEquipmentPos.h"
#include "game/data/LevelDropRateScriptableObject.h"
#include "game/data/PartyManager.h"
#include "game/data/PlayerSaveData.h"
#include "game/data/PlayerSaveDataManager.h"
#include "game/data/UpgradeManager.h"

namespace game {

// The braces value-initialise whatever type is returned: an empty string here, and 0, false or a
// null pointer further down.
__attribute__((weak)) std::string AbilityScriptableObject::GetTranslatedName() const { NotBuilt("AbilityScriptableObject.GetTranslatedName"); return {}; }
// The parameters have no names because nothing reads them; the types alone must match the header's
// declaration.
__attribute__((weak)) std::string AbilityScriptableObject::GetTranslatedDesc(bool, bool) const { NotBuilt("AbilityScriptableObject.GetTranslatedDesc"); return {}; }
__attribute__((weak)) float AbilityScriptableObject::GetAbilityValue() const { NotBuilt("AbilityScriptableObject.GetAbilityValue"); return {}; }
// Returns as if the work were done, so a caller can't tell from the call that no ability was
// applied.
__attribute__((weak)) void AbilityScriptableObject::ApplyAbility(bool, const Ref<Character>&, bool) { NotBuilt("AbilityScriptableObject.ApplyAbility"); }
__attribute__((weak)) void AbilityScriptableObject::ApplyEquipmentBuff(const Ref<Character>&) { NotBuilt("AbilityScriptableObject.ApplyEquipmentBuff"); }
// Makes no call to NotBuilt, so an ability simply presents no fields and leaves no trace of it.
__attribute__((weak)) void AbilityScriptableObject::Describe(Fields&) { }
// A free function, so a wrong parameter type would quietly define one more overload, whereas for a
// member the compiler would refuse it. False comes back and the enum passed in stays as it was.
__attribute__((weak)) bool EnumFromText(std::string_view, AbilityScriptableObject::RareType&) { NotBuilt("EnumFromText"); return {}; }
__attribute__((weak)) bool EnumFromText(std::string_view, AbilityScriptableObject::Type&) { NotBuilt("EnumFromText"); return {}; }
// The ordinary definition wins only if its object file is part of the link. Inside a static
// library it may not be pulled in, because this weak one already satisfies the reference.
__attribute__((weak)) void BuffScriptableObject::ApplyBuff(const Ref<CharacterGroup>&, float, const Ref<CharactorAction>&, bool) { NotBuilt("BuffScriptableObject.ApplyBuff"); }
// Gives null, whereas the ordinary Clone always returns an object, so code that dereferences the
// result at once depends on the ordinary one being linked.
__attribute__((weak)) std::shared_ptr<BuffScriptableObject> BuffScriptableObject::Clone() const { NotBuilt("BuffScriptableObject.Clone"); return {}; }
__attribute__((weak)) void BuffScriptableObject::Describe(Fields&) { }
// An empty enum value is the one numbered 0, whichever enumerator that is, so the result looks
// like a proper type to the caller.
__attribute__((weak)) LootData::Type BundleContent::ToLootType() const { NotBuilt("BundleContent.ToLootType"); return {}; }
__attribute__((weak)) MPStoreProduct::ProductType BundleContent::ToMPProductType() const { NotBuilt("BundleContent.ToMPProductType"); return {}; }
// Takes the content type as an argument, unlike the two conversions above, and ignores it: every
// type maps to the same value.
__attribute__((weak)) RedeemItemCell::Type BundleContent::ToRedeemItemType(ContentType) { NotBuilt("BundleContent.ToRedeemItemType"); return {}; }
// Null here means that no product was made; it has to be checked before use.
__attribute__((weak)) std::shared_ptr<MPStoreProduct> BundleContent::ToMPStoreProduct() const { NotBuilt("BundleContent.ToMPStoreProduct"); return {}; }
__attribute__((weak)) std::shared_ptr<LootData> BundleContent::ToLootData() const { NotBuilt("BundleContent.ToLootData"); return {}; }
__attribute__((weak)) void BundleContent::Apply(const std::shared_ptr<LoginEvent>&) { NotBuilt("BundleContent.Apply"); }
// Shares its label with the overload above, so the text given to NotBuilt doesn't tell which of
// the two was called.
__attribute__((weak)) void BundleContent::Apply(bool, bool) { NotBuilt("BundleContent.Apply"); }
__attribute__((weak)) void BundleContent::Describe(Fields&) { }
// The methods for the single kinds of content each carry a label of their own, so a call can be
// traced to the kind that asked for it.
__attribute__((weak)) void BundleContent::ApplyHero(bool) { NotBuilt("BundleContent.ApplyHero"); }
__attribute__((weak)) void BundleContent::ApplyMinion(bool) { NotBuilt("BundleContent.ApplyMinion"); }
__attribute__((weak)) void BundleContent::ApplyEquipment(bool) { NotBuilt("BundleContent.ApplyEquipment"); }
__attribute__((weak)) void BundleContent::ApplySkin() { NotBuilt("BundleContent.ApplySkin"); }
__attribute__((weak)) void BundleContent::ApplyToken() { NotBuilt("BundleContent.ApplyToken"); }
__attribute__((weak)) void BundleContent::ApplyDraw(bool, bool) { NotBuilt("BundleContent.ApplyDraw"); }
__attribute__((weak)) void BundleContent::ApplyPose() { NotBuilt("BundleContent.ApplyPose"); }
// The callback is neither called nor kept. Whatever a caller put into it to run after the
// presentation doesn't happen.
__attribute__((weak)) void BundleContent::Present(bool, std::function<void()>) { NotBuilt("BundleContent.Present"); }
__attribute__((weak)) bool EnumFromText(std::string_view, BundleContent::ContentType&) { NotBuilt("EnumFromText"); return {}; }
// Gives way to the definition in EquipPos.cpp when that is linked. Both must keep exactly the same
// signature, or the call would resolve to two different overloads.
__attribute__((weak)) bool EnumFromText(std::string_view, EquipPos&) { NotBuilt("EnumFromText"); return {}; }
__attribute__((weak)) bool UpgradeDeco::HasAbility() const { NotBuilt("UpgradeDeco.HasAbility"); return {}; }
// The ability passed by reference isn't written, so after false it still holds what the caller had
// in it.
__attribute__((weak)) bool UpgradeDeco::HasAbility(std::shared_ptr<AbilityScriptableObject>&) const { NotBuilt("UpgradeDeco.HasAbility"); return {}; }
__attribute__((weak)) void UpgradeDeco::Describe(Fields&) { }
// An empty string_view has a null data pointer, so the result must be used through its size and
// not as a C string.
__attribute__((weak)) std::string_view Equipment::NameOf(Rare) { NotBuilt("Equipment.NameOf"); return {}; }
__attribute__((weak)) void Equipment::Init(bool) { NotBuilt("Equipment.Init"); }
__attribute__((weak)) void Equipment::SetUpValue() { NotBuilt("Equipment.SetUpValue"); }
// The hero's stats and looks are left as they were.
__attribute__((weak)) void Equipment::ApplyEffect(const Ref<Hero>&) { NotBuilt("Equipment.ApplyEffect"); }
__attribute__((weak)) void Equipment::ClearVisualEffect() { NotBuilt("Equipment.ClearVisualEffect"); }
__attribute__((weak)) std::shared_ptr<EquipmentDataTree> Equipment::DataTree() const { NotBuilt("Equipment.DataTree"); return {}; }
// The method has the same name as the class, so the return type is written with its namespace to
// mean the class beyond doubt.
__attribute__((weak)) std::shared_ptr<game::EquipmentSet> Equipment::EquipmentSet() const { NotBuilt("Equipment.EquipmentSet"); return {}; }
__attribute__((weak)) std::string Equipment::GetKey() const { NotBuilt("Equipment.GetKey"); return {}; }
// An empty list reads as an item that no hero wears.
__attribute__((weak)) std::vector<int> Equipment::EquippingByAny() const { NotBuilt("Equipment.EquippingByAny"); return {}; }
__attribute__((weak)) bool Equipment::EquipOneChecking() const { NotBuilt("Equipment.EquipOneChecking"); return {}; }
__attribute__((weak)) int Equipment::GetBreakthroughSource() const { NotBuilt("Equipment.GetBreakthroughSource"); return {}; }
__attribute__((weak)) float Equipment::CalculateValue(BuffType, float) const { NotBuilt("Equipment.CalculateValue"); return {}; }
// Both overloads give 0, so the result doesn't depend on whether the item's own state or the
// arguments are meant to decide.
__attribute__((weak)) float Equipment::CalculateValue(BuffType, float, int, Rare, bool, bool) { NotBuilt("Equipment.CalculateValue"); return {}; }
// An amount of 0 reads as an upgrade that needs no stones, just as UpgradeCost below reads as one
// without a price.
__attribute__((weak)) int Equipment::UpgradeStone(int) const { NotBuilt("Equipment.UpgradeStone"); return {}; }
__attribute__((weak)) std::int64_t Equipment::UpgradeCost() const { NotBuilt("Equipment.UpgradeCost"); return {}; }
// The three dismantling methods all give 0, so code that adds their results to a balance leaves it
// unchanged.
__attribute__((weak)) int Equipment::GetDismantleCoin() const { NotBuilt("Equipment.GetDismantleCoin"); return {}; }
__attribute__((weak)) int Equipment::GetDismantleStone() const { NotBuilt("Equipment.GetDismantleStone"); return {}; }
__attribute__((weak)) int Equipment::GetDismantleMP() const { NotBuilt("Equipment.GetDismantleMP"); return {}; }
__attribute__((weak)) void Equipment::DecoUpgrade(bool) { NotBuilt("Equipment.DecoUpgrade"); }
__attribute__((weak)) void Equipment::DecoUpgrade(const UpgradeDeco&, bool) { NotBuilt("Equipment.DecoUpgrade"); }
// Three overloads share one label; they differ only in how the decoration and its place are given.
__attribute__((weak)) void Equipment::DecoUpgrade(int, const UpgradeDeco&, bool, bool) { NotBuilt("Equipment.DecoUpgrade"); }
// The index passed by reference stays unwritten, so a caller must give it a value beforehand if it
// reads it after false.
__attribute__((weak)) bool Equipment::HasEmptyDeco(int&) { NotBuilt("Equipment.HasEmptyDeco"); return {}; }
__attribute__((weak)) void Equipment::Describe(Fields&) { }
// A bound of 0 is below any positive level, so a comparison against it treats such an item as
// already at its limit.
__attribute__((weak)) int Equipment::LevelBound() const { NotBuilt("Equipment.LevelBound"); return {}; }
// False means that no ability counts as applying to any hero.
__attribute__((weak)) bool Equipment::AppliesTo(const AbilityScriptableObject&, const Ref<Hero>&) const { NotBuilt("Equipment.AppliesTo"); return {}; }
__attribute__((weak)) void Equipment::KeepConditionalBuffs(AbilityScriptableObject&) { NotBuilt("Equipment.KeepConditionalBuffs"); }
__attribute__((weak)) void Equipment::ApplySkin(const Ref<Hero>&) { NotBuilt("Equipment.ApplySkin"); }
__attribute__((weak)) bool EnumFromText(std::string_view, Equipment::Part&) { NotBuilt("EnumFromText"); return {}; }
__attribute__((weak)) bool EnumFromText(std::string_view, Equipment::Rare&) { NotBuilt("EnumFromText"); return {}; }
__attribute__((weak)) void EquipmentAbilityPoolItem::Describe(Fields&) { }
__attribute__((weak)) void EquipmentPotentialScriptableObject::Describe(Fields&) { }
// Drops its three arguments. Members get only the defaults from their declarations, and no call to
// NotBuilt marks that such an object was made.
__attribute__((weak)) EquipmentAbilityDrawData::EquipmentAbilityDrawData(int, int, const EquipmentAbilityPoolItem&) {}
// A null pointer here can't be told from a search that found nothing.
__attribute__((weak)) const EquipmentAbilityPoolItem* EquipmentAbilityDatabase::Find(int, int) const { NotBuilt("EquipmentAbilityDatabase.Find"); return {}; }
// A reference has to name an object that outlives the call, so an empty vector is kept in a
// function-local static. remove_cvref_t strips the const and the reference from the return type,
// which leaves a plain type that can be created. Every call returns the same vector.
__attribute__((weak)) const std::vector<EquipmentAbilityPoolItem>& EquipmentAbilityDatabase::Pool(int) const { NotBuilt("EquipmentAbilityDatabase.Pool"); static std::remove_cvref_t<const std::vector<EquipmentAbilityPoolItem>&> none{}; return none; }
__attribute__((weak)) int EquipmentAbilityDatabase::CommonPool(const EquipmentDataTree&) { NotBuilt("EquipmentAbilityDatabase.CommonPool"); return {}; }
// An empty list, so a loop over the abilities that can be drawn runs zero times.
__attribute__((weak)) std::vector<EquipmentAbilityDrawData> EquipmentAbilityDatabase::GetDrawAbilityList(const EquipmentDataTree&) const { NotBuilt("EquipmentAbilityDatabase.GetDrawAbilityList"); return {}; }
// Returned by value and default-made, so it's an object that can be used, but no random choice
// lies behind it.
__attribute__((weak)) UpgradeDeco EquipmentAbilityDatabase::RandomPickAbility(const EquipmentDataTree&) const { NotBuilt("EquipmentAbilityDatabase.RandomPickAbility"); return {}; }
// The equipment comes by reference and could be changed, but its decorations stay as they are.
__attribute__((weak)) void EquipmentAbilityDatabase::DecoInitCheck(Equipment&) { NotBuilt("EquipmentAbilityDatabase.DecoInitCheck"); }
__attribute__((weak)) void EquipmentAbilityDatabase::Describe(Fields&) { }
__attribute__((weak)) void EquipmentAbilityReplace::Describe(Fields&) { }
// An empty key still counts as a string, so a caller has to test for it before looking something
// up.
__attribute__((weak)) std::string VisualEquip::KeyFor(int) const { NotBuilt("VisualEquip.KeyFor"); return {}; }
__attribute__((weak)) void VisualEquip::Describe(Fields&) { }
__attribute__((weak)) void ForceSkins::Describe(Fields&) { }
// Ignores the ability, so an empty line results whether or not the pointer is null.
__attribute__((weak)) std::string EquipmentDataTree::AbilityDescription(const std::shared_ptr<AbilityScriptableObject>&, int, int) const { NotBuilt("EquipmentDataTree.AbilityDescription"); return {}; }
__attribute__((weak)) std::string EquipmentDataTree::AbilityDescription(int, int, int) const { NotBuilt("EquipmentDataTree.AbilityDescription"); return {}; }
// Takes the buff by non-const reference, yet leaves it unchanged.
__attribute__((weak)) std::string EquipmentDataTree::GetSingleBuffAbilityDescription(Buff&, BuffType, int, int, bool) const { NotBuilt("EquipmentDataTree.GetSingleBuffAbilityDescription"); return {}; }
__attribute__((weak)) std::string EquipmentDataTree::GetAbilityDescriptions(int, int) const { NotBuilt("EquipmentDataTree.GetAbilityDescriptions"); return {}; }
__attribute__((weak)) std::string EquipmentDataTree::GetBreakthroughAbilityList() const { NotBuilt("EquipmentDataTree.GetBreakthroughAbilityList"); return {}; }
__attribute__((weak)) bool EquipmentDataTree::IsHeroSkin(int) const { NotBuilt("EquipmentDataTree.IsHeroSkin"); return {}; }
// Skins are neither put on here nor taken off by ClearSkin below, so the pair leaves a hero's
// looks consistent.
__attribute__((weak)) void EquipmentDataTree::ApplySkin(const Ref<Hero>&) const { NotBuilt("EquipmentDataTree.ApplySkin"); }
__attribute__((weak)) void EquipmentDataTree::ClearSkin(const Ref<Hero>&) const { NotBuilt("EquipmentDataTree.ClearSkin"); }
__attribute__((weak)) void EquipmentDataTree::Describe(Fields&) { }
// False for every hero, whatever the equipment's own conditions are.
__attribute__((weak)) bool EquipmentDataTree::ShowsOn(const Ref<Hero>&) const { NotBuilt("EquipmentDataTree.ShowsOn"); return {}; }
__attribute__((weak)) void EquipmentDataTree::PutOn(const VisualEquip&, const Ref<Hero>&, const Ref<HeroEquipmentPos>&) const { NotBuilt("EquipmentDataTree.PutOn"); }
__attribute__((weak)) void EquipmentDataTree::TakeOff(const VisualEquip&, const Ref<Hero>&, const Ref<HeroEquipmentPos>&) const { NotBuilt("EquipmentDataTree.TakeOff"); }
__attribute__((weak)) void EquipmentDataTree::ApplyDummy(const std::string&, const Ref<Hero>&) const { NotBuilt("EquipmentDataTree.ApplyDummy"); }
__attribute__((weak)) void EquipmentDataTree::ApplyForceSkin(int) const { NotBuilt("EquipmentDataTree.ApplyForceSkin"); }
__attribute__((weak)) void EquipmentDataTree::ClearForceSkin() const { NotBuilt("EquipmentDataTree.ClearForceSkin"); }
// The vector of lines is an output; it keeps the lines it already had and gets no new ones.
__attribute__((weak)) void EquipmentDataTree::AddRarityLines(std::vector<std::string>&, int, int, int) const { NotBuilt("EquipmentDataTree.AddRarityLines"); }
__attribute__((weak)) void EquipmentDataTree::AddPoolLines(std::vector<std::string>&, int) const { NotBuilt("EquipmentDataTree.AddPoolLines"); }
__attribute__((weak)) int EquipmentSet::EquipmentBelongsSetPartID(const Equipment&) const { NotBuilt("EquipmentSet.EquipmentBelongsSetPartID"); return {}; }
// The overloads for an item and for a number both give 0, which is an ordinary int and no sign of
// failure.
__attribute__((weak)) int EquipmentSet::EquipmentBelongsSetPartID(int) const { NotBuilt("EquipmentSet.EquipmentBelongsSetPartID"); return {}; }
__attribute__((weak)) int EquipmentSet::GetSetEquippingIndex() const { NotBuilt("EquipmentSet.GetSetEquippingIndex"); return {}; }
// An empty list means that no set bonus is available, so there's nothing for a caller to apply.
__attribute__((weak)) std::vector<std::shared_ptr<AbilityScriptableObject>> EquipmentSet::GetAvailableSetAbilities() const { NotBuilt("EquipmentSet.GetAvailableSetAbilities"); return {}; }
__attribute__((weak)) std::string EquipmentSet::GetDescription(bool) const { NotBuilt("EquipmentSet.GetDescription"); return {}; }
__attribute__((weak)) void EquipmentSet::Describe(Fields&) { }
__attribute__((weak)) std::vector<std::shared_ptr<Equipment>> EquipmentSet::WornItems(const char*) { NotBuilt("EquipmentSet.WornItems"); return {}; }
__attribute__((weak)) std::string EquipmentSet::AbilityLine(int, int) const { NotBuilt("EquipmentSet.AbilityLine"); return {}; }
// Still describes the base component, so only DisplayPropertyTypes is lost when this version is
// used.
__attribute__((weak)) void HeroDisplayPropertyCalculator::Describe(Fields& f) { Component::Describe(f); }
// The same empty name that the ordinary version gives for a number outside its table.
__attribute__((weak)) std::string_view NameOf(FaceExpression) { NotBuilt("NameOf"); return {}; }
// Null is also what the ordinary version gives for a slot that isn't there.
// EquipmentSkillAutoAdder hands the result straight to SetParent.
__attribute__((weak)) Ref<Object> HeroEquipmentPos::GetEquipmentTransform(EquipPos) const { NotBuilt("HeroEquipmentPos.GetEquipmentTransform"); return {}; }
__attribute__((weak)) void HeroEquipmentPos::SetOriginalVisiable(EquipPos, bool) { NotBuilt("HeroEquipmentPos.SetOriginalVisiable"); }
// Returns null and leaves mat_copyFace unset, so a caller can't rely on getting a material back.
__attribute__((weak)) std::shared_ptr<Material> HeroEquipmentPos::SetFaceCopyMat() { NotBuilt("HeroEquipmentPos.SetFaceCopyMat"); return {}; }
__attribute__((weak)) void HeroEquipmentPos::DrawFaceSkin(int) { NotBuilt("HeroEquipmentPos.DrawFaceSkin"); }
// Has the same label as the overload that takes a face number, although this one would choose the
// face from the save.
__attribute__((weak)) void HeroEquipmentPos::DrawFaceSkin() { NotBuilt("HeroEquipmentPos.DrawFaceSkin"); }
__attribute__((weak)) void HeroEquipmentPos::ReleaseFace() { NotBuilt("HeroEquipmentPos.ReleaseFace"); }
// An engine hook that may run whenever a hero goes away, so it stays silent. The face methods here
// load nothing, which leaves nothing to release.
__attribute__((weak)) void HeroEquipmentPos::OnDestroy() {  }
__attribute__((weak)) void HeroEquipmentPos::Describe(Fields& f) { Component::Describe(f); }
// The picture is taken by value, so the reference handed over is let go when the call ends.
__attribute__((weak)) void HeroEquipmentPos::ShowFace(std::shared_ptr<Picture>) { NotBuilt("HeroEquipmentPos.ShowFace"); }
__attribute__((weak)) void SingleDropData::Describe(Fields&) { }
__attribute__((weak)) std::shared_ptr<MPStoreProduct> SingleDropDataWithType::ToMPStoreProduct() const { NotBuilt("SingleDropDataWithType.ToMPStoreProduct"); return {}; }
// An empty optional stands for no loot, so callers that test it before use go on as after a drop
// that gave nothing.
__attribute__((weak)) std::optional<LootData> LevelDropRateScriptableObject::RandomDropLoot(float, int, bool) { NotBuilt("LevelDropRateScriptableObject.RandomDropLoot"); return {}; }
__attribute__((weak)) std::shared_ptr<BundleContent> LevelDropRateScriptableObject::ExpeditionReward() const { NotBuilt("LevelDropRateScriptableObject.ExpeditionReward"); return {}; }
__attribute__((weak)) std::vector<SingleDropDataWithType> LevelDropRateScriptableObject::GetDropMinionAndEquipmentList() const { NotBuilt("LevelDropRateScriptableObject.GetDropMinionAndEquipmentList"); return {}; }
__attribute__((weak)) void LevelDropRateScriptableObject::Describe(Fields&) { }
__attribute__((weak)) std::optional<LootData> LevelDropRateScriptableObject::EquipmentLoot() const { NotBuilt("LevelDropRateScriptableObject.EquipmentLoot"); return {}; }
// Gives 0 as the result for every item, so two added items can't be told apart by it.
__attribute__((weak)) int PartyManager::AddEquipment(int, int, const std::string&, int, int) { NotBuilt("PartyManager.AddEquipment"); return {}; }
__attribute__((weak)) bool PartyManager::IsEquipmentNew(int, bool) { NotBuilt("PartyManager.IsEquipmentNew"); return {}; }
// False, and the card counts in the save don't change.
__attribute__((weak)) bool PartyManager::AddMinionCards(int, int) { NotBuilt("PartyManager.AddMinionCards"); return {}; }
__attribute__((weak)) void PartyManager::AddTimeLimitedMinion(int, const std::string&) { NotBuilt("PartyManager.AddTimeLimitedMinion"); }
__attribute__((weak)) void PartyManager::UnlockHero(int) { NotBuilt("PartyManager.UnlockHero"); }
// A level of 0 comes back for every unit, owned or not.
__attribute__((weak)) int PartyManager::GetUnitLevel(int, bool) const { NotBuilt("PartyManager.GetUnitLevel"); return {}; }
__attribute__((weak)) std::vector<std::shared_ptr<EquipmentDataTree>> PartyManager::GetHeroSkinList(Equipment::Part) const { NotBuilt("PartyManager.GetHeroSkinList"); return {}; }
__attribute__((weak)) void PartyManager::InitEquipmentBuff() { NotBuilt("PartyManager.InitEquipmentBuff"); }
// The overload with a list has the same label as the one without, so the two can't be told apart
// by it.
__attribute__((weak)) void PartyManager::InitEquipmentBuff(const std::vector<std::shared_ptr<Equipment>>&) { NotBuilt("PartyManager.InitEquipmentBuff"); }
__attribute__((weak)) void PartyManager::ReCalculateDisplayBuff() { NotBuilt("PartyManager.ReCalculateDisplayBuff"); }
// No party is built, so SpawnedHero isn't set by this call.
__attribute__((weak)) void PartyManager::InitPlayerSnake(bool) { NotBuilt("PartyManager.InitPlayerSnake"); }
__attribute__((weak)) void PartyManager::ReInitPlayerSnake() { NotBuilt("PartyManager.ReInitPlayerSnake"); }
__attribute__((weak)) void PartyManager::MovePlayersToNext() { NotBuilt("PartyManager.MovePlayersToNext"); }
__attribute__((weak)) void PartyManager::HidePlayers() { NotBuilt("PartyManager.HidePlayers"); }
__attribute__((weak)) void PartyManager::UnhidePlayers() { NotBuilt("PartyManager.UnhidePlayers"); }
// The callback never receives a minion. Work that a caller places in it, such as setting up the
// new member, is left undone without any error in the return value.
__attribute__((weak)) void PartyManager::AddMinion(int, const glm::vec3&, std::function<void(const Ref<Minion>&)>) { NotBuilt("PartyManager.AddMinion"); }
// An empty reference, so the summoner must check it before using the minion.
__attribute__((weak)) Ref<Minion> PartyManager::SummonMinion(const glm::vec3&, const Ref<Object>&, const Ref<Character>&) { NotBuilt("PartyManager.SummonMinion"); return {}; }
__attribute__((weak)) void PartyManager::AddIdleMinion(const Ref<Minion>&, int) { NotBuilt("PartyManager.AddIdleMinion"); }
__attribute__((weak)) void PartyManager::RemoveLivingMinions(const Ref<Character>&) { NotBuilt("PartyManager.RemoveLivingMinions"); }
__attribute__((weak)) void PartyManager::ClearCachedPrefabs() { NotBuilt("PartyManager.ClearCachedPrefabs"); }
// Does real work even here: other code reaches the party through this pointer, and DrawFaceSkin
// uses it without a null check. The last component created wins.
__attribute__((weak)) void PartyManager::OnCreate() { instance = this; }
// Keeps the base component's fields, while the party's own are left out.
__attribute__((weak)) void PartyManager::Describe(Fields& f) { Component::Describe(f); }
// co_return makes this a coroutine, so the compiler builds the Routine that is returned. The body
// ends without waiting for anything; whether it runs at the call or at the first resume is decided
// by Routine.
__attribute__((weak)) Routine PartyManager::SetPlayerPosition(Placement) { NotBuilt("PartyManager.SetPlayerPosition"); co_return; }
__attribute__((weak)) Routine PartyManager::SpawnLeader(Placement) { NotBuilt("PartyManager.SpawnLeader"); co_return; }
__attribute__((weak)) Routine PartyManager::EnterNextSubLevel() { NotBuilt("PartyManager.EnterNextSubLevel"); co_return; }
__attribute__((weak)) Routine PartyManager::ResumeRun() { NotBuilt("PartyManager.ResumeRun"); co_return; }
// Finishes without adding minions, so a routine that waits for this one simply goes on to its next
// step.
__attribute__((weak)) Routine PartyManager::BringMinions() { NotBuilt("PartyManager.BringMinions"); co_return; }
__attribute__((weak)) void PartyManager::ReviveParty() { NotBuilt("PartyManager.ReviveParty"); }
__attribute__((weak)) void PartyManager::PrepareLeader(Placement) { NotBuilt("PartyManager.PrepareLeader"); }
__attribute__((weak)) void PartyManager::ClearParty(Placement) { NotBuilt("PartyManager.ClearParty"); }
__attribute__((weak)) void PartyManager::RestorePartyState() { NotBuilt("PartyManager.RestorePartyState"); }
// Takes the callback by const reference and doesn't call it, just as in AddMinion.
__attribute__((weak)) void PartyManager::AddMinionFollowUp(const Ref<Object>&, int, const glm::vec3&, const std::function<void(const Ref<Minion>&)>&) { NotBuilt("PartyManager.AddMinionFollowUp"); }
__attribute__((weak)) void PartyManager::BuildLists() { NotBuilt("PartyManager.BuildLists"); }
__attribute__((weak)) void PartyManager::AddItemToScreen(const std::shared_ptr<Equipment>&) { NotBuilt("PartyManager.AddItemToScreen"); }
__attribute__((weak)) void PartyManager::RevealMinion(int) { NotBuilt("PartyManager.RevealMinion"); }
__attribute__((weak)) void PartyManager::InitWornItems(const std::vector<std::shared_ptr<Equipment>>&, bool) { NotBuilt("PartyManager.InitWornItems"); }
// Saved looks aren't put on any hero, and nothing tells the caller so.
__attribute__((weak)) void PartyManager::ApplySkins() { NotBuilt("PartyManager.ApplySkins"); }
__attribute__((weak)) void PartyManager::RecalculateSpawnedHero() { NotBuilt("PartyManager.RecalculateSpawnedHero"); }
// Neither of the two buffs is changed, although both are passed by non-const reference.
__attribute__((weak)) void PartyManager::AddToPanel(Buff&, Buff&, float) { NotBuilt("PartyManager.AddToPanel"); }
// Sets no timers and doesn't size the redeem records as the ordinary constructor does; only the
// defaults from the declarations apply.
__attribute__((weak)) PlayerSaveData::PlayerSaveData() {}
// The returned reference names one static object shared by all saves. What a caller writes into it
// stays there for later calls and never reaches the save.
__attribute__((weak)) PlayerSaveData::Equippings& PlayerSaveData::GetCurrEquippings() { NotBuilt("PlayerSaveData.GetCurrEquippings"); static std::remove_cvref_t<PlayerSaveData::Equippings&> none{}; return none; }
__attribute__((weak)) PlayerSaveData::Equippings PlayerSaveData::TryGetEquippings(int) const { NotBuilt("PlayerSaveData.TryGetEquippings"); return {}; }
// Doesn't check the position, so one that the ordinary version would refuse with an exception
// passes quietly here.
__attribute__((weak)) void PlayerSaveData::SetCurrEquipping(int, int) { NotBuilt("PlayerSaveData.SetCurrEquipping"); }
// 0 is also the ordinary answer for a hero without settings, and leads DrawFaceSkin to the default
// face.
__attribute__((weak)) int PlayerSaveData::SkinAt(int, int) const { NotBuilt("PlayerSaveData.SkinAt"); return {}; }
__attribute__((weak)) void PlayerSaveData::SetEquipmentSkin(int, int) { NotBuilt("PlayerSaveData.SetEquipmentSkin"); }
__attribute__((weak)) void PlayerSaveData::SetFaceSkin(int) { NotBuilt("PlayerSaveData.SetFaceSkin"); }
__attribute__((weak)) bool PlayerSaveData::EquipmentWithForceSkin(int, int) { NotBuilt("PlayerSaveData.EquipmentWithForceSkin"); return {}; }
// False, so the player never counts as being at the top level.
__attribute__((weak)) bool PlayerSaveData::IsPlayerMaxLevel() const { NotBuilt("PlayerSaveData.IsPlayerMaxLevel"); return {}; }
__attribute__((weak)) std::string PlayerSaveData::GetDefaultName() { NotBuilt("PlayerSaveData.GetDefaultName"); return {}; }
// 0 is the number of the first act, so every level seems to belong to it.
__attribute__((weak)) int PlayerSaveData::LevelToAct(int) { NotBuilt("PlayerSaveData.LevelToAct"); return {}; }
// Stays at 0 however often AddDrawCount is called, since that one counts nothing here either.
__attribute__((weak)) int PlayerSaveData::GetDrawCount(const LuckyDrawData&) const { NotBuilt("PlayerSaveData.GetDrawCount"); return {}; }
__attribute__((weak)) void PlayerSaveData::AddDrawCount(const LuckyDrawData&) { NotBuilt("PlayerSaveData.AddDrawCount"); }
// Returns null, where the ordinary version either returns a save or throws. A caller that counts
// only on the exception would go on with a null pointer.
__attribute__((weak)) std::shared_ptr<PlayerSaveData> PlayerSaveData::Read(std::string_view) { NotBuilt("PlayerSaveData.Read"); return {}; }
// With no fields listed, reading or writing through Fields has nothing to work on.
__attribute__((weak)) void PlayerSaveData::Describe(Fields&) { }
__attribute__((weak)) bool PlayerSaveData::IsKeptLook(int, int, int) const { NotBuilt("PlayerSaveData.IsKeptLook"); return {}; }
__attribute__((weak)) void PlayerSaveData::TakeOffLook(const Ref<Hero>&, int, int) { NotBuilt("PlayerSaveData.TakeOffLook"); }
__attribute__((weak)) void PlayerSaveData::PutOnLook(const Ref<Hero>&, int, int) { NotBuilt("PlayerSaveData.PutOnLook"); }
__attribute__((weak)) int PlayerSaveData::WornDefinition(int, int) const { NotBuilt("PlayerSaveData.WornDefinition"); return {}; }
__attribute__((weak)) void PlayerSaveData::SaveSkinSetting() { NotBuilt("PlayerSaveData.SaveSkinSetting"); }
__attribute__((weak)) void GemsSpendRecord::Describe(Fields&) { }
// Nothing is stored, and the void return gives the caller no hint of it.
__attribute__((weak)) void PlayerSaveDataManager::SaveData(bool) { NotBuilt("PlayerSaveDataManager.SaveData"); }
__attribute__((weak)) void PlayerSaveDataManager::LoadAllData() { NotBuilt("PlayerSaveDataManager.LoadAllData"); }
__attribute__((weak)) void PlayerSaveDataManager::ReInit() { NotBuilt("PlayerSaveDataManager.ReInit"); }
__attribute__((weak)) void PlayerSaveDataManager::SaveUsingMinionList() { NotBuilt("PlayerSaveDataManager.SaveUsingMinionList"); }
__attribute__((weak)) void PlayerSaveDataManager::SaveMinionCardCount() { NotBuilt("PlayerSaveDataManager.SaveMinionCardCount"); }
__attribute__((weak)) void PlayerSaveDataManager::SaveUpgrade() { NotBuilt("PlayerSaveDataManager.SaveUpgrade"); }
__attribute__((weak)) void PlayerSaveDataManager::UpdateDataFromOldVersion() { NotBuilt("PlayerSaveDataManager.UpdateDataFromOldVersion"); }
// The balance in the save stays as it was; the same holds for gems, upgrade items and enhancement
// stones below.
__attribute__((weak)) void PlayerSaveDataManager::UpdateCoin(std::int64_t, bool) { NotBuilt("PlayerSaveDataManager.UpdateCoin"); }
__attribute__((weak)) void PlayerSaveDataManager::UpdateGem(std::int64_t, bool) { NotBuilt("PlayerSaveDataManager.UpdateGem"); }
__attribute__((weak)) void PlayerSaveDataManager::UpdateMinionUpgradeItem(std::int64_t, int, bool) { NotBuilt("PlayerSaveDataManager.UpdateMinionUpgradeItem"); }
__attribute__((weak)) void PlayerSaveDataManager::UpdateEnhancementStone(int, bool) { NotBuilt("PlayerSaveDataManager.UpdateEnhancementStone"); }
// With a maximum of 0, any stamina at all counts as full in a comparison.
__attribute__((weak)) int PlayerSaveDataManager::MaxStamina() { NotBuilt("PlayerSaveDataManager.MaxStamina"); return {}; }
__attribute__((weak)) void PlayerSaveDataManager::GainStamina(int) { NotBuilt("PlayerSaveDataManager.GainStamina"); }
__attribute__((weak)) void PlayerSaveDataManager::SpendStamina() { NotBuilt("PlayerSaveDataManager.SpendStamina"); }
__attribute__((weak)) int PlayerSaveDataManager::PlayerRequiredExp(int) { NotBuilt("PlayerSaveDataManager.PlayerRequiredExp"); return {}; }
// The form without an argument shares its label with the one above, and both give 0 as the
// requirement.
__attribute__((weak)) int PlayerSaveDataManager::PlayerRequiredExp() { NotBuilt("PlayerSaveDataManager.PlayerRequiredExp"); return {}; }
// The flag passed by reference isn't written, so a caller has to set it to false itself before
// reading it.
__attribute__((weak)) void PlayerSaveDataManager::GainPlayerExp(int, bool&) { NotBuilt("PlayerSaveDataManager.GainPlayerExp"); }
__attribute__((weak)) void PlayerSaveDataManager::GainPlayerExp(int) { NotBuilt("PlayerSaveDataManager.GainPlayerExp"); }
__attribute__((weak)) int PlayerSaveDataManager::UpdateNewLevel(int) const { NotBuilt("PlayerSaveDataManager.UpdateNewLevel"); return {}; }
__attribute__((weak)) int PlayerSaveDataManager::GetCurrHeroID() const { NotBuilt("PlayerSaveDataManager.GetCurrHeroID"); return {}; }
// False for each hero, and the save's list of heroes doesn't change.
__attribute__((weak)) bool PlayerSaveDataManager::UnlockHero(int) { NotBuilt("PlayerSaveDataManager.UnlockHero"); return {}; }
__attribute__((weak)) void PlayerSaveDataManager::ClearLevel(bool) { NotBuilt("PlayerSaveDataManager.ClearLevel"); }
__attribute__((weak)) void PlayerSaveDataManager::UpdateTagEnemyKillCounts(const std::vector<int>&) { NotBuilt("PlayerSaveDataManager.UpdateTagEnemyKillCounts"); }
__attribute__((weak)) void PlayerSaveDataManager::SaveFinshGameData(bool) { NotBuilt("PlayerSaveDataManager.SaveFinshGameData"); }
// No event points are added or saved, and 0 is reported as the amount.
__attribute__((weak)) int PlayerSaveDataManager::GetAndSaveEventMP(bool, const std::string&, int) { NotBuilt("PlayerSaveDataManager.GetAndSaveEventMP"); return {}; }
// False means that the limit isn't reached, which agrees with the count of 0 from
// GetBundleBoughtCount below.
__attribute__((weak)) bool PlayerSaveDataManager::CheckBundleReachBoughtLimit(ProductKey, const std::string&) const { NotBuilt("PlayerSaveDataManager.CheckBundleReachBoughtLimit"); return {}; }
__attribute__((weak)) int PlayerSaveDataManager::GetBundleBoughtCount(ProductKey, const std::string&) const { NotBuilt("PlayerSaveDataManager.GetBundleBoughtCount"); return {}; }
__attribute__((weak)) std::string PlayerSaveDataManager::GetIAPProductKeyString(ProductKey, const std::string&) const { NotBuilt("PlayerSaveDataManager.GetIAPProductKeyString"); return {}; }
// The purchase isn't recorded, so a later count doesn't include it.
__attribute__((weak)) void PlayerSaveDataManager::SetBundleBought(ProductKey, const std::string&) { NotBuilt("PlayerSaveDataManager.SetBundleBought"); }
__attribute__((weak)) void PlayerSaveDataManager::DeleteExpiredExpeditions(bool) { NotBuilt("PlayerSaveDataManager.DeleteExpiredExpeditions"); }
// An empty double is 0.0, which reads as an expedition with no time left.
__attribute__((weak)) double PlayerSaveDataManager::MinExpeditionTime() { NotBuilt("PlayerSaveDataManager.MinExpeditionTime"); return {}; }
__attribute__((weak)) void PlayerSaveDataManager::DebugExpedition() { NotBuilt("PlayerSaveDataManager.DebugExpedition"); }
__attribute__((weak)) int PlayerSaveDataManager::GetGiftCount() const { NotBuilt("PlayerSaveDataManager.GetGiftCount"); return {}; }
__attribute__((weak)) void PlayerSaveDataManager::ShowEditProfilePopUp() { NotBuilt("PlayerSaveDataManager.ShowEditProfilePopUp"); }
// Every number gives the same empty text, so a label filled from it shows nothing.
__attribute__((weak)) std::string PlayerSaveDataManager::LongToShortString(std::int64_t) { NotBuilt("PlayerSaveDataManager.LongToShortString"); return {}; }
__attribute__((weak)) std::string PlayerSaveDataManager::FormatTimeSpan(TimeSpan) { NotBuilt("PlayerSaveDataManager.FormatTimeSpan"); return {}; }
// Sets the pointer that IsPlayerMaxLevel tests. That check then passes and playerRequiredExp is
// read from this object, so the object has to outlive such calls.
__attribute__((weak)) void PlayerSaveDataManager::OnCreate() { instance = this; }
// Pausing, changing focus and quitting belong to ordinary running, so these hooks do nothing and
// don't call NotBuilt.
__attribute__((weak)) void PlayerSaveDataManager::OnPause(bool) {  }
__attribute__((weak)) void PlayerSaveDataManager::OnFocus(bool) {  }
__attribute__((weak)) void PlayerSaveDataManager::OnQuit() {  }
// Ends without any delay and without saving, so it mustn't be counted on to bring data to storage.
__attribute__((weak)) Routine PlayerSaveDataManager::SaveDataDelay() { NotBuilt("PlayerSaveDataManager.SaveDataDelay"); co_return; }
__attribute__((weak)) void PlayerSaveDataManager::Write() { NotBuilt("PlayerSaveDataManager.Write"); }
__attribute__((weak)) void PlayerSaveDataManager::WriteBeforeLeaving() { NotBuilt("PlayerSaveDataManager.WriteBeforeLeaving"); }
// The string passed by reference keeps its content, so nothing is handed back through it.
__attribute__((weak)) void PlayerSaveDataManager::LoadFirstTime(std::string&) { NotBuilt("PlayerSaveDataManager.LoadFirstTime"); }
__attribute__((weak)) void PlayerSaveDataManager::ConvertOldLevels() { NotBuilt("PlayerSaveDataManager.ConvertOldLevels"); }
__attribute__((weak)) void PlayerSaveDataManager::MoveOldEventTokens() { NotBuilt("PlayerSaveDataManager.MoveOldEventTokens"); }
__attribute__((weak)) void PlayerSaveDataManager::SeeLatestLevel() { NotBuilt("PlayerSaveDataManager.SeeLatestLevel"); }
__attribute__((weak)) void PlayerSaveDataManager::LevelUp() { NotBuilt("PlayerSaveDataManager.LevelUp"); }
__attribute__((weak)) void PlayerSaveDataManager::RefillStamina() { NotBuilt("PlayerSaveDataManager.RefillStamina"); }
// The level number is an in-out argument and comes back unchanged.
__attribute__((weak)) void PlayerSaveDataManager::RecordMainLevel(int&) { NotBuilt("PlayerSaveDataManager.RecordMainLevel"); }
__attribute__((weak)) void PlayerSaveDataManager::RecordWorldEndCatchUp() { NotBuilt("PlayerSaveDataManager.RecordWorldEndCatchUp"); }
__attribute__((weak)) void PlayerSaveDataManager::RecordMapName() { NotBuilt("PlayerSaveDataManager.RecordMapName"); }
__attribute__((weak)) void PlayerSaveDataManager::RecordDescendedLevel() { NotBuilt("PlayerSaveDataManager.RecordDescendedLevel"); }
__attribute__((weak)) int PlayerSaveDataManager::RunLevelNumber() const { NotBuilt("PlayerSaveDataManager.RunLevelNumber"); return {}; }
// Gives 0 whichever way the flag is set.
__attribute__((weak)) int PlayerSaveDataManager::EventTokens(bool) const { NotBuilt("PlayerSaveDataManager.EventTokens"); return {}; }
// A growth factor of 0 turns every product it enters into 0, so it doesn't act as a neutral 1.
__attribute__((weak)) float UpgradeManager::Growth(int, float) { NotBuilt("UpgradeManager.Growth"); return {}; }
// Ignores the hero data and the levels, so each hero has 0 here and a comparison between two
// heroes finds them equal.
__attribute__((weak)) float UpgradeManager::CalculateHeroHP(HeroScriptData&, int, int, bool, bool) { NotBuilt("UpgradeManager.CalculateHeroHP"); return {}; }
__attribute__((weak)) float UpgradeManager::CalculateHeroAttack(HeroScriptData&, int, int, bool, bool) { NotBuilt("UpgradeManager.CalculateHeroAttack"); return {}; }
__attribute__((weak)) float UpgradeManager::CalculateHeroArmour(HeroScriptData&, int, int) { NotBuilt("UpgradeManager.CalculateHeroArmour"); return {}; }
// An empty text and not "0", so a display shows a blank instead of a number.
__attribute__((weak)) std::string UpgradeManager::GetHeroHPUpgradeString(HeroScriptData&, int, int) { NotBuilt("UpgradeManager.GetHeroHPUpgradeString"); return {}; }
__attribute__((weak)) std::string UpgradeManager::GetHeroAttackUpgradeString(HeroScriptData&, int, int) { NotBuilt("UpgradeManager.GetHeroAttackUpgradeString"); return {}; }
__attribute__((weak)) std::string UpgradeManager::GetHeroHPEquipmentString(HeroScriptData&, int) { NotBuilt("UpgradeManager.GetHeroHPEquipmentString"); return {}; }
__attribute__((weak)) std::string UpgradeManager::GetHeroAttackEquipmentString(HeroScriptData&, int) { NotBuilt("UpgradeManager.GetHeroAttackEquipmentString"); return {}; }
__attribute__((weak)) std::string UpgradeManager::GetHeroDefenseUpgradeString(HeroScriptData&, int) { NotBuilt("UpgradeManager.GetHeroDefenseUpgradeString"); return {}; }
__attribute__((weak)) std::string UpgradeManager::GetHeroDefenseDataString(HeroScriptData&, int) { NotBuilt("UpgradeManager.GetHeroDefenseDataString"); return {}; }
// Like the other two cost methods below, gives a 64-bit 0, which any balance from 0 up can cover.
__attribute__((weak)) std::int64_t UpgradeManager::UpgradeCost(const HeroScriptData&, int) { NotBuilt("UpgradeManager.UpgradeCost"); return {}; }
__attribute__((weak)) std::int64_t UpgradeManager::HeroLevelUpCost(int) { NotBuilt("UpgradeManager.HeroLevelUpCost"); return {}; }
__attribute__((weak)) std::int64_t UpgradeManager::HeroLevelUpCostByLevel(int) { NotBuilt("UpgradeManager.HeroLevelUpCostByLevel"); return {}; }
// The same 0 for every rarity, so no minion level above 0 lies within the limit.
__attribute__((weak)) int UpgradeManager::MinionMaxLevel(CharacterRarity) { NotBuilt("UpgradeManager.MinionMaxLevel"); return {}; }
__attribute__((weak)) int UpgradeManager::UpgradeBaseCards(const HeroScriptData&, int) { NotBuilt("UpgradeManager.UpgradeBaseCards"); return {}; }
// A time of 0 means no wait at all, whatever the level and the factor passed in.
__attribute__((weak)) float UpgradeManager::MinionReliveTimeCalculate(int, float) { NotBuilt("UpgradeManager.MinionReliveTimeCalculate"); return {}; }

} // namespace game

#include "game/combat/Buff.h"
namespace game {
// Buff.h is included just above because a member can only be defined once its class is complete;
// the code before it names Buff only as a reference parameter. A returned 0 adds nothing to a sum
// of ability values.
__attribute__((weak)) float Buff::GetMinionAbilityValue(const MinionPassive&) { NotBuilt("Buff.GetMinionAbilityValue"); return 0; }
} // namespace game
