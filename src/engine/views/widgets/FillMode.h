#pragma once

namespace engine {

// How a picture or shape is filled: from the left, from the bottom, or clockwise from the top.
enum class FillMode { Whole, Horizontal, Vertical, Radial };

}  // namespace engine
