#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"

namespace game {

class Character;

// Lets a party and some enemies fight in a sample scene, for those who make models, motions and effects.
class SampleFight : public Component {
public:
    std::vector<std::string> party;  // templates; the leader first
    std::vector<std::string> enemies;
    float distance = 3;  // metres between the two sides
    float HP = 300;
    float attack = 12;

    void OnStart() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void Describe(Fields& f) override;

private:
    void Place(const std::string& key, int index, bool isEnemy);
    Ref<Character> Nearest(const Character& to, bool isEnemy) const;

    std::vector<Ref<Character>> units;  // the leader first
    glm::vec3 view{0};                  // of the camera, from the leader
    bool hasView = false;
};

}  // namespace game
