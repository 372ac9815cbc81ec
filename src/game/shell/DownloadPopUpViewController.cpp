#include "game/shell/DownloadPopUpViewController.h"

#include "engine/records/Preferences.h"
#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "engine/views/Image.h"
#include "engine/views/Text.h"
#include "game/cloud/FacebookLogEvent.h"
#include "game/cloud/FirebaseUtility.h"
#include "game/data/NewPlayerPrefs.h"
#include "game/shell/AddressableManager.h"
#include "game/shell/DownloadingProgressController.h"
#include "services/Device.h"

namespace game {

static const ComponentType& type = ComponentType::Register<DownloadPopUpViewController>("DownloadPopUpViewController");
static const ComponentType& progressType = ComponentType::Register<DownloadingProgressController>("DownloadingProgressController");

// Only new players are counted: 0 once they were asked, 1 once they agreed.
constexpr const char* ASKED = "AddressableDownloaded";

static void TrackTutorial(const char* step) { FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::Tutorial, {step}); }

std::string DownloadPopUpViewController::FileSizeToString(std::int64_t bytes) {
    float size = static_cast<float>(bytes) / 1024;
    if (size < 1000) return ToText(size, "0.00") + "KB";
    size /= 1024;
    if (size < 1000) return ToText(size, "0.00") + "MB";
    return ToText(size / 1024, "0.00") + "GB";
}

void DownloadPopUpViewController::Init() {
    fileSizeText->SetTerm("DownloadFileSize", {FileSizeToString(AddressableManager::instance->downloadTotalSize)});
    if (NewPlayerPrefs::HasKey("LastMap") || Preferences::Has(ASKED)) return;
    Preferences::SetInt(ASKED, 0);
    TrackTutorial("01_Trigger Addressable PopUp");
}

void DownloadPopUpViewController::DownloadButtonHandle() {
    if (!services::Device::hasNetwork) {
        DownloadErrorHandle(Translations::Get("DownloadNoNetwork"));
        return;
    }
    AskDownloadView->SetActive(false);
    DownloadingView->SetActive(true);
    if (Preferences::GetInt(ASKED, 1) == 0) {
        Preferences::SetInt(ASKED, 1);
        TrackTutorial("02_Click Download");
    }
    AddressableManager::instance->StartDownload();
}

void DownloadPopUpViewController::LaterButtonHandle() { World::Quit(); }

void DownloadPopUpViewController::DownloadErrorHandle(const std::string& msg) {
    DownloadErrorView->SetActive(true);
    errorMsgText->text = msg;
    FirebaseUtility::ErrorMessageHandle("AddressableManager.DownloadErrorHandle: " + msg);
}

void DownloadPopUpViewController::CloseErrorPopUp() {
    DownloadErrorView->SetActive(false);
    if (DownloadingView->ActiveSelf()) DownloadButtonHandle();
}

void DownloadPopUpViewController::Describe(Fields& f) {
    Component::Describe(f);
    f("AskDownloadView", AskDownloadView);
    f("DownloadingView", DownloadingView);
    f("DownloadErrorView", DownloadErrorView);
    f("fileSizeText", fileSizeText);
    f("LaterDownloadStatement", LaterDownloadStatement);
    f("LaterButton", LaterButton);
    f("PopUpRect", PopUpRect);
    f("downloadProgress", downloadProgress);
    f("errorMsgText", errorMsgText);
    f.Call("DownloadButtonHandle", &DownloadPopUpViewController::DownloadButtonHandle);
    f.Call("LaterButtonHandle", &DownloadPopUpViewController::LaterButtonHandle);
    f.Call("CloseErrorPopUp", &DownloadPopUpViewController::CloseErrorPopUp);
}

void DownloadingProgressController::UpdateDownloadProgress(float percent) {
    progressBarImage->fill = percent;
    if (progressPercentageText) progressPercentageText->text = ToText(percent * 100, "0.00") + "%";
}

void DownloadingProgressController::Describe(Fields& f) {
    Component::Describe(f);
    f("progressPercentageText", progressPercentageText);
    f("progressBarImage", progressBarImage);
}

} // namespace game
