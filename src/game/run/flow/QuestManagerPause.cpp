// The pause menu and its buttons.
#include "game/run/flow/QuestManager.h"

#include "engine/motion/Animator.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/HeroGroup.h"
#include "game/events/raid/RaidBossInGameViewController.h"
#include "game/run/ending/LeaveGameConfirmPopUpView.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/screens/Open.h"

namespace game {

constexpr float STANDING_TIME = 0.1f;  // below this time scale something waits for the player

void QuestManager::OnPause(bool paused) {
    if (!paused) return;
    if (GameManager::IsPlaying() && RaidBossInGameViewController::instance) {  // the game may end now: its newest hits count, too
        raidBossDamageUpdateTimer = 0;
        UpdateRaidBossHPRestartData(RaidBossInGameViewController::instance->damage);
    }
    GamePause(true);
}

void QuestManager::GamePause(bool isPause) {
    if (!GamePauseAnimator || !GameManager::IsPlaying() || isDrawWheelLoading) return;
    isPauseWanted = isPause;
    if (isPause) return;
    if (pauseTime.IsHeld()) ClosePauseMenu();
    else if (Time::scale >= STANDING_TIME) Log::Info("Failed to start game because Time.timeScale >= 0.1f");
}

// Only when the frame is over: it may still bring a defeat or a choice, which the menu would lock away. The fight doesn't go on
// while the player is away, or behind the box that asks to connect.
void QuestManager::OnLateUpdate() {
    const bool isWanted = std::exchange(isPauseWanted, false) || isAway || GameManager::instance->IsAskingToConnect();
    if (isWanted && GamePauseAnimator && GameManager::IsPlaying() && Time::scale >= STANDING_TIME) OpenPauseMenu();
}

void QuestManager::OpenPauseMenu() {
    StopRoutine(closePauseViewCoroutine);
    ShowEscapeCooldown();
    pauseTime.Set(this);
    pauseBack.Push(this, [this] { GamePause(false); });
    LevelManager::instance->HideAbilityDescriptionInPauseMenu();
    GamePauseAnimator->object->SetActive(true);
    GamePauseAnimator->Play("On");
    if (RaidBossInGameViewController::instance) RaidBossInGameViewController::instance->PauseGameMenuUpdate();
}

void QuestManager::ClosePauseMenu() {
    pauseTime.Release();
    pauseBack.Pop();
    closePauseViewCoroutine = StartRoutine(ClosePauseView());
    GamePauseAnimator->Play("Off");
}

Routine QuestManager::ClosePauseView() {
    co_await RealSeconds(0.2);  // real: a level-up may stop the time meanwhile
    HidePauseMenu();
}

void QuestManager::HidePauseMenu() {
    pauseTime.Release();
    pauseBack.Pop();
    GamePauseAnimator->object->SetActive(false);
}

void QuestManager::ShowEscapeCooldown() {
    const float left = static_cast<float>(escapeCDTimer - Time::now);
    EscapeBtnCDText->object->SetActive(left > 0);
    EscapeBtnCDImage->object->SetActive(left > 0);
    if (left <= 0) return;
    EscapeBtnCDText->text = ToText(static_cast<int>(std::ceil(left)));
    EscapeBtnCDImage->fill = left / ESCAPE_TIME_CD;
}

void QuestManager::TeleportButtonOnClick() {
    if (!pauseTime.IsHeld() || EscapeBtnCDImage->object->ActiveSelf()) return;
    escapeCDTimer = Time::now + ESCAPE_TIME_CD;
    MapManager::instance->MoveHeroToTeleportPoint(/*moveParty=*/true, /*useTeleport=*/true);
    GamePause(false);
}

void QuestManager::BackToTitleFromPause() {
    if (!pauseTime.IsHeld()) return;
    OpenPopUp<LeaveGameConfirmPopUpView>("LeaveGameConfirmBox", this, [this](LeaveGameConfirmPopUpView& box) {
        LeaveGamePopUp = box.object;
        box.Init();
    });
}

void QuestManager::CancelLeaveGame() {
    if (LeaveGamePopUp) LeaveGamePopUp->GetComponent<LeaveGameConfirmPopUpView>()->ClosePopUp();
}

void QuestManager::SkipButtonOnClick() {
    const Ref<Character> leader = RunState::LivingLeader();
    if (!leader || !GameManager::IsPlaying()) return;
    MapManager::instance->AllEnemyDropLoot();
    RunState::Party()->GameEndMovingAll(leader->object->Position());
    LevelManager::instance->StartRoutine(LevelManager::instance->MoveNextLevel());
}

}  // namespace game
