#pragma once

#include <functional>
#include <string>

#include "game/Prelude.h"
#include "services/Answer.h"

namespace game {

// Writes that carry a right and lie beside the save: a paid pass's end, a new player's week, an event's result, a bought level.
//
// Each is an entry of the save until the server has it. So it is stored in one write with what it cost or what came with it, survives
// a kill, a log-out and "Clear data", and goes with the save to another device or address. It is sent once the online save holds it,
// and again after each failure. docs/services.md has an example.
class Outbox {
public:
    // Writes one entry for the account in use, and replies how that ended. It may come a second time for the same entry, also from
    // another device, and must then change nothing. Where nothing is left to be done (the event is over), it replies that all is well.
    using Sender = std::function<void(const std::string& key, const Value& what, services::Reply<> reply)>;
    struct Kind {
        Kind(std::string name, Sender sender);  // static, beside the sender
    };

    // The caller changes the save before or after it, in the same frame. An entry of the same kind and key that still waits is
    // replaced.
    static void Put(const std::string& kind, const std::string& key, const Value& what);
    static Value Waiting(const std::string& kind, const std::string& key);  // null: nothing

    static void Send();  // all that wait; called whenever both copies of the save agree
};

}  // namespace game
