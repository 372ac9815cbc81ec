#pragma once

#include <string>

namespace services {

// The device that the game runs on. All of it are settings, which a test or a script may change while it runs.
// Its clock is engine::DateTime::UtcNow, its folder engine::Files::DataFolder.
struct Device {
    static const std::string& Id();     // stays the same for a data folder
    static void SetId(std::string id);  // until the process ends

    static inline std::string version = "1.0";  // of the game: major.minor
    static inline std::string platform = "Android";
    static inline std::string model = "Computer";
    static inline std::string operatingSystem = "Linux";
    static inline bool hasNetwork = true;  // without, requests to services fail
};

}  // namespace services
