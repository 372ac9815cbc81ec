#pragma once

#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "game/Prelude.h"

namespace game {

// The rows of a designer's table by ID. IDs are sparse.
template <class T> class IdTable {
public:
    using Rows = std::vector<std::shared_ptr<T>>;
    static constexpr int HIGHEST_ID = 99999;  // every ID up to the highest one in use takes memory

    explicit IdTable(std::string name = {}) : name(std::move(name)) {}

    // None for an ID without a row, which is logged once.
    const std::shared_ptr<T>& operator[](int id) const {
        static const std::shared_ptr<T> none;
        if (Has(id)) return byID[static_cast<std::size_t>(id)];
        if (missing.insert(id).second) Log::Warning(name + " has no row " + std::to_string(id));
        return none;
    }
    bool Has(int id) const { return id >= 0 && id < Size() && byID[static_cast<std::size_t>(id)]; }
    int Size() const { return static_cast<int>(byID.size()); }  // the highest ID plus one

    // The rows there are, in the order of their IDs.
    typename Rows::const_iterator begin() const { return rows.begin(); }
    typename Rows::const_iterator end() const { return rows.end(); }

    void Set(int id, std::shared_ptr<T> row) {
        if (id < 0 || id > HIGHEST_ID) return;
        if (id >= Size()) byID.resize(static_cast<std::size_t>(id) + 1);
        byID[static_cast<std::size_t>(id)] = std::move(row);
        rows.clear();
        for (const std::shared_ptr<T>& entry : byID)
            if (entry) rows.push_back(entry);
    }

private:
    std::string name;
    Rows byID, rows;
    mutable std::unordered_set<int> missing;
};

}  // namespace game
