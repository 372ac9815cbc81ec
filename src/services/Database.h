#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/records/Value.h"
#include "services/Answer.h"

namespace services {

// What stood at a path of the tree when it was read.
class Snapshot {
public:
    Snapshot() = default;
    Snapshot(std::string key, engine::Value value);

    bool Exists() const { return !Get().IsNull(); }
    const engine::Value& Get() const;                    // null when there is nothing
    std::string Text() const { return Get().ToText(); }  // of any kind: JSON when it is no text
    std::string Json() const { return Get().ToJson(); }  // compact
    const std::string& Key() const { return key; }       // last part of the path

    // Those that hold something: whole-number keys first, in their order, then the others by their bytes.
    std::vector<Snapshot> Children() const;
    Snapshot Child(std::string_view path) const;

private:
    std::string key;
    std::shared_ptr<const engine::Value> whole;  // keeps `value`, which may lie deep in it
    const engine::Value* value = nullptr;
};

// A tree of values that all players share. What an account may read and write is checked at every request.
//
// A path is "User/7f3/iap_gem", with or without a leading "/". One with an empty part, with control characters
// or . # $ [ ] is refused. Nulls, empty maps and empty lists are not stored. A map whose keys are small whole
// numbers may come back as a list, with nulls where a number is missing, if these are the fewer.
class Database {
public:
    virtual ~Database() = default;

    virtual void Read(std::string path, Reply<Snapshot> reply) = 0;
    // Replaces what was there with all below it; null deletes.
    virtual void Write(std::string path, engine::Value value, Reply<> reply = {}) = 0;
    // Writes many paths below `path`, all or none, in this order. What they don't name stays.
    virtual void Update(std::string path, engine::Value::Members values, Reply<> reply = {}) = 0;

    // Nobody else's change comes between reading and writing. The function answers the new value, or none to
    // give up, which ends the request as cancelled. It may run several times; the last one counts.
    // It also runs when the reply's owner is gone, so give it values only.
    using Change = std::function<std::optional<engine::Value>(const engine::Value& current)>;
    virtual void Transact(std::string path, Change change, Reply<Snapshot> reply = {}) = 0;

    // Told once as soon as it can be, then at every change, whoever makes it. Answers the number to stop it by.
    virtual int Listen(std::string path, Reply<Snapshot> listener) = 0;
    virtual void StopListening(int number) = 0;

    // A new key below which to write; later ones sort after earlier ones.
    virtual std::string NewKey() = 0;
};

}  // namespace services
