#pragma once

#include "game/Prelude.h"

namespace game {

class DownloadingProgressController : public Component {
public:
    Ref<Text> progressPercentageText;
    Ref<Image> progressBarImage;

    void UpdateDownloadProgress(float percent);  // 0 to 1

    void Describe(Fields& f) override;
};

}  // namespace game
