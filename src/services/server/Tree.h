#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "engine/records/Value.h"
#include "services/server/Sql.h"

namespace services {

// The tree of values, as rows of its leaves.
class Tree {
public:
    explicit Tree(Sql& sql);

    // Without a leading "/"; empty is the root. Throws Refused for a path that no node may have.
    static std::string Clean(std::string_view path);
    static std::string Join(const std::string& path, const std::string& below);

    // Throws Refused when there are more bytes.
    engine::Value Read(const std::string& path, std::int64_t most = std::numeric_limits<std::int64_t>::max());
    void Write(const std::string& path, const engine::Value& value);
    std::vector<std::string> Keys(const std::string& path);  // of the nodes right below it
    bool HasValueAbove(std::string_view path);               // a write there would remove it,
    bool HasValueBelow(const std::string& path);             // and all of this

private:
    struct Leaf {
        std::string path;
        engine::Value value;
    };
    using Leaves = std::vector<Leaf>;
    static void Flatten(const std::string& path, const engine::Value& value, Leaves& into);
    static engine::Value Build(Leaves& leaves, std::size_t begin, std::size_t end, std::size_t offset);

    Sql& sql;
};

}  // namespace services
