#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/Prelude.h"
#include "services/Answer.h"

namespace game {

// A change of one event of the live settings. It is compared with what the server holds in the moment of writing, not with
// what the editor has loaded, and is stored together with the event's entry in the editors' list.
struct EventChange {
    // Why nothing was written. Both are empty when the request itself has failed.
    struct Refusal {
        std::string mistake;
        std::string deletes;  // what would go, for a question; the same change with this as `mayDelete` then does it
    };

    std::string key;               // "Event_Fair"
    Value::Members values;         // by path below the event; null removes
    Value::Members editorsValues;  // the same below the editors' tree
    bool isNew = false;            // and must not exist
    std::string adds;              // a product or token item, by its path, that must not exist; empty: none
    std::string mayDelete;         // what the operator has agreed to lose

    bool MustAsk(const Refusal& refusal) const { return !refusal.deletes.empty() && refusal.deletes != mayDelete; }
    void Send(const services::Reply<std::shared_ptr<const Refusal>>& reply) const;

private:
    void Apply(Value& settings, Refusal& refusal) const;  // this and the next throw a Form::Mistake
    void CheckAgainstOthers(const Value& events) const;
};

}  // namespace game
