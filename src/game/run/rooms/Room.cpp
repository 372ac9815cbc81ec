#include "game/run/rooms/Room.h"

#include "engine/drawing/renderers/Particles.h"
#include "engine/physics/Collider.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/combat/units/Minion.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RestartGameData.h"
#include "game/run/rooms/TutorialManager.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(Room);
REGISTER(CheckPointRoom);
REGISTER(RoomObstacle);

Ref<Hero> LeaderOf(const Collider& collider) {
    const Ref<Hero> hero = collider.GetComponent<Hero>();
    return hero.As<Minion>() ? nullptr : hero;
}

void SetAllActive(const std::vector<Ref<Object>>& objects, bool active) {
    for (const Ref<Object>& each : objects)
        if (each) each->SetActive(active);
}

bool Room::IsRecordedAsCleared() const {
    const auto& record = QuestManager::instance->restartData;
    return record && std::ranges::count(record->triggeredRooms, SimpleVector3(object->Position())) > 0;
}

void Room::Init() {
    isTriggered = IsRecordedAsCleared();
    SetAllActive(clearAppearGameObjects, isTriggered);
}

// Stored at once with what it gave, which a resumed run can't earn again.
void Room::RecordAsCleared() const {
    auto& record = QuestManager::instance->restartData;
    if (!record) return;
    if (!IsRecordedAsCleared()) record->triggeredRooms.emplace_back(object->Position());
    QuestManager::instance->SaveRestartGameData(/*nextMap=*/false);
}

void Room::OnTriggerEnter(Collider& other) {
    if (!isTriggered && !triggerLocked && !pendingTrigger && LeaderOf(other)) pendingTrigger = StartRoutine(TriggerWhenPlaying());
}

void Room::OnTriggerExit(Collider& other) {
    if (!isTriggered && !triggerLocked && LeaderOf(other)) StopRoutine(pendingTrigger);
}

Routine Room::TriggerWhenPlaying() {
    while (!GameManager::IsPlaying()) co_await NextFrame();
    TriggerRoom();
}

void Room::TriggerRoom() {
    isTriggered = true;
    if (!hasTriggerTutorial) return;
    TutorialManager::instance->ShowTutorialPhase(onTriggerTutorial);
    if (onTriggerTutorial.tutorialIndex == InGameTutorial::KeepMoving)
        FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::Tutorial, {"06_Keep Moving"});
}

void Room::RoomClear() {
    if (hasClearTutorial) TutorialManager::instance->ShowTutorialPhase(onClearTutorial);
}

void Room::AllRoomClear() { SetAllActive(clearAppearGameObjects, true); }

void Room::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(triggerLocked, clearAppearGameObjects);
}

void CheckPointRoom::Describe(Fields& f) {
    Room::Describe(f);
    FIELDS(loadPoint, saveFX);
}

void RoomObstacle::OnEnable() {
    SetAllActive(obstacles, false);
    if (obstacles.empty()) return;
    for (int i = 0; i < willOpenCount; ++i)  // one without a use in this run has gone
        SetAllActive({obstacles[static_cast<std::size_t>(Random::Range(0, static_cast<int>(obstacles.size())))]}, true);
}

void RoomObstacle::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(obstacles, willOpenCount);
}

}  // namespace game
