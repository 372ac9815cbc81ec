#pragma once

#include <memory>

#include "game/Prelude.h"

namespace game {

class Buff;
class CharactorAction;

// A placed thing that gives its buff to the units around it.
class Totem : public Component {
public:
    std::shared_ptr<Buff> buff;
    Ref<CharactorAction> characterAction;  // that placed it
    Routine hideCoroutine;

    Routine HideSelf();

    void Describe(Fields& f) override;
};

}  // namespace game
