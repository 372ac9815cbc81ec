#pragma once

#include <memory>
#include <string>
#include <typeinfo>

#include "game/Prelude.h"

namespace game {

// The designers' tables of content/tables. A file holds rows by key; a row is read when it is first asked for, and
// there is one instance of it. What is wrong is logged with file, row and field, and left out.
//
// Fields of templates and of other rows name them by key, too: "buffScript": "Sharpened".
class Tables {
public:
    // None when there is no such row.
    template <class T> static std::shared_ptr<T> Find(const std::string& key) { return std::static_pointer_cast<T>(Row(key, typeid(T))); }
    // A whole table: HeroDatabase, EquipmentDatabase, RandomSkillDatabase, …
    template <class T> static std::shared_ptr<T> Get() { return std::static_pointer_cast<T>(Row({}, typeid(T))); }
    static std::shared_ptr<Asset> Row(const std::string& key, const std::type_info& type);

    // Throws, with file and line, when one of the tables is missing or can't be parsed: there is no game without them.
    static void Require();
};

}  // namespace game
