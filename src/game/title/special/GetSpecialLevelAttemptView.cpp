#include "game/title/special/GetSpecialLevelAttemptView.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/SpecialLevelInfoData.h"
#include "game/shell/screens/PopUpViewBase.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/special/SpecialLevelDifficultyCell.h"
#include "game/title/special/SpecialLevelDungeonCell.h"
#include "game/title/special/SpecialLevelViewController.h"

namespace game {

REGISTER(GetSpecialLevelAttemptView);

static bool CanPayForAttempt() { return Save().iap_gem >= SpecialLevelViewController::REFRESH_PRICE; }

int GetSpecialLevelAttemptView::AttemptsLeft(const SpecialLevelInfoData& dungeon) {
    return dungeon.RefreshCountPerDay - Save().sl_todayRefreshQuestCounts.Get(dungeon.LevelKey);
}

void GetSpecialLevelAttemptView::Init(const Ref<SpecialLevelDungeonCell>& dungeon) {
    Init();
    cell = dungeon;
    RemainCountText->text = ToText(AttemptsLeft(*cell->data));
    PriceText->text = ToText(SpecialLevelViewController::REFRESH_PRICE);
    PriceText->color = CanPayForAttempt() ? SpecialLevelDifficultyCell::ENOUGH : SpecialLevelDifficultyCell::LACKING;
}

void GetSpecialLevelAttemptView::BuyAttemptOnClick() {
    if (CanPayForAttempt()) SpecialLevelViewController::instance->RefreshSpecialLevelPlayCount(cell);
    else ShopViewController::instance->DisplayGemsNotEnoughPopUp();
    ClosePopUp();
}

void GetSpecialLevelAttemptView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(RemainCountText, PriceText);
    CALLS(BuyAttemptOnClick);
}

}  // namespace game
