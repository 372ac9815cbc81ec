#pragma once

#include <optional>
#include <string>

#include "player/script/fight/Dangers.h"

namespace game {
class Character;
}

namespace script {

// Leads the party through a map. It looks at the game's objects, but acts only by the stick and by taps.
class Fighter {
public:
    Fighter(float care, engine::Random& chance) : chance(chance), dangers(care, chance) {}

    // Decides what to do now. A skill takes some frames.
    void Act(game::Character& leader);

    // Anything that brings the end of the run nearer: a foe is hurt, or the way to a goal gets shorter than it ever was.
    void NoteProgress() { progressAt = engine::Time::real; }
    double SecondsWithoutProgress() const { return engine::Time::real - progressAt; }
    const std::string& Intent() const { return intent; }

private:
    void WatchFoes();
    bool Dodge(const glm::vec3& here);
    void Attack(game::Character& leader, const game::Character& foe);
    void UseSkill(game::Character& leader);
    void WalkOn(game::Character& leader);
    void WalkTo(const glm::vec3& here, const engine::Ref<engine::Object>& goal);
    glm::vec3 AroundPools(const glm::vec3& here, const glm::vec3& direction) const;
    bool IsImpatient() const;

    engine::Random& chance;
    Dangers dangers;
    std::string intent;  // for the message when it can't get on

    double progressAt = engine::Time::real;
    float foesHP = 0;
    std::map<engine::Ref<engine::Object>, float> nearestWays;  // metres, by goal
};

}  // namespace script
