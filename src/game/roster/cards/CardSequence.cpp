#include "game/roster/cards/CardSequence.h"

#include "game/progression/draws/screen/NewLuckyDrawUIController.h"
#include "game/run/ending/GameEndViewController.h"
#include "game/run/flow/QuestManager.h"

namespace game {

bool CardSequence::TryGoOn() {
    const Ref<GameEndViewController> screen = QuestManager::instance ? QuestManager::instance->gameEndViewController : nullptr;
    if (!screen) return true;
    if (!screen->CheckCanOpenNextCard()) return false;
    screen->OpenNextCard();
    return true;
}

void CardSequence::CardClosed() {
    if (NewLuckyDrawUIController::instance) NewLuckyDrawUIController::instance->UnlockNextCardDisplay();
}

}  // namespace game
