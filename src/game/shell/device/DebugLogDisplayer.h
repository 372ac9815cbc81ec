#pragma once

#include <string>

#include "engine/core/Log.h"
#include "game/Prelude.h"

namespace game {

// Collects the engine's log and uploads it: at moments of trouble, and when the player taps the screen's
// upper left corner five times.
class DebugLogDisplayer : public Component {
public:
    static inline Ref<DebugLogDisplayer> instance;

    static constexpr std::size_t MAX_LENGTH = 256 * 1024;  // bytes that are kept, the latest ones
    std::string myLog;

    // `additionalPath`: the folder, or with `completePath` the whole path. `hide`: without sound and message.
    void UpdateLog(const std::string& additionalPath, bool hide, bool completePath);
    void HandleLog(const std::string& logString, const std::string& stackTrace, Log::Kind type);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    std::string UploadPath(const std::string& folder, bool hide) const;

    double timer = 0;  // Time::real until which the next tap counts
    int tapCount = 0;
    int listener = 0;
};

}  // namespace game
