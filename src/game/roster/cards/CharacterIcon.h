#pragma once

#include <memory>

#include "game/Prelude.h"

namespace game {

class HeroScriptData;

// A small portrait of a hero or minion.
class CharacterIcon : public Component {
public:
    Ref<Object> TimeLimitObj;

    void Init(const std::shared_ptr<HeroScriptData>& data, bool showType);

    void Describe(Fields& f) override;
};

}  // namespace game
