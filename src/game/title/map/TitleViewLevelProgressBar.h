#pragma once

#include "game/Prelude.h"

namespace game {

struct LevelReward;

// The world page's panel of the act that is shown: its name, how far the player has come, and what its end gives.
class TitleViewLevelProgressBar : public Component {
public:
    Ref<Text> LevelTitleText;
    Ref<Text> LevelNameText;
    Ref<Image> ProgressBarFill;
    Ref<Object> BossRewardObject;  // carries a LevelRewardDisplayController
    Ref<ClipPlayer> BossBlipAnim;
    std::vector<Ref<Object>> LandmarkArrows;     // to the act before, to the next
    std::vector<Ref<Object>> CamLandmarkArrows;  // the same in the camera booth
    Ref<Object> PlayerExpBonusObj;
    Ref<Object> DropRateBonusObj;

    int currLandmarksIndex = 0;  // the act that is shown
    int maxLevelLandmark = 0;    // highest act reached on the displayed difficulty

    static std::string LevelTitleTextString(int landmark, bool forceEn);  // "Act 3"

    // True: `currLevel` lies beyond what is reached, and the title moves back to `maxLevel`.
    bool ChangeGameMode(int currLevel, int maxLevel);
    void UpdateCurrIndex(int index);
    void UpdateBlipViews();  // fill, reward and bonuses
    void UpdateEventBonus();
    void UpdateLevelArrow();
    void UpdateTitleText();

    // Shows the save's notRedeemLevel being reached and hands out what it gives; ends in the title's EndRedeemLevelHandle.
    void StartClearLevelAnim();

    void Describe(Fields& f) override;

private:
    float Progress();                          // 0 to 1
    float ShareOfAct(int reachedLevel) const;  // of the shown one
    Routine ClearLevelAnim();
    Routine FillTo(float fill);
    Routine FlyGems(int amount);
    bool HandOut(const LevelReward& reward);
};

}  // namespace game
