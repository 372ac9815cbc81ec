/*
 * Runs a pair of wheels after a treasure monster: a free spin on the main one, then a spin of
 * SubWheel that an advert pays for. The main wheel's end plays a clip, whose follow-up offers the
 * advert; the second wheel has no clip and closes both soon after its spin. Spinning or closing
 * strikes the owed spin from the run's record.
 */
#include "game/shop/wheels/TreasureMonsterLuckyDrawWheelView.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/combat/enemies/TreasureEnemy.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RestartGameData.h"
#include "game/run/flow/RunState.h"
#include "game/shop/adverts/AdsCell.h"

namespace game {

REGISTER(TreasureMonsterLuckyDrawWheelView);

void TreasureMonsterLuckyDrawWheelView::Init(bool isEvent) {
    const int left = isEvent ? Save().tm_todayEventTreasureCount : Save().tm_todayTreasureCount;  // this one is taken off already
    // The count is already lowered for this wheel, so 2 left is shown as 3.
    remainText->SetTerm("Msg_remainingToday", {ToText(left + 1)});
    Init();
    if (!SubWheel) return;
    // The second wheel gets only its link and its segments here; the back entry stays with the
    // main wheel, which does the closing.
    SubWheel->mainWheel = this;
    SubWheel->FillSegments();
}

// The run owes the free spin no longer. That reaches the disk together with the prize.
static void ForgetOwedSpin() {
    std::optional<RestartGameData>& record = QuestManager::instance->restartData;
    if (!record || RunState::Is(RunState::State::GameOver)) return;
    // Both keys go, whichever kind of monster left the wheel.
    record->perLiveParameters.erase(TreasureEnemy::DEFAULT_LUCKY_DRAW_WHEEL_KEY);
    record->perLiveParameters.erase(TreasureEnemy::EVENT_LUCKY_DRAW_WHEEL_KEY);
    record->Save();
}

bool TreasureMonsterLuckyDrawWheelView::StartDrawing() {
    if (!LuckyBagDrawWheelView::StartDrawing()) return false;
    ForgetOwedSpin();
    return true;
}

void TreasureMonsterLuckyDrawWheelView::OnRotateAnimationComplete() {
    // The buttons stay hidden and the back key held while the clip plays, as the base method isn't
    // called.
    if (MoveToNextAnimController) MoveToNextAnimController->Play("Wheel_MoveToNext");
    else StartRoutine(CloseSoon());
}

// The free spin doesn't come back.
void TreasureMonsterLuckyDrawWheelView::OnAnimationCompleteFollowUp() {
    SetSpinning(false);
    // Has to follow SetSpinning, which shows the draw button again.
    DrawButtonObj->SetActive(false);
    adsCell->object->SetActive(true);
    adsCell->SceneAllowToClick(/*resetForcePlay=*/false);
}

void TreasureMonsterLuckyDrawWheelView::SpinSubWheel() { SubWheel->DrawButtonOnClick(); }

// The player sees the new balance first.
Routine TreasureMonsterLuckyDrawWheelView::CloseSoon() {
    co_await RealSeconds(0.6);
    CloseView();
}

void TreasureMonsterLuckyDrawWheelView::CloseView() {
    if (mainWheel) return mainWheel->CloseView();
    LuckyBagDrawWheelView::CloseView();
    // Leaving without a spin gives the free one up too.
    ForgetOwedSpin();
    QuestManager::instance->isDrawWheelLoading = false;
}

void TreasureMonsterLuckyDrawWheelView::Describe(Fields& f) {
    LuckyBagDrawWheelView::Describe(f);
    FIELDS(SubWheel, MoveToNextAnimController, adsCell, remainText);
    CALLS(OnAnimationCompleteFollowUp);
}

}  // namespace game
