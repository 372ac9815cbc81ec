#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "game/Prelude.h"

namespace game {

class DownloadPopUpViewController;
class DownloadingProgressController;

// Makes the content ready at the start, and downloads what is missing when the player agrees.
class AddressableManager : public Component {
public:
    static inline Ref<AddressableManager> instance;

    std::vector<std::string> checkUpdateLabels;  // what must be here before the game starts, in the order of download
    std::int64_t downloadTotalSize = 0;          // bytes
    Ref<DownloadPopUpViewController> popUpCache;
    Ref<DownloadingProgressController> downloadProgress;
    bool downloadInGame = false;

    void Init(std::function<void()> cb);  // `cb` comes again when a download has ended
    void ReloadTranslation();
    void CheckUpdate();
    void StartDownload();
    void DownloadLater();
    static void ClearCacheForBundle(const std::string& bundleName);

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    Routine MeasureMissing(bool isIgnored);
    void OpenPopUp();
    void ClosePopUp();
    Routine DownloadIEnumerator();
    Routine DownloadLabel(std::string label);
    void DownloadFailed();

    std::function<void()> callbackAction;
    std::string downloadError;  // of the label that was tried last
    Routine downloading;
};

}  // namespace game
