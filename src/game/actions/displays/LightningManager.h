#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

class Sound;

// The beams of all lightning in a run. Made when the first is needed.
class LightningManager : public Component {
public:
    static inline Ref<LightningManager> instance;

    Ref<Object> lightningPrefab;        // template of a beam, with a Line
    Ref<Object> LightningEffectPrefab;  // template, shown on whom it strikes
    std::shared_ptr<Sound> ThunderSound;

    static void Make();  // during a run, unless there is one; it takes a few frames
    void CastBeam(const Ref<Object>& from, const Ref<Object>& to, float time);

    void OnCreate() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    struct LightingChain {
        Ref<Line> beam;
        Ref<Object> from;
        Ref<Object> to;
        double endTime = 0;  // game time

        void Stretch() const;
    };

    std::vector<LightingChain> activatedBeams;
    std::vector<Ref<Line>> hidBeams;
};

}  // namespace game
