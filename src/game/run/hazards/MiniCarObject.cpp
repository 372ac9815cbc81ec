#include "game/run/hazards/MiniCarObject.h"

#include "engine/physics/Collider.h"
#include "game/run/rooms/Room.h"

namespace game {

REGISTER(MiniCarObject);

void MiniCarObject::OnStart() {
    instance = this;
    originSpeed = speed;
    if (roadMeshCreator) roadMeshCreator->Rebuild();
}

void MiniCarObject::OnTriggerEnter(Collider& other) {
    const Ref<EnemySpawnRoom> room = other.GetComponent<EnemySpawnRoom>();
    if (!room || room->allClear || room->isTreasureEnemyTrigger || CarSpeedSlowDownCoroutine) return;
    triggeredRoom = room;
    CarSpeedSlowDownCoroutine = StartRoutine(SlowDown());
}

Routine MiniCarObject::SlowDown() {
    constexpr int STEPS = 20;
    for (int step = 0; step < STEPS; ++step) {
        speed = std::max(speed - originSpeed / STEPS, 0.f);
        co_await Seconds(0.05);
    }
    speed = 0;  // whatever rounding has left
}

void MiniCarObject::CarContinue(const Ref<EnemySpawnRoom>& room) {
    if (room != triggeredRoom) return;
    StopRoutine(CarSpeedSlowDownCoroutine);
    speed = originSpeed;
}

void MiniCarObject::Describe(Fields& f) {
    PathFollower::Describe(f);
    FIELDS(roadMeshCreator);
}

}  // namespace game
