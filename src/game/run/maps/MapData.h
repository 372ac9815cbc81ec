#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

class AbilityScriptableObject;
class BuffScriptableObject;

// On the root of a map.
class MapData : public Component {
public:
    Ref<Object> spawnPoint;
    Ref<Object> extraLight;  // template of a light that follows the hero; may be none
    std::vector<std::shared_ptr<BuffScriptableObject>> buffsToPlayers;
    std::vector<std::shared_ptr<AbilityScriptableObject>> abilitiesToEnemies;

    void ClearMap();
    void AddExtraLight(const Ref<Object>& hero);

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
