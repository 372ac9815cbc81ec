#pragma once

#include "game/Prelude.h"

namespace game {

// The beams of all lightning in a run. Made when the first is needed.
class LightningManager : public Component {
public:
    static inline Ref<LightningManager> instance;

    Ref<Object> lightningHitEffect;  // template
    static void Make();              // during a run, unless there is one or it is on its way
    void CastBeam(const Ref<Object>& from, const Ref<Object>& to, float time);

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
