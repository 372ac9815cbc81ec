#pragma once

#include <vector>

#include "engine/drawing/DrawList.h"
#include "engine/drawing/Gl.h"

namespace engine {

class Camera;
class Renderer;

// Knows all that shows, and draws what a camera sees of it.
class Painter {
public:
    static void Enter(Renderer& renderer);
    static void Leave(Renderer& renderer);
    static const std::vector<Renderer*>& Renderers();

    // Into the frame that is bound.
    static void Draw(DrawList& list, const std::vector<Renderer*>& renderers, int layers);

    // Of the last picture.
    struct Figures {
        int calls;                      // to the driver that draw something
        int solids, quads;
        double seconds;                 // of the processor, without the driver
    };
    static Figures figures;
};

} // namespace engine
