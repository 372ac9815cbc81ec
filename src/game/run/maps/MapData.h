#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

class AbilityScriptableObject;
class BuffScriptableObject;
class Room;

// On the root of a map: sets it up in its first frame, and cleans up before the next one comes.
class MapData : public Component {
public:
    Ref<Object> spawnPoint;
    Ref<Object> extraLight;                                                    // template of a light that follows the hero; may be none
    std::vector<std::shared_ptr<BuffScriptableObject>> buffsToPlayers;         // while the party is here
    std::vector<std::shared_ptr<AbilityScriptableObject>> abilitiesToEnemies;  // likewise
    std::vector<Ref<Room>> rooms;
    bool isWon = false;  // its last boss lies: nothing here hurts the party any more

    // --- Notes of its author; the run doesn't read them ---
    float levelDifficulty = 0;
    bool isMapMustAppear = false;
    int addStage = 0;

    void Init();
    void ClearMap();
    void Win();              // takes all traps away, and what foes have in the air or on the ground
    void BuffParty() const;  // with `buffsToPlayers`
    void AddExtraLight(const Ref<Object>& hero);
    static std::int64_t CoinValue(int level, float multiplier, int enemies);

    void OnStart() override { Init(); }
    void Describe(Fields& f) override;

private:
    void ShareOutRewards() const;
    void ApplyBuffs() const;
    void RemoveBuffs() const;
};

}  // namespace game
