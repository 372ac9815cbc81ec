#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/motion/Clip.h"

namespace engine {

class Posing;

// Plays single clips on its object, widgets included. Without a name, a call means the first clip.
class ClipPlayer : public Component {
public:
    std::vector<std::shared_ptr<ClipSet>> clips;
    std::string playOnEnable;  // name of a clip; empty: none
    bool realTime = false;

    // From its start, or its end when the speed is below 0. An unknown name is logged, and false.
    bool Play(std::string_view name = {}, float speed = 1);
    bool PlayFrom(std::string_view name, float seconds, float speed = 1);
    bool PlayBackwards(std::string_view name = {}) { return Play(name, -1); }
    // Shows this moment of a clip and stays there.
    void Freeze(std::string_view name, float seconds);
    void Stop();  // stays as it is

    bool IsPlaying(std::string_view name = {}) const;  // without a name: any
    bool Has(std::string_view name) const { return Find(name) != nullptr; }
    float Length(std::string_view name = {}) const;                // seconds; 0 for an unknown clip
    float Seconds() const { return static_cast<float>(seconds); }  // since its start

    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f) override;

private:
    friend class Motions;
    void Advance(double delta);
    std::shared_ptr<const Clip> Find(std::string_view name) const;
    void PlayNamed(const std::string& name) { Play(name); }
    void PlayNamedBackwards(const std::string& name) { Play(name, -1); }

    std::shared_ptr<const Clip> clip;
    std::shared_ptr<Posing> posing;
    double seconds = 0;
    float speed = 0;       // 0: stands still
    bool atStart = false;  // events at its very start are still due
};

}  // namespace engine
