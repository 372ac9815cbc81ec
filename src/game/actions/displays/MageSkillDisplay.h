#pragma once

#include <vector>

#include "engine/motion/Tween.h"
#include "game/Prelude.h"

namespace game {

// The orbs around a mage, each with its circle on the ground, lit as her SP allow. It sits beside her ActionManager.
class MageSkillDisplay : public Component {
public:
    Ref<Object> ballsMaster;  // carries the orbs; its ClipPlayer has "MageBall"
    Ref<Object> groundMagicMaster;
    std::vector<Ref<Particles>> balls;
    std::vector<Ref<Renderer>> GroundCircle;  // one for each orb
    std::vector<float> requiredSP;            // for one orb, for two, …
    Ref<Particles> castSpellParticile;
    int ball = 0;  // asked for last

    // Below 0 she casts with so many: the orbs are drawn in, and the effect lasts `castTime` seconds.
    void ShowBall(int count, float castTime);
    void ClearBalls() { Light(0); }

    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    void Light(int count);
    void ShowCast(int count, float castTime);
    Sequence Shrink(const Ref<Object>& master);

    int lit = -1;  // orbs; -1: as they were authored
    Sequence groundSequence;
    Sequence ballSequence;
    bool hasSequences = false;
};

}  // namespace game
