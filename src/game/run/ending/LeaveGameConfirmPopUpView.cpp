#include "game/run/ending/LeaveGameConfirmPopUpView.h"

#include "engine/views/Views.h"
#include "game/events/raid/RaidBossInGameViewController.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(LeaveGameConfirmPopUpView);

void LeaveGameConfirmPopUpView::Init() {
    LeaveGameMessageText->SetTerm(RaidBossInGameViewController::instance ? "EndGame_LeaveGameMsg" : "Msg_LeaveGame");
    PopUpViewBase::Init();
}

void LeaveGameConfirmPopUpView::QuitGameConfirm() {
    if (!RaidBossInGameViewController::instance) return GameManager::instance->BackToMainFromPause();
    QuestManager::instance->HidePauseMenu();
    ClosePopUp();
    GameManager::instance->GameOver(0);
}

void LeaveGameConfirmPopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(LeaveGameMessageText);
    CALLS(QuitGameConfirm);
}

}  // namespace game
