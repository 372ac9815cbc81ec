#include "game/shell/start/AddressableManager.h"

#include "engine/content/Content.h"
#include "engine/drawing/Screen.h"
#include "engine/records/Preferences.h"
#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "game/SingleInstance.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/shell/start/DownloadPopUpViewController.h"
#include "game/shell/start/DownloadingProgressController.h"
#include "game/shell/start/StartLoadingViewController.h"

namespace game {

REGISTER(AddressableManager);

constexpr const char* LIVE_TRANSLATIONS = "Texts";

void AddressableManager::OnCreate() { BecomeOnlyInstance(*this); }

void AddressableManager::Init(std::function<void()> cb) {
    callbackAction = std::move(cb);
    Log::Info("Content: " + Content::Folder());
    ReloadTranslation();
    CheckUpdate();
}

void AddressableManager::ReloadTranslation() {
    Content::Load<TranslationSource>(LIVE_TRANSLATIONS, this, [](const ContentHandle& loaded) {
        const std::shared_ptr<TranslationSource> source = loaded.Get<TranslationSource>();
        if (!source || source == Translations::Source()) return;
        Log::Info("UpdateTranslation");
        Translations::Replace(source);
    });
}

// --- Is anything missing? ---

void AddressableManager::CheckUpdate() {
    Log::Info("~~~~ Check for update");
    FirebaseUtility::GetAddressableIgnoreVersion([self = Ref<AddressableManager>(this)](bool isIgnored) {
        if (!self) return;
        Log::Info("GetAddressableIgnoreVersion: " + ToText(isIgnored));
        self->StartRoutine(self->MeasureMissing(isIgnored));
    });
}

Routine AddressableManager::MeasureMissing(bool isIgnored) {
    co_await NextFrame();  // nobody is called back within the call that asked
    if (isIgnored) {
        callbackAction();
        co_return;
    }
    const std::shared_ptr<Content::Download> query = Content::AskMissingBytes(checkUpdateLabels);
    while (!query->done) co_await NextFrame();
    if (!query->error.empty()) FirebaseUtility::ErrorMessageHandle("AddressableManager.CheckUpdate size query: " + query->error);
    if (query->bytes > 0) {
        downloadTotalSize = query->bytes;
        OpenPopUp();
        co_return;
    }
    ClosePopUp();
    callbackAction();
}

void AddressableManager::OpenPopUp() {
    if (!StartLoadingViewController::instance) {
        Log::Error("CheckForUpdate:: POPUP NOT FOUND");
        return;
    }
    Log::Info("CheckForUpdate:: HAS POPUP");
    const Ref<Object> popUp = Instantiate(StartLoadingViewController::instance->DownloadPopUpPrefab, Object::FindAnywhere("Canvas"));
    popUpCache = popUp->GetComponentInChildren<DownloadPopUpViewController>();
    popUpCache->Init();
    callbackAction();  // the start screen sees the pop-up, and waits
}

void AddressableManager::ClosePopUp() {
    if (!popUpCache) return;
    Destroy(popUpCache->object);
    popUpCache = nullptr;
    if (StartLoadingViewController::instance) StartLoadingViewController::instance->SetLoadingObj(true);
}

// --- The download ---

void AddressableManager::StartDownload() {
    if (downloading || !popUpCache) return;
    downloadProgress = popUpCache->downloadProgress;
    downloading = StartRoutine(DownloadIEnumerator());
}

void AddressableManager::DownloadLater() {
    ClosePopUp();
    callbackAction();
}

Routine AddressableManager::DownloadIEnumerator() {
    Log::Info("~~~~~~~ ~~~~~~~ ~~~~~~~HANDLE DOWNLOAD~~~~~~~ ~~~~~~~ ~~~~~~~");
    const bool stayedAwake = std::exchange(Screen::staysAwake, true);
    downloadError.clear();
    for (const std::string& label : checkUpdateLabels) {
        co_await DownloadLabel(label);
        if (!downloadError.empty()) break;
    }
    Screen::staysAwake = stayedAwake;
    downloadInGame = false;
    if (!downloadError.empty()) {
        DownloadFailed();
        co_return;
    }
    ClosePopUp();
    Preferences::SetText("DownloadInited", "True");
    callbackAction();
    Log::Info("Start call clean bundle cache");
    Content::DeleteUnlisted();
    Log::Info("Clean bundle cache end");
}

// What is here already is skipped, so that a second try goes on where the first one broke off.
Routine AddressableManager::DownloadLabel(std::string label) {
    const std::shared_ptr<Content::Download> query = Content::AskMissingBytes({label});
    while (!query->done) co_await NextFrame();
    downloadError = query->error;
    if (!downloadError.empty() || query->bytes <= 0) co_return;

    ClearCacheForBundle(label);
    Log::Info("Download: " + label);
    const std::shared_ptr<Content::Download> download = Content::FetchLabel(label);
    while (!download->done) {
        if (downloadProgress) downloadProgress->UpdateDownloadProgress(download->progress);
        co_await NextFrame();
    }
    downloadError = download->error;
}

// Without a pop-up nobody could try again: the game goes on, and the next start asks anew.
void AddressableManager::DownloadFailed() {
    if (popUpCache) {
        popUpCache->DownloadErrorHandle(downloadError);
        return;
    }
    FirebaseUtility::ErrorMessageHandle("AddressableManager.DownloadIEnumerator: " + downloadError);
    callbackAction();
}

void AddressableManager::ClearCacheForBundle(const std::string& bundleName) {
    const std::vector<std::string> versions = Content::CachedVersions(bundleName);
    Log::Info("Cached versions of " + bundleName + ": " + ToText(versions.size()));
    for (const std::string& version : versions) {
        Log::Info("Delete cached version " + version);
        Content::DeleteCached(bundleName, version);
    }
}

void AddressableManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(checkUpdateLabels);
}

}  // namespace game
