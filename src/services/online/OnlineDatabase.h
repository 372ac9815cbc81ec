#pragma once

#include <cstdint>
#include <list>
#include <string>

#include "services/Database.h"
#include "services/online/Way.h"

namespace services {

// The server's tree.
class OnlineDatabase : public Database {
public:
    void Read(std::string path, Reply<Snapshot> reply) override;
    void Write(std::string path, engine::Value value, Reply<> reply) override;
    void Update(std::string path, engine::Value::Members values, Reply<> reply) override;
    void Transact(std::string path, Change change, Reply<Snapshot> reply) override;
    int Listen(std::string path, Reply<Snapshot> listener) override;
    void StopListening(int number) override;
    std::string NewKey() override;

    void TellListeners();  // once a frame

private:
    struct Listener {
        int number = 0;
        std::string path;
        Reply<Snapshot> reply;
        std::int64_t state = -1;      // of the node, when it was read last
        std::optional<Request> read;  // that isn't answered yet
        std::string value;            // that it was told last, as JSON
        bool stopped = false;
    };
    void Tell(Listener& listener);

    std::list<Listener> listeners;
    int lastNumber = 0;
};

}  // namespace services
