#pragma once

#include "game/events/leaderboards/RankingEventManager.h"

namespace game {

class BattlePassPlayerProgressBar;
class BattlePassRewardCell;
class BattlePassRewardInfo;
class PopUpViewBase;
class Waiting;

// A ranking event's pass, inside a pop-up: its rewards are claimed here, and its tracks and levels bought.
class BattlePassRewardViewController : public Component {
public:
    static constexpr int PAID_FOR_UNLOCK_PRICE = 150;  // gems a level

    Ref<BattlePassPlayerProgressBar> ProgressBar;   // may be none
    std::vector<Ref<Object>> UnlockPassButtonObjs;  // by track; none for the free one, empty where that is all
    Ref<BattlePassRewardCell> cellTemplate;
    Ref<Object> CellContainer;
    Ref<Rect> PaidForUnlockRowTrans;  // buys a level; stands at the first row that isn't reached
    Ref<Text> PaidForUnlockPriceText;
    Ref<BattlePassRewardInfo> rewardInfo;
    Ref<Button> RedeemAllButton;

    std::shared_ptr<RankingEvent> cachedEvent;
    std::array<bool, 3> PurchasedPass{true};  // by track
    int playerClearedLevel = 0;

    void Init(const std::shared_ptr<RankingEvent>& rankingEvent);  // holds the input until table and record are there, or can't be read
    void RedeemAllButtonOnClick();
    void UpdateRedeemAllButton();
    int RowsToReach() const;
    void ShowNewScore();  // the server has taken a result, or levels that were bought

    // --- Purchases ---
    void PurchasePassButtonOnClick(int index);
    void UnlockPass(int index);  // that track was bought
    void SetPassPurchaseButtonActive(int index, bool isActive);
    void PaidForUnlockLevel();
    void PaidForUnlockLevelApply(int count);
    void ClosePurchasePopUp();  // of a track or of levels, if one is open

    void Describe(Fields& f) override;

private:
    void ReadTableAndRecord(const RankingEventManager::RecordReply& reply);
    void Build(const services::Answer& answer, const RankingEventManager::Record& record);
    void ShowProgress(const RankingEventManager::Record& record);
    void ScrollToNextReward();
    int ReachedRows() const;
    void PlaceLevelOffer();

    std::vector<Ref<BattlePassRewardCell>> cells;
    Ref<PopUpViewBase> purchasePopUp;
    std::shared_ptr<Waiting> waiting;  // until the first answer
    bool hasFailed = false;            // which the player was told
};

}  // namespace game
