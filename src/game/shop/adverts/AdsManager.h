#pragma once

#include "game/Prelude.h"

namespace game {

// Rewarded adverts. One for the whole application.
class AdsManager : public Component {
public:
    static inline Ref<AdsManager> instance;

    bool isTracking = false;  // the player allowed it

    void OnCreate() override;
};

}  // namespace game
