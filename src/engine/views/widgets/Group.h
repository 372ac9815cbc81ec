#pragma once

#include "engine/core/Component.h"

namespace engine {

// Fades all widgets below it together, or takes their input away.
class Group : public Component {
public:
    float alpha = 1;
    bool input = true;         // false: fingers reach what lies behind
    bool interactable = true;  // false: buttons are disabled, fields only look so; all still cover what is behind

    void Describe(Fields& f) override;
};

}  // namespace engine
