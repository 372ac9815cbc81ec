#include "game/shell/start/DownloadPopUpViewController.h"

#include "engine/records/Preferences.h"
#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "engine/views/widgets/Image.h"
#include "engine/views/widgets/Text.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/shell/start/AddressableManager.h"
#include "game/shell/start/DownloadingProgressController.h"
#include "services/Device.h"

namespace game {

REGISTER(DownloadPopUpViewController);
REGISTER(DownloadingProgressController);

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
    FIELDS(AskDownloadView, DownloadingView, DownloadErrorView, fileSizeText, LaterDownloadStatement, LaterButton, PopUpRect,
           downloadProgress, errorMsgText);
    CALLS(DownloadButtonHandle, LaterButtonHandle, CloseErrorPopUp);
}

void DownloadingProgressController::UpdateDownloadProgress(float percent) {
    progressBarImage->fill = percent;
    if (progressPercentageText) progressPercentageText->text = ToText(percent * 100, "0.00") + "%";
}

void DownloadingProgressController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(progressPercentageText, progressBarImage);
}

}  // namespace game
