#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

// Asks before an item takes the place of the cards for the selected minion's next level.
class MinionUpgradeItemConfirmPopUpView : public PopUpViewBase {
public:
    int Rarity = 0;  // the item, as MinionLevelUp counts them
    Ref<Text> TitleText;
    Ref<Text> ConfirmDescriptionText;
    Ref<Image> ItemIcon;

    void Init() override;
    void Init(int rarity);
    void ConfirmUseItem();

    void Describe(Fields& f) override;
};

}  // namespace game
