#pragma once

#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/text/Numbers.h"
#include "game/Prelude.h"
#include "services/Database.h"

namespace game {

// Maps and lists of the online tree, whether it gives them as objects or as lists with holes. Each throws when a
// key or value isn't what it must be.
class SnapshotReader {
public:
    template <class K, class V> static void Convert(const services::Snapshot& node, OrderedMap<K, V>& to) {
        for (const services::Snapshot& child : node.Children()) ReadValue(child, to[KeyOf<K>(child)]);
    }

    // In the order of their keys, without gaps.
    template <class T> static void Convert(const services::Snapshot& node, std::vector<T>& to) {
        std::map<int, T> sorted;
        for (const services::Snapshot& child : node.Children()) ReadValue(child, sorted[KeyOf<int>(child)]);
        for (auto& [index, value] : sorted) to.push_back(std::move(value));
    }

    // What isn't a whole number is left out.
    template <class K> static void ConvertCounts(const services::Snapshot& node, OrderedMap<K, int>& to) {
        for (const services::Snapshot& child : node.Children()) {
            const std::optional<int> count = ParseInt(child.Text());
            if constexpr (std::is_same_v<K, int>) {
                if (const std::optional<int> key = ParseInt(child.Key()); key && count) to[*key] = *count;
            } else if (count) {
                to[child.Key()] = *count;
            }
        }
    }

private:
    template <class K> static K KeyOf(const services::Snapshot& child) {
        if constexpr (std::is_same_v<K, std::string>) {
            return child.Key();
        } else {
            const std::optional<int> key = ParseInt(child.Key());
            if (!key) throw std::runtime_error("\"" + child.Key() + "\" is no whole number");
            return *key;
        }
    }
    template <class V> static void ReadValue(const services::Snapshot& child, V& value) {
        if constexpr (std::is_same_v<V, std::string>) value = child.Text();
        else FromValue(child.Get(), value);
    }
};

}  // namespace game
