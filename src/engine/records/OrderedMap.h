#pragma once

#include <initializer_list>
#include <list>
#include <stdexcept>
#include <unordered_map>
#include <utility>

namespace engine {

// A map that keeps the order in which its keys came. An entry stays where it is until it is removed.
template <class K, class V> class OrderedMap {
public:
    using key_type = K;
    using mapped_type = V;
    using value_type = std::pair<const K, V>;
    using List = std::list<value_type>;
    using iterator = typename List::iterator;
    using const_iterator = typename List::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> entries) {
        for (const value_type& entry : entries) insert_or_assign(entry.first, entry.second);
    }
    OrderedMap(const OrderedMap& other) { *this = other; }
    OrderedMap(OrderedMap&&) noexcept = default;
    OrderedMap& operator=(const OrderedMap& other) {
        if (this == &other) return *this;
        clear();
        for (const value_type& entry : other) insert_or_assign(entry.first, entry.second);
        return *this;
    }
    OrderedMap& operator=(OrderedMap&&) noexcept = default;

    iterator begin() { return entries.begin(); }
    iterator end() { return entries.end(); }
    const_iterator begin() const { return entries.begin(); }
    const_iterator end() const { return entries.end(); }
    std::size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }

    iterator find(const K& key) {
        auto found = index.find(key);
        return found == index.end() ? entries.end() : found->second;
    }
    const_iterator find(const K& key) const {
        auto found = index.find(key);
        return found == index.end() ? entries.end() : const_iterator(found->second);
    }
    bool contains(const K& key) const { return index.contains(key); }
    V& at(const K& key) {
        auto found = find(key);
        if (found == end()) throw std::out_of_range("no such key in the map");
        return found->second;
    }
    const V& at(const K& key) const { return const_cast<OrderedMap*>(this)->at(key); }
    // The entry's value, or the given one when there is no entry.
    V Get(const K& key, V otherwise = {}) const {
        auto found = find(key);
        return found == end() ? otherwise : found->second;
    }
    V& operator[](const K& key) {
        auto found = find(key);
        return found != end() ? found->second : Append(key, V{})->second;
    }
    std::pair<iterator, bool> insert_or_assign(const K& key, V value) {
        auto found = find(key);
        if (found == end()) return {Append(key, std::move(value)), true};
        found->second = std::move(value);
        return {found, false};
    }
    std::size_t erase(const K& key) {
        auto found = index.find(key);
        if (found == index.end()) return 0;
        entries.erase(found->second);
        index.erase(found);
        return 1;
    }
    iterator erase(iterator at) {
        index.erase(at->first);
        return entries.erase(at);
    }
    void clear() {
        index.clear();
        entries.clear();
    }
    bool operator==(const OrderedMap& other) const { return entries == other.entries; }

private:
    iterator Append(const K& key, V value) {
        entries.emplace_back(key, std::move(value));
        auto last = std::prev(entries.end());
        index.emplace(key, last);
        return last;
    }

    List entries;
    std::unordered_map<K, iterator> index;
};

}  // namespace engine
