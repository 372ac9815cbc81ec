#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"
#include "game/shell/audio/Sound.h"

namespace game {

// Brings a scene's sounds to the audio manager, starts its music, and goes.
class AudioSubManager : public Component {
public:
    std::vector<std::shared_ptr<Sound>> sounds;
    int defaultMusicIndex = -1;  // -1: the music goes on

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
