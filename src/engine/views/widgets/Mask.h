#pragma once

#include "engine/core/Component.h"

namespace engine {

// Cuts off what the widgets below it draw outside its rectangle; fingers don't reach it there either.
class Mask : public Component {
public:
    float cornerRadius = 0;  // units; half the side makes a circle, more cuts off too much

    void Describe(Fields& f) override;
};

}  // namespace engine
