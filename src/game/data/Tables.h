#pragma once

#include <memory>
#include <string>
#include <typeinfo>

#include "game/Prelude.h"

namespace game {

// The designers' tables of content/tables. They are read at the first use, once, and checked: what is wrong is
// logged with file, row and field, and left out.
class Tables {
public:
    // The one instance of a row by its key, or of a whole table by its class's name; none when there is no such row.
    template <class T>
    static std::shared_ptr<T> Find(const std::string& key) {
        return std::dynamic_pointer_cast<T>(Find(key, typeid(T)));
    }
    template <class T>
    static std::shared_ptr<T> Get();            // the whole table, such as HeroDatabase

private:
    static std::shared_ptr<Asset> Find(const std::string& key, const std::type_info& type);
};

} // namespace game
