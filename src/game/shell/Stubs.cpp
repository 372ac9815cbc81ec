#include "game/NotBuilt.h"
#include "game/progression/Expedition.h"
#include "game/progression/ExpeditionDatabase.h"
#include "game/progression/ExpeditionViewController.h"
#include "game/shell/SceneController.h"
#include "game/shell/GameManager.h"
#include "game/shell/ReferenceAssets.h"
#include "game/shell/RedeemItemCell.h"
#include "game/shell/PopUpViewBase.h"
#include "game/shell/PoolingManager.h"
#include "game/shell/Sound.h"
#include "game/shell/AudioManager.h"
#include "game/shell/SettingMenuManager.h"
#include "game/shell/AddressableManager.h"
#include "game/shell/NotificationManager.h"
#include "game/shell/DebugLogDisplayer.h"
#include "game/shell/StartLoadingViewController.h"
#include "game/shell/TransformDeepChildExtension.h"
#include "game/title/TitleViewMenuManager.h"

namespace game {

std::string SceneController::GetSceneName(eScene) { NotBuilt("SceneController.GetSceneName"); return {}; }
void SceneController::ChangeMainScene(eScene, bool) { NotBuilt("SceneController.ChangeMainScene"); }
void SceneController::HideLoadingScreen() { NotBuilt("SceneController.HideLoadingScreen"); }
void SceneController::LoadGameLevelMap(std::string) { NotBuilt("SceneController.LoadGameLevelMap"); }
void SceneController::Init() { NotBuilt("SceneController.Init"); }
void SceneController::ShowPopUpScene(eScene) { NotBuilt("SceneController.ShowPopUpScene"); }
void SceneController::UnloadPopUpScene(eScene) { NotBuilt("SceneController.UnloadPopUpScene"); }
void SceneController::ClearLoadedData() { NotBuilt("SceneController.ClearLoadedData"); }
bool SceneController::IsChangingScene() const { NotBuilt("SceneController.IsChangingScene"); return {}; }
void SceneController::OnCreate() { instance = this; }
void SceneController::OnUpdate() {  }
void GameManager::StartGame() { NotBuilt("GameManager.StartGame"); }
void GameManager::GameOver(float) { NotBuilt("GameManager.GameOver"); }
void GameManager::WinGame() { NotBuilt("GameManager.WinGame"); }
void GameManager::BackToTitle(bool) { NotBuilt("GameManager.BackToTitle"); }
void GameManager::BackToMainFromPause() { NotBuilt("GameManager.BackToMainFromPause"); }
std::string GameManager::GetLoadingMessage() { NotBuilt("GameManager.GetLoadingMessage"); return {}; }
void GameManager::InternetDisconnected() { NotBuilt("GameManager.InternetDisconnected"); }
void GameManager::CheckIfInternetBack() { NotBuilt("GameManager.CheckIfInternetBack"); }
void GameManager::InitTimer() { NotBuilt("GameManager.InitTimer"); }
void GameManager::SetUpChangeDayTimer() { NotBuilt("GameManager.SetUpChangeDayTimer"); }
void GameManager::ChangeDayUpdate() { NotBuilt("GameManager.ChangeDayUpdate"); }
void GameManager::CheckResourceExpire() { NotBuilt("GameManager.CheckResourceExpire"); }
void GameManager::AskForReview() { NotBuilt("GameManager.AskForReview"); }
void GameManager::StartUploadDebugLogServer() { NotBuilt("GameManager.StartUploadDebugLogServer"); }
void GameManager::StopUploadDebugLogServer() { NotBuilt("GameManager.StopUploadDebugLogServer"); }
void GameManager::DebugSetUnlockAll() { NotBuilt("GameManager.DebugSetUnlockAll"); }
void GameManager::OnCreate() { instance = this; }
void GameManager::OnFocus(bool) {  }
void GameManager::Describe(Fields& f) { Component::Describe(f); }
Routine GameManager::SetMenuDelay(float) { NotBuilt("GameManager.SetMenuDelay"); co_return; }
Routine GameManager::BackToTitleTask() { NotBuilt("GameManager.BackToTitleTask"); co_return; }
Routine GameManager::ChangeDayIEnumerator() { NotBuilt("GameManager.ChangeDayIEnumerator"); co_return; }
Routine GameManager::UploadDailyMissionLog() { NotBuilt("GameManager.UploadDailyMissionLog"); co_return; }
Routine GameManager::UploadDebugLogToServer() { NotBuilt("GameManager.UploadDebugLogToServer"); co_return; }
void GameManager::ResetDailyCounters() { NotBuilt("GameManager.ResetDailyCounters"); }
void GameManager::ExpireEquipment() { NotBuilt("GameManager.ExpireEquipment"); }
void GameManager::ExpireMinions() { NotBuilt("GameManager.ExpireMinions"); }
void GameManager::RefreshTitleTimers() { NotBuilt("GameManager.RefreshTitleTimers"); }
void ReferenceAssets::DisplayFailureMessage(const std::string&, bool) { NotBuilt("ReferenceAssets.DisplayFailureMessage"); }
void ReferenceAssets::DisplayFailureMessage(const std::string&, int, bool) { NotBuilt("ReferenceAssets.DisplayFailureMessage"); }
void ReferenceAssets::DisplayFailureMessageNoTranslate(const std::string&, bool) { NotBuilt("ReferenceAssets.DisplayFailureMessageNoTranslate"); }
void ReferenceAssets::SetUIBlock(bool, const Ref<Entity>&) { NotBuilt("ReferenceAssets.SetUIBlock"); }
std::shared_ptr<UIHold> ReferenceAssets::HoldUI(const Ref<Entity>&) { NotBuilt("ReferenceAssets.HoldUI"); return {}; }
void ReferenceAssets::ResetUIBlock() { NotBuilt("ReferenceAssets.ResetUIBlock"); }
void ReferenceAssets::DisplayNewEquipmentView(const std::shared_ptr<Equipment>&, bool, bool) { NotBuilt("ReferenceAssets.DisplayNewEquipmentView"); }
void ReferenceAssets::DisplayNewEquipmentView(int, int, bool) { NotBuilt("ReferenceAssets.DisplayNewEquipmentView"); }
void ReferenceAssets::SetUpRewardView(std::vector<RewardEntry>, bool, const std::string&) { NotBuilt("ReferenceAssets.SetUpRewardView"); }
void ReferenceAssets::CloseRewardView() { NotBuilt("ReferenceAssets.CloseRewardView"); }
Routine ReferenceAssets::LayoutRebuildHelper(Ref<Object>, float) { NotBuilt("ReferenceAssets.LayoutRebuildHelper"); co_return; }
void ReferenceAssets::OnCreate() { instance = this; }
void ReferenceAssets::OnUpdate() {  }
void ReferenceAssets::OnDestroy() {  }
void ReferenceAssets::Describe(Fields& f) { Component::Describe(f); }
int ReferenceAssets::AddHold(const Ref<Entity>&) { NotBuilt("ReferenceAssets.AddHold"); return {}; }
void ReferenceAssets::EndHold(int) { NotBuilt("ReferenceAssets.EndHold"); }
void ReferenceAssets::ShowUIBlock() { NotBuilt("ReferenceAssets.ShowUIBlock"); }
void ReferenceAssets::ShowNewPopUp(const Ref<Object>&, bool) { NotBuilt("ReferenceAssets.ShowNewPopUp"); }
Ref<Object> ReferenceAssets::OpenRewardView(const Ref<Object>&) { NotBuilt("ReferenceAssets.OpenRewardView"); return {}; }
void ReferenceAssets::CloseRewardView(const Ref<Object>&) { NotBuilt("ReferenceAssets.CloseRewardView"); }
void RedeemItemCell::Init(Type, int, int, int, bool) { NotBuilt("RedeemItemCell.Init"); }
void RedeemItemCell::Init(const BundleContent&) { NotBuilt("RedeemItemCell.Init"); }
void RedeemItemCell::Describe(Fields& f) { Component::Describe(f); }
void RedeemItemCell::ShowAmount(const std::string&, const glm::vec4&) { NotBuilt("RedeemItemCell.ShowAmount"); }
void RedeemItemCell::ShowPicture(const std::vector<std::shared_ptr<Picture>>&, std::size_t) { NotBuilt("RedeemItemCell.ShowPicture"); }
void RedeemItemCell::ShowIcon(std::size_t) { NotBuilt("RedeemItemCell.ShowIcon"); }
void PopUpViewBase::Init() { NotBuilt("PopUpViewBase.Init"); }
void PopUpViewBase::ClosePopUp() { NotBuilt("PopUpViewBase.ClosePopUp"); }
void PopUpViewBase::Describe(Fields& f) { Component::Describe(f); }
void PoolingManager::HideGameObject(const Ref<Object>&) { NotBuilt("PoolingManager.HideGameObject"); }
Ref<Object> PoolingManager::GetGameObject(const Ref<Object>&, const Ref<Object>&) { NotBuilt("PoolingManager.GetGameObject"); return {}; }
void PoolingManager::GetGameObject(const std::string&, Callback, const Ref<Object>&) { NotBuilt("PoolingManager.GetGameObject"); }
void PoolingManager::Init() { NotBuilt("PoolingManager.Init"); }
void PoolingManager::OnCreate() { instance = this; }
void PoolingManager::Describe(Fields& f) { Component::Describe(f); }
void PoolingManager::TemplateLoaded(const std::string&, const Ref<Object>&) { NotBuilt("PoolingManager.TemplateLoaded"); }
void Sound::SetSource(const Ref<AudioSource>&) { NotBuilt("Sound.SetSource"); }
void Sound::Play() { NotBuilt("Sound.Play"); }
void Sound::Stop() { NotBuilt("Sound.Stop"); }
void Sound::Pause() { NotBuilt("Sound.Pause"); }
float Sound::GetPlayTime() const { NotBuilt("Sound.GetPlayTime"); return {}; }
void Sound::SetPlayTime(float) { NotBuilt("Sound.SetPlayTime"); }
void Sound::Describe(Fields&) {}
void AudioManager::Init() { NotBuilt("AudioManager.Init"); }
std::string AudioManager::InitSound(const std::shared_ptr<Sound>&) { NotBuilt("AudioManager.InitSound"); return {}; }
void AudioManager::PlaySound(const std::string&, bool, bool) { NotBuilt("AudioManager.PlaySound"); }
void AudioManager::PlayMusic(const std::string&) { NotBuilt("AudioManager.PlayMusic"); }
void AudioManager::ContinueMusic() { NotBuilt("AudioManager.ContinueMusic"); }
void AudioManager::StopLevelMusic(bool) { NotBuilt("AudioManager.StopLevelMusic"); }
void AudioManager::StartLevelMusic() { NotBuilt("AudioManager.StartLevelMusic"); }
void AudioManager::PlayBossMusic(const std::string&) { NotBuilt("AudioManager.PlayBossMusic"); }
float AudioManager::ReplacedMusicSecond() const { NotBuilt("AudioManager.ReplacedMusicSecond"); return {}; }
void AudioManager::SetSFXOn() { NotBuilt("AudioManager.SetSFXOn"); }
void AudioManager::SetSFXOff() { NotBuilt("AudioManager.SetSFXOff"); }
void AudioManager::SetMusicOn() { NotBuilt("AudioManager.SetMusicOn"); }
void AudioManager::SetMusicOff() { NotBuilt("AudioManager.SetMusicOff"); }
void AudioManager::SetAfterAds() { NotBuilt("AudioManager.SetAfterAds"); }
void AudioManager::OnCreate() { instance = this; }
void AudioManager::Describe(Fields& f) { Component::Describe(f); }
std::shared_ptr<Sound> AudioManager::Find(const std::string&) const { NotBuilt("AudioManager.Find"); return {}; }
std::shared_ptr<Sound> AudioManager::FindOrWarn(const std::string&) const { NotBuilt("AudioManager.FindOrWarn"); return {}; }
bool AudioManager::IsCoolingDown(const std::string&, bool) { NotBuilt("AudioManager.IsCoolingDown"); return {}; }
void AudioManager::TakeOver(const Ref<AudioManager>&) { NotBuilt("AudioManager.TakeOver"); }
Ref<SettingMenuManager> SettingMenuManager::Instance() { NotBuilt("SettingMenuManager.Instance"); return {}; }
void SettingMenuManager::Init(bool) { NotBuilt("SettingMenuManager.Init"); }
void SettingMenuManager::ChangeLanguage(const std::string&) { NotBuilt("SettingMenuManager.ChangeLanguage"); }
void SettingMenuManager::SetQuality(bool) { NotBuilt("SettingMenuManager.SetQuality"); }
void SettingMenuManager::SetFPS(bool) { NotBuilt("SettingMenuManager.SetFPS"); }
void SettingMenuManager::SetNotificationSwitch(bool) { NotBuilt("SettingMenuManager.SetNotificationSwitch"); }
void SettingMenuManager::ChangeSoundSwitch() { NotBuilt("SettingMenuManager.ChangeSoundSwitch"); }
void SettingMenuManager::ChangeMusicSwitch() { NotBuilt("SettingMenuManager.ChangeMusicSwitch"); }
void SettingMenuManager::ChangeHapticSwitch() { NotBuilt("SettingMenuManager.ChangeHapticSwitch"); }
void SettingMenuManager::OnCreate() { _instance = this; }
void SettingMenuManager::Describe(Fields& f) { Component::Describe(f); }
void AddressableManager::Init(std::function<void()>) { NotBuilt("AddressableManager.Init"); }
void AddressableManager::ReloadTranslation() { NotBuilt("AddressableManager.ReloadTranslation"); }
void AddressableManager::CheckUpdate() { NotBuilt("AddressableManager.CheckUpdate"); }
void AddressableManager::StartDownload() { NotBuilt("AddressableManager.StartDownload"); }
void AddressableManager::DownloadLater() { NotBuilt("AddressableManager.DownloadLater"); }
void AddressableManager::ClearCacheForBundle(const std::string&) { NotBuilt("AddressableManager.ClearCacheForBundle"); }
void AddressableManager::OnCreate() { instance = this; }
void AddressableManager::Describe(Fields& f) { Component::Describe(f); }
void AddressableManager::SizeKnown(std::int64_t, const std::string&) { NotBuilt("AddressableManager.SizeKnown"); }
void AddressableManager::OpenPopUp() { NotBuilt("AddressableManager.OpenPopUp"); }
void AddressableManager::ClosePopUp() { NotBuilt("AddressableManager.ClosePopUp"); }
Routine AddressableManager::DownloadIEnumerator() { NotBuilt("AddressableManager.DownloadIEnumerator"); co_return; }
Routine AddressableManager::DownloadLabel(std::string) { NotBuilt("AddressableManager.DownloadLabel"); co_return; }
void AddressableManager::DownloadFailed(const std::string&) { NotBuilt("AddressableManager.DownloadFailed"); }
void NotificationManager::NotificationInit(std::function<void(bool)>) { NotBuilt("NotificationManager.NotificationInit"); }
void NotificationManager::ResetAllNotifications() { NotBuilt("NotificationManager.ResetAllNotifications"); }
void NotificationManager::SetNotification(NotificationType) { NotBuilt("NotificationManager.SetNotification"); }
int NotificationManager::NotificationRemainSeconds(NotificationType) { NotBuilt("NotificationManager.NotificationRemainSeconds"); return {}; }
void NotificationManager::ClearNotification(NotificationType) { NotBuilt("NotificationManager.ClearNotification"); }
void NotificationManager::ClearAllNotification() { NotBuilt("NotificationManager.ClearAllNotification"); }
void NotificationManager::OnCreate() { instance = this; }
void NotificationManager::SetNotificationToChannel(const DateTime&, NotificationType) { NotBuilt("NotificationManager.SetNotificationToChannel"); }
void DebugLogDisplayer::UpdateLog(const std::string&, bool, bool) { NotBuilt("DebugLogDisplayer.UpdateLog"); }
void DebugLogDisplayer::HandleLog(const std::string&, const std::string&, Log::Kind) { NotBuilt("DebugLogDisplayer.HandleLog"); }
void DebugLogDisplayer::OnCreate() { instance = this; }
void DebugLogDisplayer::OnEnable() {  }
void DebugLogDisplayer::OnDisable() {  }
void DebugLogDisplayer::OnUpdate() {  }
void DebugLogDisplayer::Describe(Fields& f) { Component::Describe(f); }
std::string DebugLogDisplayer::UploadPath(const std::string&, bool) const { NotBuilt("DebugLogDisplayer.UploadPath"); return {}; }
void StartLoadingViewController::SetLoading(float) { NotBuilt("StartLoadingViewController.SetLoading"); }
void StartLoadingViewController::SetLoadingObj(bool) { NotBuilt("StartLoadingViewController.SetLoadingObj"); }
void StartLoadingViewController::StartProgress() { NotBuilt("StartLoadingViewController.StartProgress"); }
void StartLoadingViewController::AddressablesReadyCallback() { NotBuilt("StartLoadingViewController.AddressablesReadyCallback"); }
void StartLoadingViewController::StartLoadingContinue() { NotBuilt("StartLoadingViewController.StartLoadingContinue"); }
void StartLoadingViewController::RestartDataFinishHandle() { NotBuilt("StartLoadingViewController.RestartDataFinishHandle"); }
void StartLoadingViewController::RetryNetwork() { NotBuilt("StartLoadingViewController.RetryNetwork"); }
void StartLoadingViewController::ShowClearDataPopUp() { NotBuilt("StartLoadingViewController.ShowClearDataPopUp"); }
void StartLoadingViewController::HideClearDataPopUp() { NotBuilt("StartLoadingViewController.HideClearDataPopUp"); }
void StartLoadingViewController::ClearLoginData() { NotBuilt("StartLoadingViewController.ClearLoginData"); }
void StartLoadingViewController::QuitGame() { NotBuilt("StartLoadingViewController.QuitGame"); }
void StartLoadingViewController::OnCreate() { instance = this; }
void StartLoadingViewController::OnStart() {  }
void StartLoadingViewController::Describe(Fields& f) { Component::Describe(f); }
Routine StartLoadingViewController::BadNetwork() { NotBuilt("StartLoadingViewController.BadNetwork"); co_return; }
Routine StartLoadingViewController::StartLoadingContinueIEnumerator() { NotBuilt("StartLoadingViewController.StartLoadingContinueIEnumerator"); co_return; }
Routine StartLoadingViewController::InstantiateManager(std::string) { NotBuilt("StartLoadingViewController.InstantiateManager"); co_return; }
void StartLoadingViewController::StartTesterLog() { NotBuilt("StartLoadingViewController.StartTesterLog"); }
void StartLoadingViewController::WarmRestart() { NotBuilt("StartLoadingViewController.WarmRestart"); }
bool StartLoadingViewController::ShowDownloadPopUp() { NotBuilt("StartLoadingViewController.ShowDownloadPopUp"); return {}; }
bool StartLoadingViewController::IsRunEndedAtZeroHP() const { NotBuilt("StartLoadingViewController.IsRunEndedAtZeroHP"); return {}; }
void TitleViewMenuManager::AddPopUpEvent(std::function<void()>) { NotBuilt("TitleViewMenuManager.AddPopUpEvent"); }
void TitleViewMenuManager::ClosePopUpEvent() { NotBuilt("TitleViewMenuManager.ClosePopUpEvent"); }
bool TitleViewMenuManager::IsStaminaEnough(int, bool) { NotBuilt("TitleViewMenuManager.IsStaminaEnough"); return {}; }
void TitleViewMenuManager::SetUpStaminaBar() { NotBuilt("TitleViewMenuManager.SetUpStaminaBar"); }
void TitleViewMenuManager::StaminaRefill(bool) { NotBuilt("TitleViewMenuManager.StaminaRefill"); }
void TitleViewMenuManager::ShowGetNewHero(int) { NotBuilt("TitleViewMenuManager.ShowGetNewHero"); }
void TitleViewMenuManager::GiveUpRestartData() { NotBuilt("TitleViewMenuManager.GiveUpRestartData"); }
void TitleViewMenuManager::UpdateSpecialDungeonButtonIcon() { NotBuilt("TitleViewMenuManager.UpdateSpecialDungeonButtonIcon"); }
void TitleViewMenuManager::UpdateUILanguage() { NotBuilt("TitleViewMenuManager.UpdateUILanguage"); }
void TitleViewMenuManager::UpdateLinkAccountButton() { NotBuilt("TitleViewMenuManager.UpdateLinkAccountButton"); }
void TitleViewMenuManager::DisplayFacebookConflictPopUp() { NotBuilt("TitleViewMenuManager.DisplayFacebookConflictPopUp"); }
void TitleViewMenuManager::CheckVersionUpdated() { NotBuilt("TitleViewMenuManager.CheckVersionUpdated"); }
void TitleViewMenuManager::AskQuitGame() { NotBuilt("TitleViewMenuManager.AskQuitGame"); }
void TitleViewMenuManager::OnCreate() { instance = this; }
void TitleViewMenuManager::OnStart() {  }
void TitleViewMenuManager::Describe(Fields& f) { Component::Describe(f); }

Routine SceneController::UnloadLastGameLevel() { NotBuilt("SceneController.UnloadLastGameLevel"); co_return; }
void GameManager::SetUpAfterTimeChanged(std::function<void()>) { NotBuilt("GameManager.SetUpAfterTimeChanged"); }
void GameManager::SetQuestionnaireOn(bool) { NotBuilt("GameManager.SetQuestionnaireOn"); }
void ReferenceAssets::DisplayNewCardView(const std::shared_ptr<MinionScriptData>&, bool, int, int) { NotBuilt("ReferenceAssets.DisplayNewCardView"); }
void ReferenceAssets::SetUpRewardView(std::vector<std::shared_ptr<BundleContent>>, bool) { NotBuilt("ReferenceAssets.SetUpRewardView"); }
void SettingMenuManager::ChangeNotificationSwitch() { NotBuilt("SettingMenuManager.ChangeNotificationSwitch"); }
const DateTime ReferenceAssets::START_DATETIME = DateTime(1970, 1, 1);
void UIHold::Release() { NotBuilt("UIHold.Release"); }


int Expedition::GetRemainSecond() const { NotBuilt("Expedition.GetRemainSecond"); return {}; }
void Expedition::Describe(Fields& f) {
    f("ExpeditionID", ExpeditionID);
    f("EndTime", EndTime);
    f("AssignedMinions", AssignedMinions);
    f("Started", Started);
}
int ExpeditionDatabase::MaxPlayerExpeditionCount() { NotBuilt("ExpeditionDatabase.MaxPlayerExpeditionCount"); return {}; }
void ExpeditionViewController::OnCreate() { instance = this; }
void ExpeditionViewController::Init() { NotBuilt("ExpeditionViewController.Init"); }
void ExpeditionViewController::OpenView() { NotBuilt("ExpeditionViewController.OpenView"); }
void ExpeditionViewController::UpdateView() { NotBuilt("ExpeditionViewController.UpdateView"); }

} // namespace game
