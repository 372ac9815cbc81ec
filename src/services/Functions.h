#pragma once

#include <string>

#include "engine/records/Value.h"
#include "services/Answer.h"

namespace services {

// Operations that run on the server, with its rights.
class Functions {
public:
    virtual ~Functions() = default;

    virtual void Call(std::string name, engine::Value argument, Reply<engine::Value> reply) = 0;
};

}  // namespace services
