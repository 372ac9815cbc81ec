#pragma once

#include <string>
#include <typeinfo>

namespace engine {

// A type as messages name it: "Object", "Equipment::Rare".
std::string TypeName(const std::type_info& type);

}  // namespace engine
