#pragma once

#include <cstdint>
#include <future>
#include <memory>
#include <stdexcept>
#include <string>

#include "engine/records/Value.h"
#include "services/server/Serve.h"

namespace services {

// How requests reach the server.
class Way {
public:
    // Ends a request that may have taken effect.
    struct NoAnswer : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    static inline std::string address;  // of a server program; empty: the server runs within the game
    static Way& Get();
    virtual ~Way() = default;

    // The answer, or what Serve throws instead. Throws Busy when it is to be asked again in the next frame.
    virtual std::future<engine::Value> Ask(const Asker& asker, const std::string& request, const engine::Value& arguments) = 0;
    // Takes in what has been answered, and waits for it up to so many seconds.
    virtual void Hear(double /*seconds*/) {}
    // Another number whenever the node may have changed since.
    virtual std::int64_t StateOf(const std::string& path) = 0;

private:
    static std::unique_ptr<Way> ToOwnServer();
    static std::unique_ptr<Way> ToFarServer(const std::string& address);
};

// The session of this game's player; empty when nobody is signed in.
struct Session {
    static inline std::string token;
};

// A request of whoever is signed in when it is made.
struct Request {
    explicit Request(std::string name, engine::Value arguments = {});
    // Answers once it is answered. Until then it throws Busy, or `waits`, as it does in simulated time. Afterwards it asks anew.
    engine::Value operator()(bool waits = false);
    void Ask();

    Asker asker;
    std::string name;
    engine::Value arguments;
    std::shared_ptr<std::future<engine::Value>> answer;  // that is awaited
};

}  // namespace services
