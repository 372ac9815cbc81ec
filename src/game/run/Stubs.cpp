#include "game/NotBuilt.h"
#include "game/run/CameraController.h"
#include "game/run/GameEndViewController.h"
#include "game/run/LevelManager.h"
#include "game/run/LootCard.h"
#include "game/run/MapData.h"
#include "game/run/MapItem.h"
#include "game/run/MapLevelSetting.h"
#include "game/run/MapManager.h"
#include "game/run/QuestManager.h"
#include "game/run/Room.h"
#include "game/run/Trap.h"

namespace game {

void CameraController::ResetPosition() { NotBuilt("CameraController.ResetPosition"); }
void CameraController::Shake(float, float) { NotBuilt("CameraController.Shake"); }
void CameraController::SetZoomOutEffect(bool, float) { NotBuilt("CameraController.SetZoomOutEffect"); }
void CameraController::Fade() { NotBuilt("CameraController.Fade"); }
void CameraController::OnCreate() { instance = this; }
void CameraController::Describe(Fields& f) { Component::Describe(f); }
bool GameEndViewController::CheckCanOpenNextCard() const { NotBuilt("GameEndViewController.CheckCanOpenNextCard"); return {}; }
void GameEndViewController::OpenNextCard() { NotBuilt("GameEndViewController.OpenNextCard"); }
void GameEndViewController::AddEventToken(int, bool) { NotBuilt("GameEndViewController.AddEventToken"); }
void GameEndViewController::SwitchButton(ButtonType, int) { NotBuilt("GameEndViewController.SwitchButton"); }
void PlayerReliveCountDownView::StopPlayerReliveCountDown(bool) { NotBuilt("PlayerReliveCountDownView.StopPlayerReliveCountDown"); }
void PlayerReliveCountDownView::RestartReliveCountDown() { NotBuilt("PlayerReliveCountDownView.RestartReliveCountDown"); }
void PlayerReliveCountDownView::CloseGemPopup() { NotBuilt("PlayerReliveCountDownView.CloseGemPopup"); }
void LevelManager::DisplayAbilitySelectView(bool) { NotBuilt("LevelManager.DisplayAbilitySelectView"); }
void LevelManager::SelectAbility(const std::shared_ptr<AbilityScriptableObject>&) { NotBuilt("LevelManager.SelectAbility"); }
void LevelManager::RerollAbility() { NotBuilt("LevelManager.RerollAbility"); }
void LevelManager::InitAbilityPool(int) { NotBuilt("LevelManager.InitAbilityPool"); }
void LevelManager::ReApplyHeroAbilities() { NotBuilt("LevelManager.ReApplyHeroAbilities"); }
void LevelManager::LoadRestartGameAbilities(bool) { NotBuilt("LevelManager.LoadRestartGameAbilities"); }
void LevelManager::RemoveMuiltSkill(const std::shared_ptr<AbilityScriptableObject>&) { NotBuilt("LevelManager.RemoveMuiltSkill"); }
int LevelManager::GetHellAbailityIndex(bool) { NotBuilt("LevelManager.GetHellAbailityIndex"); return {}; }
void LevelManager::LoadLevel(int, int, bool) { NotBuilt("LevelManager.LoadLevel"); }
Routine LevelManager::MoveNextLevel() { NotBuilt("LevelManager.MoveNextLevel"); co_return; }
void LevelManager::LevelClear() { NotBuilt("LevelManager.LevelClear"); }
void LevelManager::RecalculateCurrDropRateData(float) { NotBuilt("LevelManager.RecalculateCurrDropRateData"); }
bool LevelManager::CheckTreasureMonsterAvailable(float, bool) { NotBuilt("LevelManager.CheckTreasureMonsterAvailable"); return {}; }
void LevelManager::OnCreate() { instance = this; }
void LevelManager::Describe(Fields& f) { Component::Describe(f); }
void LootCard::Init(const LootData&) { NotBuilt("LootCard.Init"); }
void MapData::ClearMap() { NotBuilt("MapData.ClearMap"); }
void MapData::AddExtraLight(const Ref<Object>&) { NotBuilt("MapData.AddExtraLight"); }
void MapData::Describe(Fields& f) { Component::Describe(f); }
void MapItem::Init() { NotBuilt("MapItem.Init"); }
bool MapItem::CheckEat(const Ref<Hero>&) { NotBuilt("MapItem.CheckEat"); return {}; }
void MapItem::EatenByHero() { NotBuilt("MapItem.EatenByHero"); }
void MapItem::SetReady() { NotBuilt("MapItem.SetReady"); }
void MapItem::Describe(Fields& f) { Component::Describe(f); }
void CoinItem::Init(std::int64_t) { NotBuilt("CoinItem.Init"); }
void CoinItem::Describe(Fields& f) { Component::Describe(f); }
void Loot::Init(const LootData&) { NotBuilt("Loot.Init"); }
void PotionItem::ApplyEffectToCharacter(const Ref<Character>&) { NotBuilt("PotionItem.ApplyEffectToCharacter"); }
void PotionItem::Describe(Fields& f) { Component::Describe(f); }
void PassivePotionItem::ApplyEffectToCharacter(const Ref<Character>&) { NotBuilt("PassivePotionItem.ApplyEffectToCharacter"); }
void PassivePotionItem::Describe(Fields& f) { Component::Describe(f); }
void MapLevelSetting::LevelInfos::Describe(Fields&) { }
void MapLevelSetting::Init() { NotBuilt("MapLevelSetting.Init"); }
void MapLevelSetting::DescendedLevelHandle(const DescendedLevels&) { NotBuilt("MapLevelSetting.DescendedLevelHandle"); }
void MapLevelSetting::CheckRestartData() { NotBuilt("MapLevelSetting.CheckRestartData"); }
void MapLevelSetting::RestartWaitForRaidBossDataFinishHandle() { NotBuilt("MapLevelSetting.RestartWaitForRaidBossDataFinishHandle"); }
void MapLevelSetting::InitRaidBossLevel(const std::shared_ptr<RaidBossEvent>&) { NotBuilt("MapLevelSetting.InitRaidBossLevel"); }
void MapLevelSetting::UnlockDungeon(const std::shared_ptr<LimitEventBase>&) { NotBuilt("MapLevelSetting.UnlockDungeon"); }
void MapLevelSetting::CheckDescendedLevelsTime() { NotBuilt("MapLevelSetting.CheckDescendedLevelsTime"); }
glm::ivec2 MapLevelSetting::GetLevelFromInt(int) { NotBuilt("MapLevelSetting.GetLevelFromInt"); return {}; }
bool MapLevelSetting::IsLevelMaxLevel(int) { NotBuilt("MapLevelSetting.IsLevelMaxLevel"); return {}; }
int MapLevelSetting::GetDisplayMaxLevelLandmark() { NotBuilt("MapLevelSetting.GetDisplayMaxLevelLandmark"); return {}; }
int MapLevelSetting::CurrLevelMaxCount(bool, int) const { NotBuilt("MapLevelSetting.CurrLevelMaxCount"); return {}; }
const LevelReward& MapLevelSetting::GetLevelReward(int) const { NotBuilt("MapLevelSetting.GetLevelReward"); static std::remove_cvref_t<const LevelReward&> none{}; return none; }
MapLevelSetting::GameMode MapLevelSetting::GetDisplayingGameMode() const { NotBuilt("MapLevelSetting.GetDisplayingGameMode"); return {}; }
std::shared_ptr<LevelInfoData> MapLevelSetting::LevelData(GameMode, int) const { NotBuilt("MapLevelSetting.LevelData"); return {}; }
void MapLevelSetting::OnCreate() { instance = this; }
void MapLevelSetting::Describe(Fields& f) { Component::Describe(f); }
void MapLevelSetting::UseRestartData() { NotBuilt("MapLevelSetting.UseRestartData"); }
void MapLevelSetting::FinishStartUp() { NotBuilt("MapLevelSetting.FinishStartUp"); }
int MapLevelSetting::DisplayedProgress() const { NotBuilt("MapLevelSetting.DisplayedProgress"); return {}; }
Routine MapLevelSetting::CheckNearestDescendedEnd() { NotBuilt("MapLevelSetting.CheckNearestDescendedEnd"); co_return; }
void MapLevelSetting::LoadDescendedLevel(const std::string&) { NotBuilt("MapLevelSetting.LoadDescendedLevel"); }
void MapLevelSetting::DescendedLevelLoaded(const std::string&, bool) { NotBuilt("MapLevelSetting.DescendedLevelLoaded"); }
void MapManager::InitMap(int) { NotBuilt("MapManager.InitMap"); }
void MapManager::MapLoadFinishHandle() { NotBuilt("MapManager.MapLoadFinishHandle"); }
void MapManager::MoveHeroToTeleportPoint(bool, bool) { NotBuilt("MapManager.MoveHeroToTeleportPoint"); }
std::string MapManager::CurrMapName() { NotBuilt("MapManager.CurrMapName"); return {}; }
void MapManager::OnCreate() { instance = this; }
void MapManager::Describe(Fields& f) { Component::Describe(f); }
void QuestManager::AddKillCount(const Ref<Enemy>&) { NotBuilt("QuestManager.AddKillCount"); }
bool QuestManager::CheckLevelFixedDrop() { NotBuilt("QuestManager.CheckLevelFixedDrop"); return {}; }
void QuestManager::AddInGameCoin(std::int64_t) { NotBuilt("QuestManager.AddInGameCoin"); }
void QuestManager::AddDroppedLoot(const LootData&) { NotBuilt("QuestManager.AddDroppedLoot"); }
void QuestManager::EatAllCoin() { NotBuilt("QuestManager.EatAllCoin"); }
void QuestManager::EatAllCoinImmediately() { NotBuilt("QuestManager.EatAllCoinImmediately"); }
void QuestManager::DoubleBonusCount() { NotBuilt("QuestManager.DoubleBonusCount"); }
void QuestManager::SaveInGameCoin(int, bool) { NotBuilt("QuestManager.SaveInGameCoin"); }
void QuestManager::UpdateGameEndExp() { NotBuilt("QuestManager.UpdateGameEndExp"); }
void QuestManager::InitBoss(const Ref<Boss>&, bool) { NotBuilt("QuestManager.InitBoss"); }
void QuestManager::SetUpBossCursor(const Ref<Enemy>&) { NotBuilt("QuestManager.SetUpBossCursor"); }
void QuestManager::ClearBossCursors(const Ref<Enemy>&, bool) { NotBuilt("QuestManager.ClearBossCursors"); }
float QuestManager::CurrentBossHPBarAmount() const { NotBuilt("QuestManager.CurrentBossHPBarAmount"); return {}; }
void QuestManager::BossHealHandle() { NotBuilt("QuestManager.BossHealHandle"); }
void QuestManager::BossRecoverHPAnim() { NotBuilt("QuestManager.BossRecoverHPAnim"); }
void QuestManager::DisplayBossBuff(const std::shared_ptr<Buff>&, float) { NotBuilt("QuestManager.DisplayBossBuff"); }
void QuestManager::RemoveBossBuff(const std::shared_ptr<Buff>&) { NotBuilt("QuestManager.RemoveBossBuff"); }
void QuestManager::StartRecordBossFightData(const Ref<Boss>&) { NotBuilt("QuestManager.StartRecordBossFightData"); }
void QuestManager::HideFlagRoomNotice() { NotBuilt("QuestManager.HideFlagRoomNotice"); }
void QuestManager::MinionWaitRelive(int) { NotBuilt("QuestManager.MinionWaitRelive"); }
void QuestManager::ClearMinionReliveCountDown() { NotBuilt("QuestManager.ClearMinionReliveCountDown"); }
void QuestManager::PlayerFullHeal() { NotBuilt("QuestManager.PlayerFullHeal"); }
void QuestManager::UpdatePartyHP(bool) { NotBuilt("QuestManager.UpdatePartyHP"); }
void QuestManager::ShowRelivePopUp() { NotBuilt("QuestManager.ShowRelivePopUp"); }
void QuestManager::PlayerRelive() { NotBuilt("QuestManager.PlayerRelive"); }
void QuestManager::PlayerReliveCore() { NotBuilt("QuestManager.PlayerReliveCore"); }
void QuestManager::SetUpLoseRestartData() { NotBuilt("QuestManager.SetUpLoseRestartData"); }
void QuestManager::UpdateRaidBossHPRestartData(std::int64_t) { NotBuilt("QuestManager.UpdateRaidBossHPRestartData"); }
void QuestManager::GameEndMenuDisplay(bool) { NotBuilt("QuestManager.GameEndMenuDisplay"); }
void QuestManager::GamePause(bool) { NotBuilt("QuestManager.GamePause"); }
void QuestManager::BackToTitle() { NotBuilt("QuestManager.BackToTitle"); }
void QuestManager::ShowTreasureWheel(const std::string&) { NotBuilt("QuestManager.ShowTreasureWheel"); }
void QuestManager::OnCreate() { instance = this; }
void QuestManager::Describe(Fields& f) { Component::Describe(f); }
void Room::Init() { NotBuilt("Room.Init"); }
void Room::TriggerRoom() { NotBuilt("Room.TriggerRoom"); }
void Room::CheckRoomClear() { NotBuilt("Room.CheckRoomClear"); }
void Room::RoomClear() { NotBuilt("Room.RoomClear"); }
void Trap::ApplyingPassivesList(std::vector<std::shared_ptr<AdditionalPassiveSkill>>&, const Ref<Character>&) { NotBuilt("Trap.ApplyingPassivesList"); }
void Trap::Describe(Fields& f) { Component::Describe(f); }

} // namespace game
