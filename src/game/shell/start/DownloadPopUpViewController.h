#pragma once

#include <cstdint>
#include <string>

#include "game/Prelude.h"

namespace game {

class DownloadingProgressController;

// Asks for the download of missing content, and shows how it goes.
class DownloadPopUpViewController : public Component {
public:
    Ref<Object> AskDownloadView;
    Ref<Object> DownloadingView;
    Ref<Object> DownloadErrorView;
    Ref<Text> fileSizeText;
    Ref<Object> LaterDownloadStatement;
    Ref<Object> LaterButton;
    Ref<Object> PopUpRect;
    Ref<DownloadingProgressController> downloadProgress;
    Ref<Text> errorMsgText;

    void Init();
    void DownloadButtonHandle();
    void LaterButtonHandle();  // quits
    void DownloadErrorHandle(const std::string& msg);
    void CloseErrorPopUp();  // tries again when the download had begun
    static std::string FileSizeToString(std::int64_t bytes);

    void Describe(Fields& f) override;
};

}  // namespace game
