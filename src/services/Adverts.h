#pragma once

#include <functional>
#include <string>

namespace services {

// Videos that the player watches for a reward.
class Adverts {
public:
    // Each Show ends, in a later frame, with `failed` or with `closed`. `rewarded` comes before or after `closed`, and only
    // when the video was watched to its end.
    struct Listener {
        std::function<void()> rewarded;
        std::function<void()> closed;
        std::function<void(int code)> failed;
    };

    virtual ~Adverts() = default;

    virtual void Init(const std::string& appKey, Listener listener) = 0;
    virtual bool HasVideo() const = 0;  // false without a network
    virtual void Show(const std::string& placement) = 0;
    virtual void Pause(bool paused) = 0;  // the application is in the background
};

}  // namespace services
