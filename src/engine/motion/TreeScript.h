#pragma once

#include <string>
#include <vector>

#include "engine/records/Fields.h"

namespace engine {

// What a behaviour tree does, from content/trees. docs/motion.md tells how it is written.
struct TreeScript : Asset {
    struct Node {
        enum class Kind {
            Sequence,  // one after the other, until one fails
            Selector,  // one after the other, until one succeeds
            Parallel,  // all at once; fails when one fails, succeeds when all have
            Repeat,    // its child again and again, `times` or for ever, until it fails
            Invert,    // succeeds when its child fails
            Task,
        };
        Kind kind = Kind::Task;
        std::vector<Node> children;
        int times = -1;
        std::string task;  // "Wait" seconds, "Succeed", "Fail", or a member of a component beside the tree
        std::vector<Value> arguments;
        int index = 0;  // in the whole tree
    };
    Node root;
    int nodeCount = 0;

    void Describe(Fields& f);
    static bool Expand(const Value& written, Value& whole);
};

}  // namespace engine
