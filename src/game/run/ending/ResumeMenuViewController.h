#pragma once

#include <string>

#include "game/Prelude.h"

namespace game {

struct RestartGameData;

// On the title screen: go on with the run that was stored, or give it up. The back key does neither.
class ResumeMenuViewController : public Component {
public:
    Ref<Text> LevelText;
    Ref<Text> LevelNameText;
    Ref<Image> ResumeLevelBannerImage;  // of a special level

    void ResumeGame();
    void GiveUpRestartData();

    void OnStart() override;
    void Describe(Fields& f) override;

private:
    void ShowAct(const RestartGameData& stored);
    void ShowSpecialLevel(const RestartGameData& stored);
};

}  // namespace game
