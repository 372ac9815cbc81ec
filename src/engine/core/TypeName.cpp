#include "engine/core/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <string_view>

namespace engine {

std::string TypeName(const std::type_info& type) {
    const std::unique_ptr<char, void (*)(void*)> readable(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
    std::string name = readable ? readable.get() : type.name();
    for (const std::string_view space : {"engine::", "services::", "game::", "(anonymous namespace)::"})
        for (std::size_t at; (at = name.find(space)) != std::string::npos;) name.erase(at, space.size());
    return name;
}

}  // namespace engine
