#pragma once

#include "game/run/hazards/PathFollower.h"

namespace game {

class EnemySpawnRoom;

// A cart that rolls through a map and waits in each room until that is cleared.
class MiniCarObject : public PathFollower {
public:
    static inline Ref<MiniCarObject> instance;  // none on most maps

    Ref<Track> roadMeshCreator;  // whose rails it lays as it starts; may be none
    float originSpeed = 0;
    Ref<EnemySpawnRoom> triggeredRoom;  // where it waits

    void CarContinue(const Ref<EnemySpawnRoom>& room);

    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f) override;

private:
    Routine SlowDown();

    Routine CarSpeedSlowDownCoroutine;
};

}  // namespace game
