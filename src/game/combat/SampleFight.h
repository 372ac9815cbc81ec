#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"

namespace game {

// Lets a party and some enemies fight in a sample scene, for those who make models, motions and effects.
class SampleFight : public Component {
public:
    std::vector<std::string> party;         // templates; the leader first
    std::vector<std::string> enemies;
    float distance = 3;                     // metres between the two sides
    float HP = 300;
    float attack = 12;

    void OnStart() override;
    void Describe(Fields& f) override;

private:
    void Place(const std::string& key, int index, int count, bool isEnemy);
};

} // namespace game
