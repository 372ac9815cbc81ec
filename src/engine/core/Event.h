#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Entity.h"
#include "engine/core/World.h"
#include "engine/records/Fields.h"

namespace engine {

// An operation that content has bound: a component's described operation with an argument.
struct BoundCall {
    Ref<Component> target;
    std::string operation;
    Value argument;  // null: the event's own argument, if the operation takes one

    void Describe(Fields& f);
    // Authors write "Play" (of the nearest component that has it, here or above), "shopButton.Open",
    // ["Select", 3] with an argument, or an object with these members; an event takes one or a list of them.
    static bool Expand(const Value& written, Value& whole);
    static bool ExpandList(const Value& written, Value& whole);
};

// What an entity belongs to; itself when it is an object.
Ref<Object> ObjectOf(const Ref<Entity>& entity);

// Things to be told when something happens: those that content binds, and listeners added while running.
// One that fails doesn't keep the others from hearing of it.
// Listeners of owners that are gone are skipped; copies of a live object carry the bound calls only.
template <class... A> class Event {
public:
    std::vector<BoundCall> bound;

    // Answers the number to remove it by. Without an owner it stays until removed.
    int Add(const Ref<Entity>& owner, std::function<void(A...)> listener) {
        // What lives long hears from many that come and go.
        std::erase_if(listeners, [](const Listener& entry) { return entry.hasOwner && !entry.owner; });
        listeners.push_back({++lastNumber, owner, owner.IsSet(), std::move(listener)});
        return lastNumber;
    }
    int Add(std::function<void(A...)> listener) { return Add(nullptr, std::move(listener)); }
    void Remove(int number) {
        std::erase_if(listeners, [number](const Listener& entry) { return entry.number == number; });
    }
    void RemoveAll() { listeners.clear(); }  // the bound calls stay
    bool Empty() const { return listeners.empty() && bound.empty(); }

    void Invoke(A... arguments) {
        const std::vector<BoundCall> boundNow = bound;  // a listener may change the lists
        const std::vector<Listener> listenersNow = listeners;
        for (const BoundCall& call : boundNow) {
            Value argument = call.argument;
            if constexpr (sizeof...(A) == 1 && (std::is_constructible_v<Value, A> && ...))
                if (argument.IsNull()) argument = Value(arguments...);
            World::Try(ObjectOf(call.target), [&] { CallByName(call.target, call.operation, argument); });
        }
        for (const Listener& entry : listenersNow)
            if (!entry.hasOwner || entry.owner) World::Try(ObjectOf(entry.owner), [&] { entry.call(arguments...); });
    }

    void Describe(Fields& f) { FIELDS(bound); }
    static bool Expand(const Value& written, Value& whole) { return BoundCall::ExpandList(written, whole); }

private:
    struct Listener {
        int number;
        Ref<Entity> owner;
        bool hasOwner;
        std::function<void(A...)> call;
    };
    std::vector<Listener> listeners;
    int lastNumber = 0;
};

}  // namespace engine
