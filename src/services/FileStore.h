#pragma once

#include <cstdint>
#include <string>

#include "services/Answer.h"

namespace services {

// Pictures and videos that all players share. Rights are those of the database, for "Files/" and the path.
class FileStore {
public:
    virtual ~FileStore() = default;

    // A file of more bytes than `cap` is a failure.
    virtual void Get(std::string path, std::int64_t cap, Reply<std::string> reply) = 0;
    virtual void Put(std::string path, std::string bytes, Reply<> reply = {}) = 0;
};

}  // namespace services
