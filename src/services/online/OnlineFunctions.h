#pragma once

#include <string>

#include "services/FileStore.h"
#include "services/Functions.h"

namespace services {

class OnlineFunctions : public Functions {
public:
    void Call(std::string name, engine::Value argument, Reply<engine::Value> reply) override;
};

// Files in the server's database; those that it lacks come from content/server/files.
class OnlineFileStore : public FileStore {
public:
    void Get(std::string path, std::int64_t cap, Reply<std::string> reply) override;
    void Put(std::string path, std::string bytes, Reply<> reply) override;
};

}  // namespace services
