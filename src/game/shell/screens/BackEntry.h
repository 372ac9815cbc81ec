#pragma once

#include <functional>

#include "game/Prelude.h"

namespace game {

// An open view's place among what the back key closes.
class BackEntry {
public:
    void Push(const Ref<Entity>& owner, std::function<void()> close);  // pushed again, it moves to the top
    void Pop();                                                        // nothing when it was not pushed, or is gone already

private:
    int token = 0;
};

}  // namespace game
