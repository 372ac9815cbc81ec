#pragma once

#include "services/Adverts.h"

namespace services {

// Shows a plain page that counts down a few seconds.
class EmbeddedAdverts : public Adverts {
public:
    void Init(const std::string& appKey, Listener listener) override;
    bool HasVideo() const override;
    void Show(const std::string& placement) override;
    void Pause(bool) override {}  // the page counts frames, and none pass in the background

private:
    Listener listener;
};

}  // namespace services
