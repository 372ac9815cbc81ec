/*
 * Runs a room that may or may not appear and, when entered, offers the player a choice. Init draws
 * the chance and removes the room if it fails; TriggerRoom opens the view, after an effect if
 * there is one. The room then stays registered with the level manager, and RoomClear lifts the
 * block on skills, records the room and destroys it.
 */
#include "engine/drawing/renderers/Particles.h"
#include "engine/text/Numbers.h"
#include "game/control/input/InputController.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RestartGameData.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/rooms/Room.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(BonusRoom);

// Drawn once for a sub-level: a run that was killed finds what it has left.
static float Luck() {
    std::optional<RestartGameData>& record = QuestManager::instance->restartData;
    if (!record) return Random::Value();
    const std::string key = "BonusRoom-" + ToText(LevelManager::instance->subLevel);
    // The default of -1 can't be a draw, so a negative value means that nothing is stored yet.
    const float drawn = record->LoadOtherParameters(key, -1);
    if (drawn >= 0) return drawn;
    const float luck = Random::Value();
    record->SaveOtherParameters(key, luck);
    return luck;
}

void BonusRoom::Init() {
    // With a chance of 0.3, a draw of 0.25 keeps the room and 0.4 removes it. While a record
    // exists, rooms with a chance below 1 on the same sub-level share one draw.
    const bool appears = (appearChanceRate < 1 ? Luck() : Random::Value()) <= appearChanceRate;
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
    while (!GameManager::IsPlaying() || !RunState::LivingLeader()) co_await NextFrame();
    OpenSelectView();
}

void BonusRoom::OpenSelectView() {
    // This kind offers no choice: it is cleared at once, and skills are never blocked for it here.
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
    // Recorded before the object is destroyed, as the record is made by the room itself.
    RecordAsCleared();
    Destroy(object);
}

void BonusRoom::Describe(Fields& f) {
    Room::Describe(f);
    FIELDS(roomType, appearChanceRate, m_particleSystem);
}

}  // namespace game
