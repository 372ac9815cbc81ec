#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/records/Value.h"

namespace services {

class Tree;

std::int64_t ValuesIn(const engine::Value& value);  // with all below it

using Changes = std::vector<std::pair<std::string, const engine::Value*>>;  // by path, in their order

// Who asks.
struct Caller {
    std::string id;  // empty: nobody is signed in
    bool isOperator = false;
    bool isOnDevice = false;  // that the account is bound to; any, as long as it is bound to none
    std::string game;         // that the account is bound to once it writes its device
    std::string origin;       // see Asker
};

// Who may read and write where, from content/server/rights.json. A right holds for a node and all below it;
// operators have all rights; what no rule names is theirs alone.
class Rights {
public:
    explicit Rights(const engine::Value& rules);

    bool MayRead(const Caller& caller, const std::string& path) const;
    // `tree`: as it is before the write; some rights depend on what would be replaced.
    bool MayWrite(const Caller& caller, const std::string& path, const engine::Value& value, Tree& tree) const;
    // Whether no node has become larger than it may be. `tree`: as it is once all that one asks to write is there.
    bool HaveRoom(const Caller& caller, const Changes& written, Tree& tree) const;
    // All nodes that a rule gives to this player alone.
    std::vector<std::string> OwnNodes(const std::string& id, Tree& tree) const;

private:
    enum class Who { Operators, Players, Device, Anyone, Claimant, Taker, Counter, Reporter };
    struct Rule {
        std::vector<std::string> parts;  // "*" is any part, "#" a whole number, "$me" within one the caller's id
        Who read = Who::Operators;
        Who write = Who::Operators;
        bool isSingle = false;     // what lies below the node can't be written by itself
        std::int64_t largest = 0;  // bytes of one write
        std::int64_t most = 0;     // bytes of the node with all below it; 0: any
    };
    static bool Allows(Who who, const Caller& caller, const std::string& path, const engine::Value& value, Tree& tree);
    static bool Matches(const Rule& rule, const std::vector<std::string>& path, const Caller& caller);
    static std::string NodeOf(const Rule& rule, const std::vector<std::string>& path);  // that it speaks of

    std::vector<Rule> rules;
};

}  // namespace services
