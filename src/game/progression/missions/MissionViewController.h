#pragma once

#include "game/Prelude.h"

namespace game {

class MissionViewController : public Component {
public:
    static inline Ref<MissionViewController> instance;

    void RefreshAllCell();

    void OnCreate() override;
};

}  // namespace game
