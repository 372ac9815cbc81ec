#pragma once

#include "game/Prelude.h"

namespace game {

class LimitEvent;

// The store for an event's own tokens.
class EventMPStoreView : public Component {
public:
    static inline Ref<EventMPStoreView> instance;

    void SetEventEnded(const LimitEvent& event, bool hasEnded);  // shows its end cover, when it is that event's store
};

}  // namespace game
