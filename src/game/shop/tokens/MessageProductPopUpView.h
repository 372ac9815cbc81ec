#pragma once

#include <string>

#include "game/shell/screens/SubBox.h"

namespace game {

struct MPStoreProduct;

// A story that is bought page by page. Each page pays some gems, once.
class MessageProductPopUpView : public SubBox {
public:
    Ref<Text> MessageText;
    Ref<Text> CurrPageIndexText;
    Ref<Button> GetUnlockRewardButton;
    Ref<Text> RewardText;

    void DisplayView(const std::shared_ptr<MPStoreProduct>& _mpProduct, const std::string& _eventKey, int index);
    void SwitchPage(int dir);  // round and round
    void GetUnlockRecord();

    void Describe(Fields& f) override;

private:
    void Refresh();
    bool IsUnlocked() const;
    bool IsRewardDue() const;
    std::string RewardMark() const;

    std::shared_ptr<MPStoreProduct> mpProduct;
    std::string eventKey;
    int currPageIndex = 0;
};

}  // namespace game
