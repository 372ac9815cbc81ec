#pragma once

#include <string>

namespace services {

// The system's browser and mail program.
class WebPages {
public:
    virtual ~WebPages() = default;

    virtual bool Open(const std::string& address) = 0;  // false: refused, or nothing can show it
};

}  // namespace services
