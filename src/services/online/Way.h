#pragma once

#include <atomic>
#include <cstdint>
#include <future>
#include <memory>
#include <stdexcept>
#include <string>

#include "engine/records/Value.h"
#include "services/server/Serve.h"

namespace services {

struct Request;

// How requests reach the server.
class Way {
public:
    // Ends a request that may have taken effect.
    struct NoAnswer : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    static inline std::string address;                  // of a server program; empty: the server runs within the game
    static inline std::atomic<bool> isAnother = false;  // see IsServerAnother
    static Way& Get();
    virtual ~Way() = default;

    // The answer, or what Serve throws instead. Throws Busy when it is to be asked again in the next frame.
    virtual std::future<engine::Value> Ask(const Request& request) = 0;
    virtual void Send() {}  // what was asked since the last time, at the end of a frame
    // Another number whenever a node may have changed since.
    virtual std::int64_t State() = 0;

private:
    static std::unique_ptr<Way> ToOwnServer();
    static std::unique_ptr<Way> ToFarServer(const std::string& address);
};

// The session of this game's player; empty when nobody is signed in.
struct Session {
    static inline std::string token;
};

// Thrown while an answer is on its way. It comes, or the way ends the request.
struct Awaited : Busy {
    explicit Awaited(bool isOfFile) : isOfFile(isOfFile) {}
    bool isOfFile;  // nobody waits behind it
};

// A request of whoever is signed in when it is made.
struct Request {
    explicit Request(std::string name, engine::Value arguments = {});
    // Answers once it is answered. Until then it throws Awaited, or `waits`, as it does in simulated time. Afterwards it asks anew.
    engine::Value operator()(bool waits = false);
    void Ask();
    bool IsOfFile() const { return name == "GetFile" || name == "PutFile"; }

    Asker asker;
    std::string name;
    engine::Value arguments;
    std::shared_ptr<std::future<engine::Value>> answer;  // that is awaited
};

}  // namespace services
