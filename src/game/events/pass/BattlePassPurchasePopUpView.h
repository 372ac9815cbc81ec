#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class ShopItemCell;
struct BundleContent;
struct RaidBossBattlePassScriptableObject;

// A line of what a track holds in all.
class BattlePassPurchaseRewardContentContainer : public Component {
public:
    Ref<Image> Icon;
    Ref<Text> Description;

    void Init(const BundleContent& content, int amount);  // removes itself for a kind that it can't show

    void Describe(Fields& f) override;
};

// Offers one track of a raid's pass.
class BattlePassPurchasePopUpView : public PopUpViewBase {
public:
    Ref<ShopItemCell> IAPCell;
    Ref<BattlePassPurchaseRewardContentContainer> contentTemplate;
    Ref<Object> RewardContentContainer;

    using PopUpViewBase::Init;
    void Init(const std::string& eventKey, const RaidBossBattlePassScriptableObject& pass);

    void Describe(Fields& f) override;
};

}  // namespace game
