#pragma once

#include "game/Prelude.h"

namespace game {

// The overlay that is shown while a scene loads.
class LoadingScreenController : public Component {
public:
    static inline Ref<LoadingScreenController> instance;

    Ref<Text> messageText;  // a tip

    void UnloadLoadingScreen();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    Routine UploadTraceWhenSlow();
};

}  // namespace game
