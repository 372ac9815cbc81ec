#pragma once

#include <glm/vec4.hpp>

#include "engine/records/Fields.h"

namespace engine {

// A distance for each side: one number for all, two for left and right and for top and bottom, or left, top, right, bottom.
void DescribeSides(Fields& fields, const char* name, glm::vec4& sides);

}  // namespace engine
