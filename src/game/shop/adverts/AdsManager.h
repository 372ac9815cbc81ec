#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/Prelude.h"
#include "game/shell/screens/Holds.h"

namespace game {

class AdsCell;
class AngelBlessViewController;
class PlayerSaveData;
class QuestManager;
class ShopDrawCell;
class UIHold;

// Shows a rewarded advert while the game stands still, and grants its reward. One for the whole application.
class AdsManager : public Component {
public:
    static inline Ref<AdsManager> instance;

    enum class RewardedContent {
        None,
        GetStamina,
        GameEndEarning,
        ReliveParty,
        RerollAbilities,
        AngelRoom,
        FreeChestNormal,
        FreeChestEpic,
        SpinWheel,
        GameEndDouble,
        GameEndQuad,
    };

    std::string APP_KEY;     // this application's id at the advert service
    bool isTracking = true;  // the player allows it; nothing asks him

    // Who holds a pass that skips adverts is rewarded at once, unless `forcePlay`. Ignored while another advert shows.
    void ShowRewardedVideo(RewardedContent rewardType, const Ref<AdsCell>& adsCell, bool forcePlay);
    void ShowRewardedVideo(const Ref<ShopDrawCell>& cell, const Ref<AdsCell>& adsCell, bool forcePlay);  // for a chest

    void OnCreate() override;
    void OnStart() override;
    void OnPause(bool paused) override;
    void Describe(Fields& f) override;

private:
    Routine ShowRewardedVideoCore();
    void RewardedVideoAdRewardedEvent();
    Routine RewardWhenClosed();
    void Closed();
    Routine OfferReviveAgainUnlessRewarded();
    void FailToShowCallback(std::optional<int> code);
    void GoOn();
    void HideBlock();
    void Reward();
    void Grant(RewardedContent reward);

    RewardedContent currReward = RewardedContent::None;
    Ref<AdsCell> cachedAdsCell;
    Ref<ShopDrawCell> cachedDrawCell;
    Ref<QuestManager> offeredIn;  // the run that the offer belongs to, if any
    std::shared_ptr<PlayerSaveData> offeredTo;
    Ref<AngelBlessViewController> angel;    // who has made the offer, if any; another may stand there by then
    std::function<void()> rewardElsewhere;  // given when the player has left the wheel, the end screen or the shop by then
    bool isShowing = false;                 // a video is on the screen
    TimeHold time;
    bool sentFinished = false;  // a reward without a close was reported
    Routine afterClose;
    std::shared_ptr<UIHold> block;
};

}  // namespace game
