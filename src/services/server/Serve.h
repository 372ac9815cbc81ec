#pragma once

#include <stdexcept>
#include <string>

#include "engine/records/Value.h"

namespace services {

class Server;

// Thrown by a request's work: ends it as failed.
struct Refused : std::runtime_error {
    Refused(int code, const std::string& message) : std::runtime_error(message), code(code) {}
    int code;
};
// Thrown while another process holds the database: the request is tried again in the next frame.
struct Busy : std::runtime_error {
    Busy() : std::runtime_error("another program has locked the database") {}
};

// Who asks.
struct Asker {
    std::string session;  // its secret; empty: nobody is signed in
    std::string device;   // its id
    std::string game;     // tells the running one from one that has a copy of its data folder, with the same session
    std::string origin;   // the network address that it asks from; empty: the player's own machine, where nothing is bounded
};

// Does what is asked, under the rights of who asks, and answers the result. Throws when it can't.
engine::Value Serve(Server& server, const Asker& asker, const std::string& request, const engine::Value& arguments);

// A request that the server knows:
//     const Handler time("GetServerTimestamp", [](Server& server, const Asker&, const Value&) -> Value { return server.Now(); });
struct Handler {
    using Work = engine::Value (*)(Server&, const Asker&, const engine::Value& arguments);

    Handler(const char* request, bool isWhole, Work work);
    Handler(const char* request, Work work) : Handler(request, true, work) {}

    const bool isWhole;  // all of it happens in one transaction, or nothing
    const Work work;
};

}  // namespace services
