#include "game/NotBuilt.h"
#include "game/cloud/AccountManagementViewController.h"
#include "game/cloud/DBLocal.h"
#include "game/cloud/FacebookLogEvent.h"
#include "game/cloud/FirebaseLoginManager.h"
#include "game/cloud/FirebaseUtility.h"
#include "game/cloud/LinkAccountController.h"
#include "game/cloud/LoadingScreenController.h"
#include "game/cloud/LoginViewController.h"
#include "game/SingleInstance.h"
#include "services/Database.h"

namespace game {


void FirebaseUtility::CheckEvent(std::function<void(std::vector<std::shared_ptr<LimitEventBase>>)>, bool) { NotBuilt("FirebaseUtility.CheckEvent"); }
std::shared_ptr<LimitEventBase> FirebaseUtility::EventBaseDataHandle(const std::string&, const DateTime&) { NotBuilt("FirebaseUtility.EventBaseDataHandle"); return {}; }
void FirebaseUtility::CheckLoginEvent(std::function<void(std::vector<std::shared_ptr<LoginEvent>>)>) { NotBuilt("FirebaseUtility.CheckLoginEvent"); }
void FirebaseUtility::CheckShopAvailableSetting(std::function<void(std::shared_ptr<ShopAvailableSetting>)>) { NotBuilt("FirebaseUtility.CheckShopAvailableSetting"); }
void FirebaseUtility::GetPickUpData(std::function<void(PickUpPools)>) { NotBuilt("FirebaseUtility.GetPickUpData"); }
std::shared_ptr<LuckyDrawData> FirebaseUtility::FitGapPickUpData(const DateTime&, const DateTime&, LuckyDrawPool::Type) { NotBuilt("FirebaseUtility.FitGapPickUpData"); return {}; }
void FirebaseUtility::CheckDescendedLevel(std::function<void(OrderedMap<std::string, std::shared_ptr<DescendedLevel>>)>) { NotBuilt("FirebaseUtility.CheckDescendedLevel"); }
void FirebaseUtility::UploadPersonalEvent(const LimitEventBase&) { NotBuilt("FirebaseUtility.UploadPersonalEvent"); }
void FirebaseUtility::GetGiftItems(std::function<void(Gifts)>) { NotBuilt("FirebaseUtility.GetGiftItems"); }
FirebaseUtility::Gifts FirebaseUtility::GiftsJsonHandle(const services::Snapshot&, bool) { NotBuilt("FirebaseUtility.GiftsJsonHandle"); return {}; }
void FirebaseUtility::RemovePlayerRedeemCodes(const std::vector<std::string>&) { NotBuilt("FirebaseUtility.RemovePlayerRedeemCodes"); }
void FirebaseUtility::InputQooAppRedeemCode(const std::string&, std::function<void(const std::string& error, std::shared_ptr<RedeemCodeData>)>) { NotBuilt("FirebaseUtility.InputQooAppRedeemCode"); }
void FirebaseUtility::GetAllPeriodPass(std::function<void(IAPManager::Passes)>) { NotBuilt("FirebaseUtility.GetAllPeriodPass"); }
void FirebaseUtility::GetPeriodPass(const std::string&, std::function<void(std::shared_ptr<PeriodPass>)>) { NotBuilt("FirebaseUtility.GetPeriodPass"); }
void FirebaseUtility::UploadPeriodPass(const PeriodPass&) { NotBuilt("FirebaseUtility.UploadPeriodPass"); }
void FirebaseUtility::GetAllMPStoreData(const std::function<void(std::vector<std::shared_ptr<MPStoreData>>)>&) { NotBuilt("FirebaseUtility.GetAllMPStoreData"); }
std::shared_ptr<MPStoreData> FirebaseUtility::FitGapMPStoreData(const DateTime&, const DateTime&) { NotBuilt("FirebaseUtility.FitGapMPStoreData"); return {}; }
void FirebaseUtility::LoadImageFromStorage(const std::string&, std::int64_t, std::function<void(const std::string& bytes)>) { NotBuilt("FirebaseUtility.LoadImageFromStorage"); }
void FirebaseUtility::UploadImageToStorage(const std::string&, const std::string&, std::function<void(const std::string& error)>) { NotBuilt("FirebaseUtility.UploadImageToStorage"); }
void FirebaseUtility::GetVideoRef(const std::string&, std::function<void(const std::string& name)>) { NotBuilt("FirebaseUtility.GetVideoRef"); }
void FirebaseUtility::DownloadVideo(const std::string&, std::function<void(const std::string& path)>) { NotBuilt("FirebaseUtility.DownloadVideo"); }
void FirebaseUtility::isNoticeShow(std::function<void(bool)>) { NotBuilt("FirebaseUtility.isNoticeShow"); }
void FirebaseUtility::GetGemsFirstChargeIndex(std::function<void(int)>) { NotBuilt("FirebaseUtility.GetGemsFirstChargeIndex"); }
void FirebaseUtility::GetAddressableIgnoreVersion(std::function<void(bool)>) { NotBuilt("FirebaseUtility.GetAddressableIgnoreVersion"); }
void FirebaseUtility::UploadPurchaseRecord(const std::string&) { NotBuilt("FirebaseUtility.UploadPurchaseRecord"); }
void FirebaseUtility::GemsSpendRecordUpload(const GemsSpendRecord&) { NotBuilt("FirebaseUtility.GemsSpendRecordUpload"); }
void FirebaseUtility::UploadDailyMissionInfo(bool, const std::string&) { NotBuilt("FirebaseUtility.UploadDailyMissionInfo"); }
void FirebaseUtility::clear_clearedDescendedDungeons(const std::string&) { NotBuilt("FirebaseUtility.clear_clearedDescendedDungeons"); }
void FirebaseUtility::checkIfShouldClearDescendedDungeons() { NotBuilt("FirebaseUtility.checkIfShouldClearDescendedDungeons"); }

void FacebookLogEvent::Tracking(TrackingEvent, const std::vector<Value>&) { NotBuilt("FacebookLogEvent.Tracking"); }
void FacebookLogEvent::MutateData(const std::string&, int) { NotBuilt("FacebookLogEvent.MutateData"); }
void FacebookLogEvent::NewbieEventTracking(const std::string&, int) { NotBuilt("FacebookLogEvent.NewbieEventTracking"); }
bool FacebookLogEvent::IsNewbieTracking() { NotBuilt("FacebookLogEvent.IsNewbieTracking"); return {}; }
void FacebookLogEvent::LogPurchasedEvent(int, const std::string&, const std::string&, const std::string&, double) { NotBuilt("FacebookLogEvent.LogPurchasedEvent"); }
void FacebookLogEvent::LogCustomPurchaseEvent(int, const std::string&, const std::string&, const std::string&, double, const std::string&) { NotBuilt("FacebookLogEvent.LogCustomPurchaseEvent"); }
void FacebookLogEvent::EnsureFacebookReady(std::function<void()>) { NotBuilt("FacebookLogEvent.EnsureFacebookReady"); }

std::string LinkAccountController::CheckEmail(const std::string&) { NotBuilt("LinkAccountController.CheckEmail"); return {}; }
std::string LinkAccountController::CheckPassword(const std::string&) { NotBuilt("LinkAccountController.CheckPassword"); return {}; }
void LinkAccountController::Init(bool) { NotBuilt("LinkAccountController.Init"); }
void LinkAccountController::ErrorMessage(const std::string&) { NotBuilt("LinkAccountController.ErrorMessage"); }
void LinkAccountController::ForgetPasswordCallback() { NotBuilt("LinkAccountController.ForgetPasswordCallback"); }
void LinkAccountController::StartButtonOnClick() { NotBuilt("LinkAccountController.StartButtonOnClick"); }
void LinkAccountController::StartAnonymous() { NotBuilt("LinkAccountController.StartAnonymous"); }
void LinkAccountController::ShowSignInPopUp() { NotBuilt("LinkAccountController.ShowSignInPopUp"); }
void LinkAccountController::CloseSignInPopUp() { NotBuilt("LinkAccountController.CloseSignInPopUp"); }
void LinkAccountController::ChangePopUpState(bool) { NotBuilt("LinkAccountController.ChangePopUpState"); }
void LinkAccountController::LoginWithEmail() { NotBuilt("LinkAccountController.LoginWithEmail"); }
void LinkAccountController::LoginPopUpSubButtonOnClick() { NotBuilt("LinkAccountController.LoginPopUpSubButtonOnClick"); }
void LinkAccountController::ForgetPassword() { NotBuilt("LinkAccountController.ForgetPassword"); }
void LinkAccountController::CloseForgetPasswordPopUp() { NotBuilt("LinkAccountController.CloseForgetPasswordPopUp"); }
void LinkAccountController::CloseErrorMessagePopUp() { NotBuilt("LinkAccountController.CloseErrorMessagePopUp"); }
void LinkAccountController::AskQuitGame() { NotBuilt("LinkAccountController.AskQuitGame"); }

void LoginViewController::FacebookLogin() { NotBuilt("LoginViewController.FacebookLogin"); }
void LoginViewController::AnonymousLogin() { NotBuilt("LoginViewController.AnonymousLogin"); }

void LoadingScreenController::UnloadLoadingScreen() { NotBuilt("LoadingScreenController.UnloadLoadingScreen"); }
Routine LoadingScreenController::UploadTraceWhenSlow() { NotBuilt("LoadingScreenController.UploadTraceWhenSlow"); co_return; }

void AccountManagementViewController::Init() { NotBuilt("AccountManagementViewController.Init"); }
void AccountManagementViewController::CloseView() { NotBuilt("AccountManagementViewController.CloseView"); }
void AccountManagementViewController::UnlinkAccount() { NotBuilt("AccountManagementViewController.UnlinkAccount"); }
void AccountManagementViewController::ShowUpdatePasswordPopUp() { NotBuilt("AccountManagementViewController.ShowUpdatePasswordPopUp"); }
void AccountManagementViewController::HideUpdatePasswordPopUp() { NotBuilt("AccountManagementViewController.HideUpdatePasswordPopUp"); }
void AccountManagementViewController::UpdatePasswordConfirm() { NotBuilt("AccountManagementViewController.UpdatePasswordConfirm"); }
void AccountManagementViewController::ShowUpdateEmailPopUp() { NotBuilt("AccountManagementViewController.ShowUpdateEmailPopUp"); }
void AccountManagementViewController::HideUpdateEmailPopUp() { NotBuilt("AccountManagementViewController.HideUpdateEmailPopUp"); }
void AccountManagementViewController::UpdateEmailConfirm() { NotBuilt("AccountManagementViewController.UpdateEmailConfirm"); }
void AccountManagementViewController::ShowDeleteAccountPopUp() { NotBuilt("AccountManagementViewController.ShowDeleteAccountPopUp"); }
void AccountManagementViewController::HideDeleteAccountPopUp() { NotBuilt("AccountManagementViewController.HideDeleteAccountPopUp"); }
void AccountManagementViewController::DeleteAccountConfirm() { NotBuilt("AccountManagementViewController.DeleteAccountConfirm"); }
void AccountManagementViewController::ShowFBToEmailPopUp() { NotBuilt("AccountManagementViewController.ShowFBToEmailPopUp"); }
void AccountManagementViewController::HideFBToEmailPopUp() { NotBuilt("AccountManagementViewController.HideFBToEmailPopUp"); }
void AccountManagementViewController::FBToEmailConfirm() { NotBuilt("AccountManagementViewController.FBToEmailConfirm"); }
void AccountManagementViewController::CloseErrorMessagePopUp() { NotBuilt("AccountManagementViewController.CloseErrorMessagePopUp"); }

Ref<DBLocal> DBLocal::Instance() { NotBuilt("DBLocal.Instance"); return {}; }
std::string DBLocal::GetVideo(const std::string&, const std::string&) const { NotBuilt("DBLocal.GetVideo"); return {}; }
void DBLocal::SaveVideoByte(const std::string&, std::string_view, const std::string&) { NotBuilt("DBLocal.SaveVideoByte"); }
void DBLocal::DeleteVideo(const std::string&, const std::string&) { NotBuilt("DBLocal.DeleteVideo"); }

std::string FirebaseUtility::GetAddressableCatalogJsonPath() { NotBuilt("FirebaseUtility.GetAddressableCatalogJsonPath"); return {}; }
void LinkAccountController::OnCreate() { instance = this; }
void LinkAccountController::OnStart() {}
void LinkAccountController::Describe(Fields& f) { Component::Describe(f); }
void LoginViewController::OnCreate() { instance = this; }
void LoginViewController::Describe(Fields& f) { Component::Describe(f); }
void LoadingScreenController::OnCreate() { instance = this; }
void LoadingScreenController::Describe(Fields& f) { Component::Describe(f); }
void AccountManagementViewController::Describe(Fields& f) { Component::Describe(f); }
void DBLocal::OnCreate() {}

static const ComponentType& linkAccount = ComponentType::Register<LinkAccountController>("LinkAccountController");
static const ComponentType& loginView = ComponentType::Register<LoginViewController>("LoginViewController");
static const ComponentType& loadingScreen = ComponentType::Register<LoadingScreenController>("LoadingScreenController");
static const ComponentType& accountManagement = ComponentType::Register<AccountManagementViewController>("AccountManagementViewController");

} // namespace game
