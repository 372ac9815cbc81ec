#include "engine/drawing/renderers/Particles.h"
#include "game/control/input/InputController.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/rooms/Room.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(BonusRoom);

void BonusRoom::Init() {
    const bool appears = Random::Value() <= appearChanceRate;
    if (appears) Room::Init();
    if (!appears || isTriggered) Destroy(object);
}

void BonusRoom::TriggerRoom() {
    Room::TriggerRoom();
    if (m_particleSystem) StartRoutine(OpenAfterEffect());
    else OpenSelectView();
}

Routine BonusRoom::OpenAfterEffect() {
    m_particleSystem->Play();
    co_await Seconds(0.5);
    // Meanwhile the party may have fallen, or reached another choice or the portal.
    while (!GameManager::IsPlaying()) co_await NextFrame();
    OpenSelectView();
}

void BonusRoom::OpenSelectView() {
    if (roomType == RoomType::Devil) return RoomClear();
    InputController::instance->blockUsingSkill = true;
    LevelManager::instance->selectAbilityRoom = this;
    GameManager::instance->currGameState = GameManager::GameState::GameLoad;
    if (roomType == RoomType::FairyRoom) LevelManager::instance->DisplayAbilitySelectView(/*fairy=*/true);
    else LevelManager::instance->ShowAngelBlessUI();
}

void BonusRoom::RoomClear() {
    LevelManager::instance->UnblockUsingSkill();
    Room::RoomClear();
    RecordAsCleared();
    QuestManager::instance->SaveRestartGameData(/*nextMap=*/false);
    Destroy(object);
}

void BonusRoom::Describe(Fields& f) {
    Room::Describe(f);
    FIELDS(roomType, appearChanceRate, m_particleSystem);
}

}  // namespace game
