#pragma once

#include "game/Prelude.h"

namespace game {

class ShopDrawCell;

// A button that offers something for watching an advert. It can be pressed when its owner allows it and a video is ready.
class AdsCell : public Component {
public:
    Ref<Object> AdsIcon;
    Ref<Object> FreeIcon;               // shown instead while a pass skips adverts
    Ref<Text> FreeIconText;             // the free uses that are left; may be none
    Ref<Text> DoubleRewardStaminaText;  // only on offers that cost stamina too
    Ref<ShopDrawCell> drawCell;         // only on a chest, which sets it
    bool MustAds = false;               // no pass skips this one
    bool isForceAdsNextTime = false;    // a pass skips it only `ForcePlayingCount` times
    int ForcePlayingCount = 0;

    void OnClickHandle(int index);  // an AdsManager::RewardedContent

    // --- For the screen that owns the offer ---
    void SceneAllowToClick(bool resetForcePlay);
    void SceneBlockToClick();
    void AbilityCellInit();
    void AbilityCellPlayFinishCallback();  // after each use
    void AdsCellSetSkipAdsText();
    void UpdateStaminaText();
    void CheckAvailableVideo();

    void OnCreate() override;
    void OnEnable() override;
    void Describe(Fields& f) override;

private:
    Routine PollForVideo();
    Routine ReportNoVideo();
    void ShowForStamina(int index);
    void Show(int index);
    void ShowUsesLeft();
    bool IsFree() const;

    Ref<Button> button;
    bool isVideoReady = false;
    bool isAllowToClick = false;
    bool isForceAds = false;
    int requiredStamina = 0;
    int adsPlayCount = 0;
    Routine polling, noVideoReport;
};

}  // namespace game
