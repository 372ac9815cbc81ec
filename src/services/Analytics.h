#pragma once

#include <string>
#include <string_view>

#include "engine/records/Value.h"

namespace services {

// What players do, for those who balance the game. Nothing answers, nothing waits.
class Analytics {
public:
    enum class Progression { Start, Complete, Fail };

    virtual ~Analytics() = default;
    virtual void Start() = 0;
    virtual void Progress(Progression status, std::string_view first, std::string_view second, std::string_view third) = 0;
    virtual void Spend(std::string_view currency, float amount, std::string_view itemType, std::string_view itemId) = 0;
};

}  // namespace services
