#pragma once

namespace game {

// Where a message of a run stands: in the world, or at a place of the screen.
enum class MessageShowLocation {
    MessageCanvas,
    MainCanvasCustom,
    MainCanvasBottomCenter,
    MainCanvasTopCenter,
    MainCanvasCenterUpper,
    MainCanvasCenterLower,
};

}  // namespace game
