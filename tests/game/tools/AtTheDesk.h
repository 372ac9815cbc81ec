#pragma once

#include "engine/views/input/Finger.h"
#include "game/Play.h"
#include "services/Ask.h"

// An operator who has opened a tool and signed in, on 10 September 2025.
inline void OpenTool(const std::string& scene, const std::string& settings = "{}") {
    Play("operator anna@example.org \"a long secret\"; settings " + settings + "; scene " + scene +
         "; set clock 2025-09-10T12:00:00; run 0.5");
    if (scene == "GiftSender") Play("type LoginName anna");
    Play("call parts/SignInAsOperator.txt");
}
