#pragma once

#include "game/shop/icons/ProductIcon.h"

namespace game {

struct BundleContent;

// The reward of one track in one row of the pass that is open.
class BattlePassRewardIcon : public ProductIcon {
public:
    static constexpr float UNLOCK_SECONDS = 1.5f;

    int passIndex = 0;  // its track
    Ref<Text> AmountText;
    Ref<Object> CellObject;
    Ref<Object> LockedObject;       // its track isn't bought
    Ref<Object> LevelBehindObject;  // its row isn't reached
    Ref<Object> ClaimRemindObject;
    Ref<Object> ClaimedObject;
    Ref<Object> BackgroundGlow;
    Ref<ClipPlayer> LevelUpGlow;
    std::shared_ptr<BundleContent> cachedContent;

    using ProductIcon::Init;
    void Init(const std::shared_ptr<BundleContent>& content, int index, bool isScoreReached);  // none: the track has a gap
    void UpdateCellState(bool isScoreReached);                                                 // once reached, it stays so
    bool IsClaimable() const { return ClaimRemindObject->ActiveSelf(); }
    void RedeemContent();  // if it is claimable
    void ShowUnlockAnim();
    void OnClickHandle();

    void Describe(Fields& f) override;

private:
    int cachedVerticalIndex = 0;  // its row
    bool cachedIsScoreReached = false;
};

}  // namespace game
