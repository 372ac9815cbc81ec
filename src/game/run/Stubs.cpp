#include "game/NotBuilt.h"
#include "game/run/ending/GameEndViewController.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/items/MapItem.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/run/traps/Trap.h"

namespace game {

bool GameEndViewController::CheckCanOpenNextCard() const {
    NotBuilt("GameEndViewController.CheckCanOpenNextCard");
    return {};
}
void GameEndViewController::OpenNextCard() { NotBuilt("GameEndViewController.OpenNextCard"); }
void GameEndViewController::AddEventToken(int, bool) { NotBuilt("GameEndViewController.AddEventToken"); }
void GameEndViewController::SwitchButton(ButtonType, int) { NotBuilt("GameEndViewController.SwitchButton"); }
void PlayerReliveCountDownView::StopPlayerReliveCountDown(bool) { NotBuilt("PlayerReliveCountDownView.StopPlayerReliveCountDown"); }
void PlayerReliveCountDownView::RestartReliveCountDown() { NotBuilt("PlayerReliveCountDownView.RestartReliveCountDown"); }
void PlayerReliveCountDownView::CloseGemPopup() { NotBuilt("PlayerReliveCountDownView.CloseGemPopup"); }
void LevelManager::RerollAbility() { NotBuilt("LevelManager.RerollAbility"); }
void LevelManager::InitAbilityPool(int) { NotBuilt("LevelManager.InitAbilityPool"); }
void LevelManager::LoadRestartGameAbilities(bool) { NotBuilt("LevelManager.LoadRestartGameAbilities"); }
void LevelManager::RemoveMuiltSkill(const std::shared_ptr<AbilityScriptableObject>&) { NotBuilt("LevelManager.RemoveMuiltSkill"); }
int LevelManager::GetHellAbailityIndex(bool) {
    NotBuilt("LevelManager.GetHellAbailityIndex");
    return {};
}
void LevelManager::LoadLevel(int, int, bool) { NotBuilt("LevelManager.LoadLevel"); }
Routine LevelManager::MoveNextLevel() {
    NotBuilt("LevelManager.MoveNextLevel");
    co_return;
}
void LevelManager::LevelClear() { NotBuilt("LevelManager.LevelClear"); }
void LevelManager::RecalculateCurrDropRateData(float) { NotBuilt("LevelManager.RecalculateCurrDropRateData"); }
bool LevelManager::CheckTreasureMonsterAvailable(float, bool) {
    NotBuilt("LevelManager.CheckTreasureMonsterAvailable");
    return {};
}
void QuestManager::EatAllCoin() { NotBuilt("QuestManager.EatAllCoin"); }
void QuestManager::EatAllCoinImmediately() { NotBuilt("QuestManager.EatAllCoinImmediately"); }
void QuestManager::SetUpBossCursor(const Ref<Enemy>&) { NotBuilt("QuestManager.SetUpBossCursor"); }
void QuestManager::ClearBossCursors(const Ref<Enemy>&, bool) { NotBuilt("QuestManager.ClearBossCursors"); }
void QuestManager::BossHealHandle() { NotBuilt("QuestManager.BossHealHandle"); }
void QuestManager::BossRecoverHPAnim() { NotBuilt("QuestManager.BossRecoverHPAnim"); }
void QuestManager::DisplayBossBuff(const std::shared_ptr<Buff>&, float) { NotBuilt("QuestManager.DisplayBossBuff"); }
void QuestManager::RemoveBossBuff(const std::shared_ptr<Buff>&) { NotBuilt("QuestManager.RemoveBossBuff"); }
void QuestManager::StartRecordBossFightData(const Ref<Boss>&) { NotBuilt("QuestManager.StartRecordBossFightData"); }
void QuestManager::HideFlagRoomNotice() { NotBuilt("QuestManager.HideFlagRoomNotice"); }
void QuestManager::ShowRelivePopUp() { NotBuilt("QuestManager.ShowRelivePopUp"); }
void QuestManager::PlayerRelive() { NotBuilt("QuestManager.PlayerRelive"); }
void QuestManager::PlayerReliveCore() { NotBuilt("QuestManager.PlayerReliveCore"); }
void QuestManager::GamePause(bool) { NotBuilt("QuestManager.GamePause"); }
void QuestManager::ShowTreasureWheel(const std::string&) { NotBuilt("QuestManager.ShowTreasureWheel"); }

}  // namespace game
