#pragma once

#include <optional>
#include <string>

namespace services {

// Hands a file over to the player, to pass on: a phone's share sheet, a desktop's folder of pictures.
class Sharing {
public:
    virtual ~Sharing() = default;

    // Answers where the player finds it; none: it failed. The file may be replaced afterwards.
    virtual std::optional<std::string> Share(const std::string& file) = 0;
};

}  // namespace services
