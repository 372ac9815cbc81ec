#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class SpecialLevelDungeonCell;
class SpecialLevelInfoData;

// Sells a dungeon's plays of the day once more.
class GetSpecialLevelAttemptView : public PopUpViewBase {
public:
    Ref<Text> RemainCountText;
    Ref<Text> PriceText;

    static int AttemptsLeft(const SpecialLevelInfoData& dungeon);  // to be bought today

    void Init(const Ref<SpecialLevelDungeonCell>& dungeon);
    void BuyAttemptOnClick();

    void Describe(Fields& f) override;

private:
    using PopUpViewBase::Init;

    Ref<SpecialLevelDungeonCell> cell;
};

}  // namespace game
