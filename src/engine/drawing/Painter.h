#pragma once

#include <vector>

#include "engine/drawing/DrawList.h"

namespace engine {

class Light;
class Renderer;

// Knows all that shows in the world, and draws what an eye sees of it.
class Painter {
public:
    static void Enter(Renderer& renderer);
    static void Leave(Renderer& renderer);
    static const std::vector<Renderer*>& Renderers();

    struct Sight {
        Eye eye;
        int layers = -1;          // bit 1 << layer
        bool sky = false;         // else what is there stays
        bool upsideDown = false;  // pictures count their rows from the top
        bool portrait = false;    // in a light of its own, without fog
        bool bare = false;        // solids only, as a GroundPicture keeps them
        bool vignette = false;
        Light* light = nullptr;  // none: the scene's
    };
    static bool SeesNothing(const Sight& sight);  // but the sky
    // Into the frame that is bound.
    static void Draw(const Sight& sight, const std::vector<Renderer*>& renderers);
    static void Draw(const Sight& sight, DrawList& list);
    // Draws nothing in every way that there is. A driver compiles a shader when it is first used, which would stall a fight.
    static void Rehearse();

    // Since the last picture began.
    struct Figures {
        int calls;  // to the driver that draw something
        int solids, quads;
        double seconds;  // of the processor, without the driver
    };
    static Figures figures;
};

}  // namespace engine
