#pragma once

#include <cstdint>
#include <list>
#include <string>

#include "services/Database.h"

namespace services {

// The tree in the server's file. Changes of other processes are looked for ten times a second.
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
        bool told = false;
        std::string value;  // that it was told last, as JSON
        bool stopped = false;
    };
    void Tell(Listener& listener);

    std::list<Listener> listeners;
    int lastNumber = 0;
    int changes = 0;           // by this game, when it was looked at last
    std::int64_t version = 0;  // by others
    double nextLook = 0;       // real time
};

}  // namespace services
