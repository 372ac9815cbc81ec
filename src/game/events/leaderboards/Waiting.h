#pragma once

#include <memory>

#include "game/Prelude.h"

namespace game {

// A callback that does nothing once its owner is gone.
template <class F> auto WhileThere(const Ref<Entity>& owner, F function) {
    return [owner, function = std::move(function)](const auto&... answer) {
        if (owner) function(answer...);
    };
}

// Holds the input and shows the purchase block with its spinner, for as long as it lives.
class Waiting {
public:
    explicit Waiting(const Ref<Entity>& owner);

private:
    std::shared_ptr<class UIHold> hold;
};

}  // namespace game
