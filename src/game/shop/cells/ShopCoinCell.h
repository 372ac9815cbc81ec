#pragma once

#include <vector>

#include "game/shop/cells/ShopCell.h"

namespace game {

// Coins for gems, a few times a day.
class ShopCoinCell : public ShopCell {
public:
    Ref<Image> CellImage;
    Ref<Text> ValueText;
    Ref<Text> TimerText;                   // may be none
    int LimitCount = 0;                    // purchases a day; 0 or less: any number
    std::string RecordKey;                 // under which the save counts them
    std::vector<int> Values;               // coins for each of the four bands of player levels
    Refresh refreshType = Refresh::Daily;  // chooses only the countdown

    void Init() override;
    void UpdatePriceColor() override;  // and what the player's level brings
    void CellOnClick() override;
    void Buy(int count) override;  // always one
    void Explain(ConfirmToBuyController& box) override;
    void UpdateRefreshTimer(double deltatime) override;
    void ResetRefreshTimer() override { UpdateBoughtCount(/*updateRemainTime=*/true); }

    void Describe(Fields& f) override;

private:
    void SetUpCoinValue();
    void UpdateBoughtCount(bool updateRemainTime);
    std::string GetCoinPurchaseKey() const;

    int Value = 0;  // coins
    int boughtCount = 0;
    double remainSecond = 0;
    bool inited = false;
};

}  // namespace game
