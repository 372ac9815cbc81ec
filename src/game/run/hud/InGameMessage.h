#pragma once

#include <string>

#include "game/Prelude.h"
#include "game/run/hud/MessageShowLocation.h"

namespace game {

class Character;

// Words that somebody says during a run, or a hint. They go by themselves.
class InGameMessage : public Component {
public:
    Ref<Text> MessageText;
    bool standsInWorld = false;  // its places are metres there, not units of the screen
    Ref<Object> LockedTarget;    // that it follows
    glm::vec3 offset{0};         // from that one

    // Without a target it stands at `pos`. `time` in seconds; 0: as long as it takes to read.
    void Init(const std::string& msg, const glm::vec3& pos, const glm::vec3& offset, const Ref<Character>& target, float time);
    void AdjustMessagePosition(MessageShowLocation location);
    void ForceEndMessage();

    void OnLateUpdate() override;
    void Describe(Fields& f) override;

private:
    Routine DestroyCountDown(float time);

    glm::vec3 place{0};
};

}  // namespace game
